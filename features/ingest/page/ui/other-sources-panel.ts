// Concepts of a source that the vault has a note on: the user says where the new words go.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { redrawInPlace } from '#base/ui/redraw.ts';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { findPrivateSource, tellPrivacyOfNew } from '#vault/page/private-sources.ts';
import { proposalTracker } from '#vault/page/proposal-tracker.ts';
import { withAuthor } from '../../common/notion.ts';
import type { OtherSourcesItem } from '../../common/other-sources.ts';
import {
  acceptOtherSourcesProposal,
  type Decision,
  keepNotionAnyway,
  readOtherSources,
} from '../other-sources-review.ts';

const SCOPE = 'other-sources';

type State = 'open' | 'busy' | 'accepted' | 'kept' | 'failed';

export function createOtherSourcesPanel({
  host,
  openNote,
}: {
  host: HTMLElement;
  openNote(path: string): void;
}) {
  let items: readonly OtherSourcesItem[] = [];
  const states = new Map<string, State>();
  /** What the private file is called whose words a note would get that is not private. */
  const secrets = new Map<string, string>();
  let latest = 0;
  host.classList.add('osr');
  host.hidden = true;
  host.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLButtonElement>('[data-os]');
    const { os, id = '' } = button?.dataset ?? {};
    if (os === 'open') openNote(button!.value);
    else if (os === 'accept') void decide(id, 'accepted', acceptOtherSourcesProposal);
    else if (os === 'keep') void decide(id, 'kept', keepNotionAnyway);
  });

  async function decide(
    id: string,
    ending: State,
    apply: (id: string) => Promise<Decision>,
  ): Promise<void> {
    if (stateOf(id) !== 'open') return;
    states.set(id, 'busy');
    draw();
    const proposal = proposalTracker.of(id);
    if (ending === 'accepted') proposal?.accepted();
    else proposal?.rejected();
    try {
      const decision = await apply(id);
      states.set(id, decision.ok ? ending : 'failed');
      if (decision.ok && ending === 'kept') void tellPrivacyOfNew([decision.path]);
    } catch (error) {
      console.warn('[other-sources] décision non appliquée :', error);
      states.set(id, 'failed');
    }
    draw();
  }

  const stateOf = (id: string) => states.get(id) ?? 'open';

  function draw(): void {
    host.hidden = items.length === 0;
    const open = items.filter(({ id }) => stateOf(id) === 'open').length;
    const count = open > 0 ? translate('ingest.otherSources.count', { n: open }) : '';
    redrawInPlace(host, () => {
      const shown = host.querySelectorAll<HTMLDetailsElement>('.osr-preview');
      const opened = new Set([...shown].flatMap(({ open, dataset }) => (open ? dataset.id : [])));
      host.innerHTML = `
        <div class="osr-head">
          <h3>${text('title')}</h3><span class="tx-status">${escapeHtml(count)}</span>
        </div>
        <p>${text('intro')}</p>
        ${items.map((item) => itemHtml(item, stateOf(item.id), opened.has(item.id), secrets.get(item.id))).join('')}`;
    });
  }

  function close(): void {
    latest++;
    proposalTracker.closeScope(SCOPE);
    items = [];
    states.clear();
    secrets.clear();
    host.hidden = true;
    host.replaceChildren();
  }

  return {
    async show(): Promise<void> {
      const turn = ++latest;
      try {
        const found = await readOtherSources();
        const told = await Promise.all(found.map(secretOf));
        if (turn !== latest) return;
        close();
        items = found;
        for (const [at, { id }] of found.entries()) if (told[at]) secrets.set(id, told[at]);
        for (const item of items) trackProposal(item);
        if (items.length > 0) draw();
      } catch (error) {
        console.warn('[other-sources] revue indisponible :', error);
      }
    },
    close,
    isOpen: () => !host.hidden,
  };
}

function trackProposal({ id, lang, target, source }: OtherSourcesItem): void {
  proposalTracker.shown(
    {
      kind: 'sources',
      tool: 'other_sources',
      route: 'ingest',
      lang,
      model: 'rule:same-notion',
      targets: [
        { role: 'note', value: target.path },
        { role: 'src', value: source.folder },
      ],
    },
    { scope: SCOPE, key: id },
  );
}

async function secretOf({ target, madeFrom = [] }: OtherSourcesItem): Promise<string | undefined> {
  const source = await findPrivateSource(madeFrom);
  return source && (await findPrivateSource([target.path])) === undefined ? source : undefined;
}

function itemHtml(
  item: OtherSourcesItem,
  state: State,
  isOpen: boolean,
  secret: string | undefined,
): string {
  const { id, target, notion, source, entry } = item;
  const from = { source: withAuthor(source.title, source.author) };
  const isOpenItem = state === 'open' || state === 'busy';
  const disabled = state === 'busy' ? 'disabled' : '';
  const ending = isOpenItem
    ? `<div class="osr-actions">
        <button type="button" class="btn-secondary osr-accept" data-os="accept" data-id="${id}" ${disabled}>${text('accept', target)}</button>
        <button type="button" class="btn-ghost osr-keep" data-os="keep" data-id="${id}" ${disabled}>${text('keep')}</button>
      </div>`
    : `<div class="osr-outcome" data-outcome="${state}">${state === 'failed' ? '' : iconHtml('check')}${text(state)}</div>`;
  const details = `
    <div class="osr-meta">${text('from', from)}</div>
    ${secret ? `<div class="ui-hint">${escapeHtml(translate('keptPrivate.mayRepeat', { title: secret }))}</div>` : ''}
    <div class="osr-why">${text('why')} ${escapeHtml(reasonsOf(item))}</div>
    <details class="osr-preview" data-id="${id}" ${isOpen ? 'open' : ''}>
      <summary>${iconHtml('chevron')}${text('preview')}</summary>
      <div class="zr-content md-rendered">${renderMarkdown(entry)}</div>
    </details>`;
  return `
    <article class="osr-item ui-proposed" data-state="${state}">
      <header>
        <button type="button" class="osr-target" data-os="open" value="${escapeHtml(target.path)}">${escapeHtml(target.title)}</button>
        <span class="osr-notion">← ${escapeHtml(notion.title)}</span>
      </header>
      ${isOpenItem ? details : ''}${ending}
    </article>`;
}

function reasonsOf({ similarity }: OtherSourcesItem): string {
  return similarity.reasons
    .map(({ kind, shared }) => {
      const words = shared.length > 0 ? ` (${shared.slice(0, 4).join(', ')})` : '';
      return translate(`ingest.otherSources.reason.${kind}`) + words;
    })
    .join(' · ');
}

function text(key: string, values = {}): string {
  return escapeHtml(translate(`ingest.otherSources.${key}`, values));
}
