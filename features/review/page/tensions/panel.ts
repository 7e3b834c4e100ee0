// The window in which the user looks at notes that contradict each other, and settles each pair.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate, translatePlural } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { readMemoryEpisodes, recordOutcomeEpisode } from '#features/memory/page/client.ts';
import {
  classifyTension,
  type TensionEvidence,
} from '#features/memory/page/recall/tension-class.ts';
import { fireAndForget, recordHotTension } from '#features/search/page/semantic.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { isSourceSheet } from '#vault/common/structure/library.ts';
import {
  filterTensions,
  isOpenTension,
  newestTensionsFirst,
  setTensionStatus,
  type TensionFilter,
  type TensionRecord,
  type TensionSides,
  type TensionStatus,
  tensionKey,
  tensionNoteBody,
  tensionStatus,
  tensionsBetween,
  tensionsOfPair,
} from '#vault/common/tensions.ts';
import { vaultCall } from '#vault/page/open-notes/file.ts';
import { readContradictionList, saveContradictions } from '#vault/page/tensions.ts';
import { showUndoToast } from '#vault/page/undo-toast.ts';
import type { CandidatePair } from '../../common/tensions/candidates.ts';
import {
  reconcilesPair,
  shortParentFolder,
  tensionNoteLabel,
} from '../../common/tensions/notes.ts';
import { mergeVault, undoMerge } from '../merge/vault-merge.ts';
import { mergeTension } from './merge.ts';
import type { ScanProgress } from './scanner.ts';
import './tensions.css';

export interface TensionsPanelOptions {
  openNote(path: string): void;
  openPairSideBySide(a: string, b: string): void;
  /** Makes a note in the inbox and opens it to write; null when it could not be made. */
  createNote(note: {
    title: string;
    body: string;
    madeFrom: readonly string[];
  }): Promise<string | null>;
  /** Answers how many tensions are new. */
  scan(onProgress: ScanProgress): Promise<number>;
}

type Action = 'compare' | 'merge' | 'reconcile' | 'falsePositive' | 'ignore';

const FILTERS = ['pending', 'all', 'resolved'] as const;
const ACTIONS: readonly Action[] = ['compare', 'merge', 'reconcile', 'falsePositive', 'ignore'];
const STATUS_LABELS: Readonly<Record<TensionStatus, string>> = {
  pending: 'pending',
  resolved: 'resolved',
  merged: 'merged',
  reconciled: 'reconciled',
  'false-positive': 'falsePositive',
};
const EPISODES = 100;
const NO_EVIDENCE: TensionEvidence = { decisions: [], corrections: [], outcomes: [] };

