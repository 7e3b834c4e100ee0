// Offers to keep what a research found, once it is over.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { vaultExtractCount } from './figures.ts';
import type { ResearchState } from './state.ts';

interface Kept {
  notes: number;
  cards: number;
  folder: string;
}

export interface ResearchKeeping {
  /** Makes notes of it. */
  atomize(research: ResearchState): Promise<Kept>;
  openFolder(path: string): void;
}

export function createKeepRow({ atomize, openFolder }: ResearchKeeping) {
  const dom = createElement(
    '<div class="crawler-keep"><button type="button" class="btn-primary btn-sm"></button><button type="button" class="crawler-keep-note"></button></div>',
  );
  const [button, note] = dom.querySelectorAll('button') as unknown as [
    HTMLButtonElement,
    HTMLButtonElement,
  ];
  const fates = new Map<string, 'running' | 'failed' | Kept>();
  let shown: ResearchState | undefined;

  button.addEventListener('click', async () => {
    const research = shown;
    if (!research) return;
    const { researchId: id } = research;
    fates.set(id, 'running');
    show(shown);
    try {
      fates.set(id, await atomize(research));
    } catch (error) {
      console.warn('[crawler] atomize', error);
      fates.set(id, 'failed');
    }
    show(shown);
  });
  note.addEventListener('click', () => {
    const fate = shown && fates.get(shown.researchId);
    if (typeof fate === 'object') openFolder(fate.folder);
  });

  function show(research: ResearchState | undefined): void {
    shown = research;
    dom.hidden = !research || research.status === 'running';
    if (!research || dom.hidden) return;
    const fate = fates.get(research.researchId);
    const n = vaultExtractCount(research);
    const kept = typeof fate === 'object' ? fate : undefined;
    button.disabled = n === 0 || fate === 'running' || kept !== undefined;
    note.disabled = !kept;
    const key = fate === 'running' ? 'atomizing' : kept ? 'atomized' : 'atomize';
    button.textContent = translate(`crawler.${key}`, { n: kept?.notes ?? 0 });
    note.textContent = noteText();

    function noteText(): string {
      if (kept) return translate('crawler.atomizedNote', { ...kept });
      if (fate === 'failed') return translate('crawler.atomizeFailed');
      if (n === 0) return translate('crawler.atomizeNone');
      const isProven = research!.sources.some(
        ({ status, claims }) => status === 'read' && claims.length > 0,
      );
      return translate(isProven ? 'crawler.atomizeHintClaims' : 'crawler.atomizeHint', { n });
    }
  }

  return { dom, show };
}
