// Makes the page or the script that somebody asks for in the universe.

import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { makeArtifact, refused } from '../ask/make-artifact.ts';
import { artifactFailureText } from '../chat/turn-result.ts';
import type { ArtifactMakers } from '../studio/artifact-deps.ts';
import { freeSlug } from '../studio/generate-page.ts';
import { hasKnownStyle, persistStyle } from '../studio/known-style.ts';
import { generatePageVariants, type StyleKey } from '../studio/page-variants.ts';
import { paragraph, section } from './results.ts';

export interface MakingOptions {
  /** What pages and scripts are made with; `signal` ends the making. */
  makersFor(signal: AbortSignal): ArtifactMakers;
  /** What was asked for stands elsewhere now. */
  close(): void;
}

interface MakingRequest {
  kind: 'page' | 'code';
  question: string;
}

/** What to show. Rejects with words for the user. */
export async function makeFromUniverse(
  request: MakingRequest,
  { makersFor, close }: MakingOptions,
  signal: AbortSignal,
): Promise<HTMLElement[]> {
  const makers = makersFor(signal);
  const family = request.kind === 'page' ? 'kivoPages' : 'kivoCode';
  const refuse = (failure: Parameters<typeof artifactFailureText>[0]) => {
    throw new Error(`${translate(`${family}.failed`)} ${artifactFailureText(failure)}`);
  };
  if (request.kind === 'page' && !(await hasKnownStyle())) {
    const { question } = request;
    const slug = await freeSlug(question, makers.page);
    const made = await generatePageVariants({ prompt: question }, makers.page);
    signal.throwIfAborted();
    if (!made.ok) return refuse(refused(made));
    const styles = new Map(made.variants.map(({ key, html }) => [key, html]));
    const picker = stylePicker([...styles.keys()], async (style) => {
      close();
      await keepStyle(style);
      makers.page.show(styles.get(style)!, slug);
    });
    return [picker];
  }
  const isStopped = () => signal.aborted;
  const made = await makeArtifact({ ...request, lang: currentLanguage(), isStopped }, makers);
  signal.throwIfAborted();
  if (!made.ok) return refuse(made);
  return [section(`${family}.title`, paragraph(`${family}.created`))];
}

function stylePicker(styles: readonly StyleKey[], onPick: (style: StyleKey) => void): HTMLElement {
  const row = createElement('<div class="kivo-choices"></div>');
  for (const style of styles) {
    const button = createElement(
      `<button type="button" class="btn-secondary btn-sm" data-i18n="kivoPages.variant.${style}"></button>`,
    );
    button.addEventListener('click', () => onPick(style));
    row.append(button);
  }
  return section('kivoPages.pickStyle', row);
}

/** The page is shown all the same. */
async function keepStyle(style: StyleKey): Promise<void> {
  try {
    await persistStyle(style);
  } catch (error) {
    console.warn('[kivo-page] style not kept:', error);
    eventBus.emit('toast:error', { message: translate('kivoPages.styleNotKept') });
  }
}
