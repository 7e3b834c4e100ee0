// Elements for names: a fixed number of each kind, moved by their transform alone. A name keeps its
// element while it is shown, so that texts are written only when a name appears.

import { createElement } from '#base/ui/markup.ts';
import type { Board } from './board.ts';

/** What a label says, and how wide that is. */
export interface Tag {
  title: string;
  detail: string;
  wide: number;
  /** The note that it names, if it names one. */
  id?: string;
  /** A label with a hint takes the pointer. */
  hint?: string;
  /** Whether it stands left of what it names. */
  isLeft?: boolean;
}

export interface LabelPoolOptions {
  layer: HTMLElement;
  board: Board;
  size: number;
  /** `region` gives elements of class `lbl-region`. */
  kind: string;
  /** Classes of the two lines. */
  lines: readonly [title: string, detail: string];
  /** Keeps the element in which each note is named now. */
  shown?: Map<string, HTMLElement>;
}

/** To appear, a name needs more room than to stay: nothing flickers while the camera turns. */
const GAP_NEW = 12;
const GAP_OLD = 5;
const TITLE_HEIGHT = 16;
const BOTH_HEIGHT = 33;

export function createLabelPool({ layer, board, size, kind, lines, shown }: LabelPoolOptions) {
  const slots = Array.from({ length: size }, () => {
    const element = createElement(
      `<div class="lbl lbl-${kind}" style="opacity: 0"><span class="${lines[0]}"></span><small class="${lines[1]}"></small></div>`,
    );
    layer.append(element);
    const [title, detail] = element.children as unknown as [HTMLElement, HTMLElement];
    return { element, title, detail, tag: null as Tag | null, used: false, x: 0, y: 0 };
  });
  const stats = { pool: size, shown: 0 };

  return {
    stats,
    slots,
    begin(): void {
      for (const slot of slots) slot.used = false;
    },
    /** Shows a label with this left upper corner; false when there is no room for it. */
    place(tag: Tag, x: number, y: number): boolean {
      let slot: (typeof slots)[number] | undefined;
      let idle: (typeof slots)[number] | undefined;
      for (const each of slots) {
        if (each.tag === tag) slot = each;
        else if (!each.tag) idle ??= each;
      }
      const gap = slot ? GAP_OLD : GAP_NEW;
      slot ??= idle;
      const tall = tag.detail ? BOTH_HEIGHT : TITLE_HEIGHT;
      if (!slot || slot.used || !board.isFree(x, y, x + tag.wide, y + tall, gap)) return false;
      board.claim(x, y, x + tag.wide, y + tall);
      if (slot.tag !== tag) {
        slot.tag = tag;
        if (tag.id !== undefined) shown?.set(tag.id, slot.element);
        slot.title.textContent = tag.title;
        slot.detail.textContent = tag.detail;
        slot.element.title = tag.hint ?? '';
        slot.element.classList.toggle('lbl-active', tag.hint !== undefined);
        slot.element.style.width = `${tag.wide}px`;
        slot.element.style.opacity = '1';
        slot.x = Number.NaN;
      }
      slot.used = true;
      // On a pixel of the screen, also where it is scaled: between two, letters are blurred.
      const left = Math.round(x * devicePixelRatio) / devicePixelRatio;
      const top = Math.round(y * devicePixelRatio) / devicePixelRatio;
      if (left === slot.x && top === slot.y) return true;
      slot.x = left;
      slot.y = top;
      slot.element.style.transform = `translate(${left}px, ${top}px)`;
      return true;
    },
    /** Hides what was not placed since `begin`. */
    end(): void {
      stats.shown = 0;
      for (const slot of slots) {
        if (slot.used) stats.shown++;
        else if (slot.tag) {
          if (slot.tag.id !== undefined) shown?.delete(slot.tag.id);
          slot.tag = null;
          slot.element.style.opacity = '0';
        }
      }
    },
  };
}

let ruler: OffscreenCanvasRenderingContext2D | null = null;
let family = '';

/** The titles of each kind: set as in `labels.css`, and how many pixels wide they are at most. */
const TITLES = {
  region: ['600 13px', 320],
  here: ['600 13px', 420],
  islet: ['600 12px', 240],
  key: ['400 12px', 260],
} as const;

/** A title that would cover half of the universe is cut short. */
export function createTag(
  kind: keyof typeof TITLES,
  { title: whole, detail = '', ...rest }: Omit<Tag, 'detail' | 'wide'> & { detail?: string },
): Tag {
  const [font, most] = TITLES[kind];
  const title = fitTitle(whole, font, most);
  const wide = Math.max(widthOf(font, title), widthOf('400 11px', detail));
  return { title, detail, wide: Math.ceil(wide) + 2, ...rest };
}

function fitTitle(title: string, font: string, most: number): string {
  if (widthOf(font, title) <= most) return title;
  const letters = Array.from(new Intl.Segmenter().segment(title), ({ segment }) => segment);
  let [fits, tooLong] = [1, letters.length];
  const cut = (length: number) => `${letters.slice(0, length).join('').trimEnd()}…`;
  while (tooLong - fits > 1) {
    const middle = (fits + tooLong) >> 1;
    if (widthOf(font, cut(middle)) <= most) fits = middle;
    else tooLong = middle;
  }
  return cut(fits);
}

/** Call it when the user chose another font; tags must then be made anew. */
export function forgetLabelFont(): void {
  family = '';
}

function widthOf(font: string, text: string): number {
  ruler ??= new OffscreenCanvas(1, 1).getContext('2d');
  if (!ruler || !text) return 0;
  family ||= getComputedStyle(document.body).fontFamily;
  ruler.font = `${font} ${family}`;
  return ruler.measureText(text).width;
}