export function createTensionsPanel(options: TensionsPanelOptions) {
  const dom = createElement(WINDOW_HTML);
  const find = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const [count, filters, scanButton] = [find('count'), find('filters'), find('scan')];
  const stage = find('stage');
  document.body.append(dom);

  let isOpen = false;
  let filter: TensionFilter = 'pending';
  let focus: TensionSides | null = null;
  let drawing = 0;
  let scanning = '';
  let evidence = NO_EVIDENCE;
  /** Of source sheets, whose file names say nothing. */
  const labels = new Map<string, string>();
  const merging = new Set<string>();
  const reconciling = new Set<string>();

  function open(wanted: TensionFilter = 'pending', sides: TensionSides | null = null): void {
    filter = wanted;
    focus = sides;
    isOpen = true;
    dom.classList.add('on');
    draw();
    void learn();
    takeFocus();
  }

  function takeFocus(): void {
    dom.querySelector<HTMLElement>('.tn-modal')!.focus({ preventScroll: true });
  }

  function close(): void {
    isOpen = false;
    drawing++;
    dom.classList.remove('on');
  }

  function shownTensions(): TensionRecord[] {
    const list = readContradictionList();
    return focus ? tensionsBetween(list, focus) : newestTensionsFirst(filterTensions(list, filter));
  }

  /** What the cards say beyond the list itself. They stand before it is known. */
  async function learn(): Promise<void> {
    const own = ++drawing;
    const sheets = shownTensions()
      .flatMap(({ a, b }) => [a, b])
      .filter(isSourceSheet);
    const read = vaultCall('readSafe');
    const [decisions, corrections, outcomes] = await Promise.all([
      ...(['decisions', 'corrections', 'outcomes'] as const).map((store) =>
        readMemoryEpisodes(store, EPISODES).catch(() => []),
      ),
    ]);
    for (const path of new Set(sheets)) {
      labels.set(path, tensionNoteLabel(path, await read(path).catch(() => null)));
    }
    if (own !== drawing || !isOpen) return;
    evidence = {
      decisions: decisions ?? [],
      corrections: corrections ?? [],
      outcomes: outcomes ?? [],
    };
    draw();
  }

  function draw(): void {
    if (!isOpen) return;
    const hadFocus = dom.contains(document.activeElement);
    const tensions = shownTensions();
    count.textContent = translatePlural('tensions.count', tensions.length);
    redrawMarkup(
      filters,
      FILTERS.map(
        (known) =>
          `<button type="button" class="ctl-seg-b${known === filter ? ' on' : ''}" data-filter="${known}" aria-pressed="${known === filter}">${text(`tensions.filter.${known}`)}</button>`,
      ).join(''),
    );
    scanButton.textContent = scanning || translate('tensions.scan.button');
    scanButton.ariaDisabled = String(scanning !== ''); // it keeps the focus
    const empty = focus ? 'focusGone' : filter;
    redrawMarkup(
      stage,
      tensions.length === 0
        ? `<div class="ui-empty">${iconHtml('bolt')}<p>${text(`tensions.empty.${empty}`)}</p></div>`
        : tensions.map(cardHtml).join(''),
    );
    if (hadFocus && !dom.contains(document.activeElement)) takeFocus(); // the button did its work
  }

  function cardHtml(tension: TensionRecord): string {
    const { a, b, reason, detectedAt } = tension;
    const key = tensionKey(tension);
    const status = tensionStatus(tension);
    const sides = [a, b].map((path) => {
      const label = labels.get(path) ?? tensionNoteLabel(path, null);
      return `<button type="button" class="tn-side" data-open="${escapeHtml(path)}" title="${text('tensions.side.openTip')} · ${escapeHtml(path)}"><b>${escapeHtml(label)}</b><span>${escapeHtml(shortParentFolder(path))}</span></button>`;
    });
    const badge = isOpenTension(tension)
      ? natureHtml(tension)
      : `<span class="ctl-chip">${text(`tensions.label.${STATUS_LABELS[status]}`)}</span>`;
    const actions = ACTIONS.map((action) => {
      const main = focus ? 'btn-primary' : 'btn-secondary';
      const look = action === 'compare' ? main : 'btn-ghost';
      const tip = action === 'compare' ? ` title="${text('tensions.action.compare.tip')}"` : '';
      return `<button type="button" class="${look} btn-sm" data-do="${action}"${tip}>${text(`tensions.action.${action}`)}</button>`;
    });
    const last = merging.has(key)
      ? `<span class="btn-secondary btn-sm" role="status" aria-busy="true">${text('tensions.merge.loading')}</span>`
      : `<span class="tn-when">${ageText(Date.now() - detectedAt)}${badge}</span><span class="tn-acts">${actions.join('')}</span>`;
    return `<article class="tn-card" data-key="${escapeHtml(key)}" data-status="${status}"${merging.has(key) ? ' data-merging' : ''}><p class="tn-why">${escapeHtml(reason)}</p>
      <div class="tn-pair">${sides.join('')}</div><div class="tn-last">${last}</div></article>`;
  }

  function natureHtml(tension: TensionRecord): string {
    const { klass } = classifyTension(tension, evidence);
    if (klass === 'contradiction') return '';
    return `<span class="ctl-chip" title="${text(`tensions.nature.${klass}.tip`)}">${text(`tensions.nature.${klass}`)}</span>`;
  }

  // ---------- What the user does ----------

  function settle(pair: CandidatePair, status: TensionStatus, reconciliationPath?: string): void {
    const list = setTensionStatus(readContradictionList(), pair, status, Date.now());
    saveContradictions(
      list.map((record) =>
        reconciliationPath !== undefined && record.a === pair.a && record.b === pair.b
          ? { ...record, reconciliationPath }
          : record,
      ),
    );
    if (status === 'pending') return;
    const [a, b] = [basenameTitle(pair.a), basenameTitle(pair.b)];
    const label = translate(`tensions.label.${STATUS_LABELS[status]}`);
    fireAndForget(recordHotTension(`${a} ⇄ ${b}`, label));
    const episode = `Tension « ${a} » ↔ « ${b} » : ${label}`;
    fireAndForget(recordOutcomeEpisode(episode, 'tensions', { ref: tensionKey(pair) }));
  }

  async function merge(pair: CandidatePair): Promise<void> {
    const key = tensionKey(pair);
    merging.add(key);
    draw();
    try {
      const merged = await mergeTension(pair);
      if (merged === 'missing') tell('mergeImpossible');
      else if (merged === 'empty') tell('mergeEmpty');
      else if (merged === 'cancelled') tell('mergeCancelled');
      else {
        settle(pair, 'merged');
        showUndoToast({
          message: translate('tensions.toast.merged.title'),
          sub: merged.merged.path,
          async undo() {
            const vault = mergeVault();
            const answer = vault && (await undoMerge(vault, merged.id));
            if (!answer?.ok) throw new Error(translate('merge.error.undo'));
            settle(pair, 'pending');
          },
        });
      }
    } catch (error) {
      const message = translate('tensions.toast.mergeError.title');
      eventBus.emit('toast:info', { message, sub: ipcErrorMessage(error) });
    }
    merging.delete(key);
    draw();
  }

  async function reconcile(pair: CandidatePair): Promise<void> {
    const key = tensionKey(pair);
    if (reconciling.has(key)) return;
    reconciling.add(key);
    const { a, b } = pair;
    try {
      const names = { a: basenameTitle(a), b: basenameTitle(b) };
      const title = translate('tensions.reconcile.noteTitle', names);
      const path = await options.createNote({
        title,
        body: tensionNoteBody(a, b, currentLanguage()),
        madeFrom: [a, b], // it is called after them
      });
      const written = path === null ? null : await vaultCall('readSafe')(path);
      if (path === null || written === null || !reconcilesPair(written, pair)) {
        throw new Error(translate('registry.unavailable'));
      }
      const [record] = tensionsOfPair(readContradictionList(), pair);
      if (record && isOpenTension(record)) {
        settle(pair, 'reconciled', path);
        tell('reconcile');
      }
    } catch (error) {
      console.warn('[tensions]', error);
      eventBus.emit('toast:info', { message: translate('registry.unavailable') });
    }
    reconciling.delete(key);
  }

  async function scan(): Promise<void> {
    if (scanning) return;
    const say = (label: string) => {
      scanning = label;
      draw();
    };
    say(translate('tensions.scan.inProgress'));
    try {
      const found = await options.scan((done, total) =>
        say(translate('tensions.scan.progress', { done, total })),
      );
      eventBus.emit('toast:info', {
        message: found
          ? translatePlural('tensions.scan.foundTitle', found)
          : translate('tensions.scan.noneTitle'),
        sub: translate(found ? 'tensions.scan.foundSub' : 'tensions.scan.noneSub'),
      });
    } catch (error) {
      const message = translate('tensions.scan.errorTitle');
      eventBus.emit('toast:info', { message, sub: ipcErrorMessage(error) });
    }
    say('');
  }

  const actions: Readonly<Record<Action, (pair: CandidatePair) => void>> = {
    compare: ({ a, b }) => options.openPairSideBySide(a, b),
    merge: (pair) => void merge(pair),
    reconcile: (pair) => void reconcile(pair),
    falsePositive(pair) {
      settle(pair, 'false-positive');
      tell('falsePositive');
    },
    ignore(pair) {
      settle(pair, 'resolved');
      tell('ignored');
    },
  };

  dom.addEventListener('click', ({ target }) => {
    const element = target as Element;
    const button = element.closest<HTMLButtonElement>('button');
    const { filter: wanted, open: path, do: action } = button?.dataset ?? {};
    if (wanted) {
      if (wanted === filter && !focus) return;
      [filter, focus] = [wanted as TensionFilter, null];
      draw();
      void learn();
    } else if (path) options.openNote(path);
    else if (action) {
      const key = button!.closest<HTMLElement>('.tn-card')?.dataset.key;
      const pair = readContradictionList().find((known) => tensionKey(known) === key);
      if (pair) actions[action as Action]({ a: pair.a, b: pair.b });
    } else if (button === scanButton) void scan();
    else if (button?.matches('.ctl-close') || element.matches('.tx-backdrop')) close();
  });
  eventBus.on('tensions:changed', draw);
  eventBus.on('contradiction:detected', draw);
  eventBus.on('tension:detected', draw);
  eventBus.on('language-changed', draw);

  return { open, close, isOpen: () => isOpen };
}

