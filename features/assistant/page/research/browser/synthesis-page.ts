// What the answer of a research is drawn from.

import { clipText } from '#base/common/prose/cuts.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { siteOf } from '../figures.ts';
import { createItems } from '../items.ts';
import type { ResearchState } from '../state.ts';

interface Proof {
  id: string;
  source: string;
  host: string;
  claim?: string;
  quote: string;
}

const MOST_QUOTE_CHARS = 180;

export function createSynthesisPage() {
  const dom = createElement(`
    <article class="crawler-page crawler-synth" data-page="synth">
      <h3 class="crawler-synth-title" data-i18n="crawler.browser.synthTitle"></h3>
      <ol class="crawler-synth-list"></ol>
      <p class="crawler-synth-empty" data-i18n="crawler.browser.synthEmpty"></p>
    </article>`);
  const proofs = createItems(
    dom.querySelector('ol')!,
    ({ id }: Proof) => id,
    (proof) => ({ dom: proofItem(proof) }),
  );
  return {
    dom,
    clear: () => proofs.show([]),
    show(state: ResearchState): void {
      const found = proofsOf(state);
      proofs.show(found);
      if (state.citecheck) dom.dataset.verified = String(state.citecheck.ok);
      else delete dom.dataset.verified;
      dom.querySelector<HTMLElement>('.crawler-synth-empty')!.hidden = found.length > 0;
    },
  };
}

/** Whole passages only as long as nothing was proved with them. */
function proofsOf({ sources }: ResearchState): Proof[] {
  const read = sources.filter(({ status }) => status === 'read');
  const claimed = read.flatMap(({ id, url, claims }) =>
    claims.map(({ claim, quote }, at) => ({
      id: `${id}:claim:${at}`,
      source: id,
      host: siteOf(url),
      claim,
      quote,
    })),
  );
  if (claimed.length > 0) return claimed;
  return read.flatMap(({ id: source, url, chunks }) =>
    chunks.map(({ id, text }) => ({ id, source, host: siteOf(url), quote: text })),
  );
}

function proofItem({ id, source, host, claim, quote }: Proof): HTMLElement {
  const item = textElement('li', 'crawler-synth-item');
  item.dataset.source = source;
  if (!claim) item.dataset.chunk = id;
  item.append(textElement('span', 'crawler-synth-host', host));
  if (claim) item.append(textElement('span', 'crawler-synth-claim', claim));
  item.append(textElement('q', 'crawler-synth-text', clipText(quote, MOST_QUOTE_CHARS)));
  return item;
}
