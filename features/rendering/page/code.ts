// Code in notes: coloured, numbered, folded when long, in tabs that remember their choice.

import { translate } from '#base/page/i18n.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { type CodeToken, highlightCode } from '../common/code-tokens.ts';
import { ensureCopyRail } from './copy.ts';
import { nextElementNumber } from './element-ids.ts';
import { createTabStrip } from './tab-strip.ts';

const MOST_LINES = 24;
const VISIBLE_LINES = 16;

/** Longer listings are no code that someone reads: they have no colours, and are laid out in parts. */
const MOST_COLORED = 200_000; // characters
const PART_LINES = 500;

export function enhanceCodeFigure(figure: HTMLElement): void {
  figure.dataset.rb = '';
  const listing = figure.querySelector<HTMLElement>('pre > code');
  const block = listing?.parentElement;
  if (!listing || !block) return;
  const text = listing.textContent ?? '';
  const head = codeHeadOf(figure);
  if (!head.querySelector('.zr-code-lang')) {
    const label = document.createElement('span');
    label.className = 'zr-code-lang zr-code-lang--plain';
    label.textContent = translate('reading.code.plain');
    head.prepend(label);
  }
  ensureCopyRail(figure, () => text, { label: translate('reading.code.copy') });
  const isNumbered = figure.dataset.ln !== undefined;
  const isHuge = text.length > MOST_COLORED;
  const tokens = isHuge ? [] : highlightCode(figure.dataset.lang, text);
  if (isHuge && !isNumbered) {
    listing.replaceChildren(...listingParts(text));
  } else if (tokens.length > 0 || isNumbered) {
    listing.replaceChildren(buildCodeFragment(text, tokens, isNumbered));
  }
  block.tabIndex = 0; // a long listing scrolls by keyboard
  const lines = text.split('\n').length;
  if (lines > MOST_LINES) collapseCodeFigure(figure, block, lines);
  figure.classList.add('zr-rb-in');
}

/** Only those in sight cost a layout. */
function listingParts(text: string): HTMLElement[] {
  const lines = text.split(/(?<=\n)/);
  const count = Math.ceil(lines.length / PART_LINES);
  return Array.from({ length: count }, (_, at) => {
    const part = document.createElement('span');
    part.className = 'zr-code-part';
    part.textContent = lines.slice(at * PART_LINES, (at + 1) * PART_LINES).join('');
    return part;
  });
}

/** The figure's own head, made when it has none. */
export function codeHeadOf(figure: HTMLElement): HTMLElement {
  const existing = figure.querySelector<HTMLElement>(':scope > .zr-code-head');
  if (existing) return existing;
  const head = document.createElement('figcaption');
  head.className = 'zr-code-head';
  figure.prepend(head);
  return head;
}

/** The same text, with a span for each token and, if numbered, for each line. */
function buildCodeFragment(
  text: string,
  tokens: readonly CodeToken[],
  isNumbered: boolean,
): DocumentFragment {
  const fragment = document.createDocumentFragment();
  let line: ParentNode & Node = fragment;
  const openLine = () => {
    if (!isNumbered) return;
    line = document.createElement('span');
    (line as HTMLElement).className = 'zr-code-line';
    fragment.append(line);
  };
  const add = (piece: string, className?: string) => {
    piece.split('\n').forEach((part, index) => {
      if (index > 0) {
        fragment.append('\n');
        openLine();
      }
      if (part === '') return;
      if (className === undefined) {
        line.append(part);
        return;
      }
      const span = document.createElement('span');
      span.className = className;
      span.textContent = part;
      line.append(span);
    });
  };
  openLine();
  let done = 0;
  for (const { from, to, cls } of tokens) {
    if (from > done) add(text.slice(done, from));
    add(text.slice(from, to), cls);
    done = to;
  }
  add(text.slice(done));
  return fragment;
}

function collapseCodeFigure(figure: HTMLElement, block: HTMLElement, lines: number): void {
  block.id = `zr-code-${nextElementNumber()}`;
  figure.classList.add('zr-code--collapsed');
  figure.style.setProperty('--zr-code-visible-lines', String(VISIBLE_LINES));
  const more = document.createElement('button');
  more.type = 'button';
  more.className = 'zr-code-more';
  more.setAttribute('aria-controls', block.id);
  const label = () => {
    const isCollapsed = figure.classList.contains('zr-code--collapsed');
    more.ariaExpanded = String(!isCollapsed);
    more.textContent = isCollapsed
      ? translate('reading.code.showMore', { n: lines })
      : translate('reading.code.showLess');
    return isCollapsed;
  };
  label();
  more.addEventListener('click', (event) => {
    event.stopPropagation();
    figure.classList.toggle('zr-code--collapsed');
    // Else the reader would find themselves far below.
    if (label() && figure.getBoundingClientRect().top < 0) figure.scrollIntoView();
  });
  figure.append(more);
}

/** Selects the tab with a label, in each group that is on the page. */
const groups = new WeakMap<Element, (label: string) => void>();

/** A choice holds for every group of the same name, now and later. */
export function enhanceCodeGroup(group: HTMLElement): void {
  group.dataset.rb = '';
  const name = group.dataset.group ?? '';
  const strip = group.querySelector<HTMLElement>(':scope > .zr-codegroup-tabs');
  if (!strip) return;
  const tabs = [
    ...strip.querySelectorAll<HTMLButtonElement>('button[role="tab"], button.zr-codegroup-tab'),
  ];
  const panels = [...group.querySelectorAll<HTMLElement>(':scope > figure.zr-code')];
  const labels = tabs.map((tab) => tab.textContent ?? '');
  const { select } = createTabStrip(strip, tabs, panels, (index) => {
    const label = labels[index]!;
    writeStoredJson('READING_CODE_TABS', { ...readChoices(), [name]: label });
    for (const other of document.querySelectorAll<HTMLElement>('.zr-codegroup[data-rb]')) {
      if (other !== group && other.dataset.group === name) groups.get(other)?.(label);
    }
  });
  groups.set(group, (label) => select(labels.indexOf(label)));
  select(Math.max(0, labels.indexOf(readChoices()[name] ?? '')));
  group.classList.add('zr-rb-in');
}

function readChoices(): Record<string, string> {
  const stored = readStoredJson<unknown>('READING_CODE_TABS', {});
  return typeof stored === 'object' && stored !== null ? (stored as Record<string, string>) : {};
}