function tell(name: string): void {
  const key = `tensions.toast.${name}`;
  eventBus.emit('toast:info', {
    message: translate(`${key}.title`),
    sub: translate(`${key}.sub`),
  });
}

function ageText(milliseconds: number): string {
  const seconds = milliseconds / 1000;
  if (seconds < 60) return text('tensions.age.seconds');
  const [unit, length] =
    seconds < 3600 ? ['minutes', 60] : seconds < 86_400 ? ['hours', 3600] : ['days', 86_400];
  return text(`tensions.age.${unit}`, { n: Math.round(seconds / (length as number)) });
}

function text(key: string, values?: Record<string, string | number>): string {
  return escapeHtml(translate(key, values));
}

const WINDOW_HTML = `<div id="tensions-panel" class="tx-modal-root tn-root">
  <div class="tx-backdrop"></div>
  <section class="tx-modal tn-modal" role="dialog" tabindex="-1" data-i18n-aria-label="tensions.panel.aria">
    <header class="tx-head tn-head">
      <h2 class="tx-title"><b data-i18n="tensions.panel.tag"></b> <span data-slot="count" role="status"></span></h2>
      <div class="ctl-seg" data-slot="filters" role="group" data-i18n-aria-label="tensions.filter.aria"></div>
      <button type="button" class="btn-secondary btn-sm" data-slot="scan" data-i18n-title="tensions.scan.title"></button>
      <button type="button" class="ctl-close" data-i18n-aria-label="tensions.panel.closeAria" data-i18n-title="tensions.panel.closeTitle">${iconHtml('close')}</button>
    </header>
    <div class="tn-stage" data-slot="stage"></div>
  </section>
</div>`;
