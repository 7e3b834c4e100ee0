// The form in which people write a mental model of their own.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createElement } from '#base/ui/markup.ts';
import { type FirmwareDraft, firmwareOfDraft } from '../../common/custom-models.ts';
import { FIRMWARE_CATEGORIES, type Firmware } from '../../common/models.ts';

export interface CreatorOptions {
  onCreate(model: Firmware): void;
  onCancel(): void;
}

export function createFirmwareCreator({ onCreate, onCancel }: CreatorOptions) {
  const dom = createElement<HTMLFormElement>(`
    <form class="fp-creator" data-slot="creator" novalidate hidden>
      <header class="fp-creator-head">
        <h3 data-i18n="firmware.creator.title"></h3>
        <button type="button" class="btn-icon btn-sm" data-action="cancel-creator" data-i18n-title="firmware.creator.cancelTip" data-i18n-aria-label="firmware.creator.cancelTip">${iconHtml('close')}</button>
      </header>
      ${field('iconLabel', '<input name="icon" class="ctl-field" maxlength="2" />')}
      ${field('nameLabel', '<input name="name" class="ctl-field" required data-i18n-placeholder="firmware.creator.namePh" />')}
      ${field(
        'categoryLabel',
        `<select name="category" class="ctl-field">${FIRMWARE_CATEGORIES.map((id) => `<option value="${escapeHtml(id)}" data-i18n="firmware.category.${escapeHtml(id)}"></option>`).join('')}</select>`,
      )}
      ${field('sourceLabel', '<input name="source" class="ctl-field" data-i18n-placeholder="firmware.creator.sourcePh" />')}
      ${field('punchlineLabel', '<input name="oneLiner" class="ctl-field" required data-i18n-placeholder="firmware.creator.punchlinePh" />', 'fp-wide')}
      ${field('promptLabel', '<textarea name="prompt" class="ctl-field" rows="6" required data-i18n-placeholder="firmware.creator.promptPh"></textarea>', 'fp-wide')}
      <p class="fp-wide ui-hint" data-slot="prompt-hint"></p>
      <footer class="fp-wide fp-creator-actions">
        <p class="ui-hint err" role="alert" data-slot="creator-err" hidden></p>
        <button type="button" class="btn-ghost" data-action="cancel-creator" data-i18n="firmware.creator.cancel"></button>
        <button type="submit" class="btn-primary" data-i18n="firmware.creator.submit"></button>
      </footer>
    </form>`);
  const error = dom.querySelector<HTMLElement>('[data-slot="creator-err"]')!;
  showHint();
  registerRelocalizer(showHint);

  dom.addEventListener('submit', (event) => {
    event.preventDefault();
    const draft = Object.fromEntries(new FormData(dom)) as unknown as FirmwareDraft;
    const made = firmwareOfDraft(draft, Math.random());
    if (made.ok) {
      onCreate(made.firmware);
      dom.reset();
      return;
    }
    error.innerHTML = `${iconHtml('warn')} ${escapeHtml(translate(made.fault))}`;
    error.hidden = false;
  });
  dom.addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest('[data-action="cancel-creator"]');
    if (pressed?.closest('footer')) dom.reset(); // whoever leaves otherwise finds it again
    if (pressed) onCancel();
  });

  return {
    dom,
    open(): void {
      error.hidden = true;
      error.textContent = '';
      dom.hidden = false;
      dom.querySelector<HTMLInputElement>('[name="name"]')!.focus();
    },
    close(): void {
      dom.hidden = true;
    },
  };

  function showHint(): void {
    const hint = dom.querySelector('[data-slot="prompt-hint"]')!;
    hint.innerHTML = translate('firmware.creator.promptHint');
  }
}

function field(label: string, control: string, className = ''): string {
  return `<label class="${className}"><span class="ui-label" data-i18n="firmware.creator.${label}"></span>${control}</label>`;
}
