// A question to Kivo in the modal of the thinking tools.

import { translate } from '#base/page/i18n.ts';
import type { PromptItem } from '#features/thinking/page/prompt/item.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import type { ArtifactMakers } from '../studio/artifact-deps.ts';
import { askTargetLabel, type ScreenContext } from './screen-context.ts';

/** `makersFor` makes pages and scripts until the signal ends them. */
export function askKivoPromptItem(
  ctx: ScreenContext,
  makersFor: (signal: AbortSignal) => ArtifactMakers,
): PromptItem {
  return {
    kind: 'ask-kivo',
    sourceId: 'ask-kivo',
    icon: '◈',
    source: 'ORVANE',
    when: [],
    name: translate('pm.askKivo.name'),
    oneLiner: translate('pm.askKivo.oneLiner', { target: askTargetLabel(ctx) }),
    inputHint: translate('pm.askKivo.inputHint'),
    outputHint: translate('pm.askKivo.outputHint'),
    buildPrompt: (text) => text,
    async execute(question, { onChunk, signal }) {
      const { dispatchAsk } = await import('./dispatch.ts');
      const lang = readProfilePreferences().outputLanguage;
      const asked = { question, ctx, lang, onChunk, signal };
      const result = await dispatchAsk(asked, makersFor(signal));
      if (result.kind === 'question') return { answer: result.result.answer };
      // A page that was made is in view now; why there is none must be read here.
      if (result.ok) return { isElsewhere: true };
      const key = result.kind === 'page' ? 'kivoPages.failed' : 'kivoCode.failed';
      throw new Error(result.message || translate(key));
    },
  };
}
