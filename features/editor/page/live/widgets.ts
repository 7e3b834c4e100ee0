// What stands in the text where its markup is hidden.

import { type EditorView, WidgetType } from '@codemirror/view';
import { translate } from '#base/page/i18n.ts';
import {
  CALLOUT_ICONS,
  type CalloutStyle,
  defaultCalloutTitle,
} from '#features/rendering/common/callouts.ts';
import type { FenceInfo } from '#features/rendering/common/fences.ts';
import { createCodeCopyButton } from '#features/rendering/page/copy.ts';
import { renderMathBlock } from '#features/rendering/page/science/tex.ts';
import { fenceCode } from '../syntax.ts';

/** A widget that is known by what it shows. Clicks on it place the cursor. */
abstract class LiveWidget extends WidgetType {
  /** Two widgets of one kind and key look and act alike. */
  abstract readonly key: string;

  override eq(other: LiveWidget): boolean {
    return other.key === this.key;
  }

  override ignoreEvent(_event: Event): boolean {
    return false;
  }
}

export class MathWidget extends LiveWidget {
  readonly key: string;
  readonly #tex: string;
  readonly #display: boolean;

  constructor(tex: string, display: boolean) {
    super();
    this.#tex = tex;
    this.#display = display;
    this.key = `${display} ${tex}`;
  }

  override toDOM(view: EditorView): HTMLElement {
    const dom = element('span', this.#display ? 'zr-math zr-math--display' : 'zr-math');
    const dollars = this.#display ? '$$' : '$';
    dom.dataset.tex = this.#tex;
    dom.textContent = dollars + this.#tex + dollars;
    dom.addEventListener('mousedown', (event) => {
      if ((event.target as Element).closest('button')) return;
      event.preventDefault();
      view.focus();
      view.dispatch({ selection: { anchor: view.posAtDOM(dom) } });
    });
    renderMathBlock(dom, { copyButton: createCodeCopyButton });
    return dom;
  }

  override ignoreEvent(): boolean {
    return true;
  }
}

export class FenceHeadWidget extends LiveWidget {
  readonly key: string;
  readonly #info: FenceInfo;

  constructor(info: FenceInfo) {
    super();
    const { lang, title, group, preview } = info;
    this.#info = info;
    this.key = JSON.stringify([lang, title, group, preview]);
  }

  override toDOM(view: EditorView): HTMLElement {
    const { lang, title, group } = this.#info;
    const dom = element('span', 'cm-lp-fence-label cm-lp-fence-head');
    dom.append(element('span', 'cm-lp-fence-lang', lang || translate('reading.code.plain')));
    if (title) dom.append(element('span', 'cm-lp-fence-title', title));
    if (group) dom.append(element('span', 'cm-lp-fence-group', group));
    const copy = createCodeCopyButton(() => fenceCode(view.state, view.posAtDOM(dom)));
    copy.classList.add('cm-lp-fence-copy');
    dom.append(copy);
    return dom;
  }

  override ignoreEvent(event: Event): boolean {
    return (event.target as Element).closest('.cm-lp-fence-copy') !== null;
  }
}

export interface CalloutIcon {
  style: CalloutStyle;
  fold: string;
  /** The type as written, where the callout has no title of its own. */
  untitled: string | undefined;
}

export class CalloutIconWidget extends LiveWidget {
  readonly key: string;
  readonly #icon: CalloutIcon;

  constructor(icon: CalloutIcon) {
    super();
    this.#icon = icon;
    this.key = JSON.stringify(icon);
  }

  override toDOM(): HTMLElement {
    const { style, fold, untitled } = this.#icon;
    const dom = element('span', 'cm-lp-callout-icon');
    dom.innerHTML = CALLOUT_ICONS[style];
    if (fold) dom.dataset.fold = fold;
    if (untitled === undefined) return dom;
    dom.append(element('span', 'cm-lp-callout-title-text', defaultCalloutTitle(untitled)));
    return dom;
  }
}

export class TaskWidget extends LiveWidget {
  readonly key: string;
  readonly #checked: boolean;

  constructor(checked: boolean) {
    super();
    this.#checked = checked;
    this.key = String(checked);
  }

  override toDOM(): HTMLElement {
    const dom = element('span', 'cm-lp-task');
    dom.role = 'checkbox';
    dom.ariaLabel = translate('slashMenu.cmd.checkbox');
    this.updateDOM(dom);
    return dom;
  }

  override updateDOM(dom: HTMLElement): boolean {
    dom.classList.toggle('cm-lp-task-checked', this.#checked);
    dom.ariaChecked = String(this.#checked);
    return true;
  }
}

/** A mark that says nothing to those who listen. */
class OrnamentWidget extends LiveWidget {
  readonly key: string;
  readonly #content: string;

  constructor(className: string, content = '') {
    super();
    this.key = className;
    this.#content = content;
  }

  override toDOM(): HTMLElement {
    const dom = element('span', this.key);
    dom.ariaHidden = 'true';
    dom.innerHTML = this.#content;
    return dom;
  }
}

export const ruleWidget = new OrnamentWidget('cm-lp-hr-rule');

const bullets = [0, 1, 2].map((n) => new OrnamentWidget(`cm-lp-bullet cm-lp-bullet-${n}`));

export const bulletWidget = (depth: number): WidgetType => bullets[depth % 3]!;

export class StepNumberWidget extends LiveWidget {
  readonly key: string;

  constructor(step: number) {
    super();
    this.key = String(step);
  }

  override toDOM(): HTMLElement {
    const dom = element('span', 'cm-lp-step-num');
    dom.ariaHidden = 'true';
    dom.append(element('span', 'cm-lp-step-num-n', this.key));
    return dom;
  }
}

function element(name: 'span', className: string, text = ''): HTMLElement {
  const dom = document.createElement(name);
  dom.className = className;
  dom.textContent = text;
  return dom;
}
