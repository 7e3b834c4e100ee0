// Typesets formulas. The typesetter is fetched for the first one, and from then on works at once.

import type katex from 'katex';
import type { KatexOptions } from 'katex';
import { translate } from '#base/page/i18n.ts';
import type { CopyButtonMaker } from '../copy.ts';

export type TexTypesetter = typeof katex;

/** Formulas come from anywhere: no links, no images, no endless macros. */
const TEX_OPTIONS: Readonly<KatexOptions> = Object.freeze({
  trust: false,
  throwOnError: false,
  strict: 'ignore',
  output: 'htmlAndMathml',
  maxSize: 50,
  maxExpand: 1000,
  errorColor: 'var(--danger)',
});

/** What the typesetter could not read: a formula as a whole, or a command in it. */
const ERROR = '.katex-error, [style*="--danger"]';

/** Some fifty roots or fractions in one another. Twice as many bring the page's process down. */
const MOST_DEPTH = 400; // elements

let loading: Promise<TexTypesetter> | undefined;
let loaded: TexTypesetter | null = null;

/** Once for a page; chemistry comes with it. */
export function loadTexTypesetter(): Promise<TexTypesetter> {
  loading ??= Promise.all([import('katex'), import('katex/dist/katex.min.css')]).then(
    async ([typesetter]) => {
      await import('katex/contrib/mhchem');
      loaded = typesetter.default;
      return loaded;
    },
  );
  return loading;
}

export const loadedTexTypesetter = (): TexTypesetter | null => loaded;

/** The only way for a formula to come into a page. Throws for one that is nested too deep. */
export function typeset(
  typesetter: TexTypesetter,
  tex: string,
  target: HTMLElement,
  displayMode = false,
): void {
  typesetter.render(tex, target, { ...TEX_OPTIONS, displayMode });
  if (!isTooDeep(target)) return;
  target.replaceChildren();
  throw new Error('Nested too deep');
}

function isTooDeep(root: Element): boolean {
  if (root.getElementsByTagName('*').length <= MOST_DEPTH) return false;
  let level = [...root.children];
  for (let depth = 0; depth < MOST_DEPTH && level.length > 0; depth++) {
    level = level.flatMap(({ children }) => [...children]);
  }
  return level.length > 0;
}

/** Draws a formula over its source, which stays readable if that fails. */
export function renderMathBlock(
  carrier: HTMLElement,
  { copyButton }: { copyButton: CopyButtonMaker },
): void {
  if (carrier.dataset.rb !== undefined) return;
  carrier.dataset.rb = '';
  const tex = carrier.dataset.tex ?? '';
  const isFigure = carrier.matches('figure');
  carrier.title = tex;
  const drawing = document.createElement(isFigure ? 'div' : 'span');
  drawing.className = 'zr-math-render';
  const head = isFigure ? mathHead(copyButton(() => tex)) : undefined;
  if (head) carrier.prepend(head);

  const draw = (typesetter: TexTypesetter) => {
    typeset(typesetter, tex, drawing, carrier.classList.contains('zr-math--display'));
    if (drawing.querySelector(ERROR)) carrier.classList.add('zr-math--error');
    if (head) {
      for (const source of carrier.querySelectorAll<HTMLElement>(':scope > pre')) {
        source.hidden = true;
      }
      head.after(drawing);
    } else carrier.replaceChildren(drawing);
    carrier.classList.add('zr-math--ready');
  };
  const fail = () => carrier.classList.add('zr-math--error');
  if (!loaded) {
    loadTexTypesetter().then(draw).catch(fail);
    return;
  }
  try {
    draw(loaded);
  } catch {
    fail();
  }
}

function mathHead(copyButton: HTMLElement): HTMLElement {
  const head = document.createElement('figcaption');
  head.className = 'zr-code-head';
  const label = document.createElement('span');
  label.className = 'zr-code-lang';
  label.textContent = translate('reading.sci.lang.math');
  head.append(label, copyButton);
  return head;
}
