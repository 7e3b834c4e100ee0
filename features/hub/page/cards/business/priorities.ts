// The user's priorities, written where they stand: in `tasks/objectives.md`.

import './business.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { OBJECTIVES_PATH } from '#features/cockpit/common/objectives-file.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import { createWidget } from '../kit/create-widget.ts';
import { ctaButton, emptyState, subLine } from '../kit/markup.ts';
import {
  flushPriorities,
  hasUnsavedPriorities,
  PRIORITIES_CONTEXT,
  type PrioritiesFile,
  readPriorities,
  savePriorities,
  shownPriorities,
} from './priorities-file.ts';

/** In the file of an earlier form, which only changes when the user wants it. */
let isConverting = false;

export const createPrioritiesCard = createWidget<{ file: PrioritiesFile | null }>({
  start(card, signal) {
    const unsubscribe = onVaultChange(({ paths }) => {
      if (paths.includes(OBJECTIVES_PATH)) card.becomeOld();
    });
    window.addEventListener('beforeunload', flushPriorities, { signal });
    signal.addEventListener('abort', () => {
      unsubscribe();
      flushPriorities();
    });
  },
  async read() {
    if (isBeingWritten()) return undefined;
    const file = await readPriorities();
    return isBeingWritten() ? undefined : { file }; // somebody may have begun to type meanwhile
  },
  draw({ file }) {
    const say = (key: string) => translate(`dashgrid.w.ceoCap.${key}`);
    if (!file) return emptyState(say('empty'));
    if (file.format === 'unstructured') return emptyState(say('unstructured'));
    if (file.format === 'legacy') {
      const sections = file.sections.map(({ id, items }) => {
        const rows = items.map(
          ({ text, done }) => `<li ${done ? 'class="is-done"' : ''}>${escapeHtml(text)}</li>`,
        );
        return `<section><b>${say(id)}</b><ul>${rows.join('') || '<li>—</li>'}</ul></section>`;
      });
      const way = isConverting
        ? subLine(say('converting'))
        : ctaButton(say('legacyCta'), 'convert');
      return `${subLine(say('legacy'))}<div class="dash-ceo">${sections.join('')}</div>${way}`;
    }
    const sections = file.sections.map(({ id }) => {
      const hint = id === 'week' ? ` <small>${escapeHtml(say('weekHint'))}</small>` : '';
      return `
        <div><label for="dash-ceo-${id}">${escapeHtml(say(id))}${hint}</label>
        <textarea id="dash-ceo-${id}" class="ctl-field" data-section="${id}" rows="3" spellcheck="false" placeholder="${escapeHtml(say('placeholder'))}"></textarea></div>`;
    });
    return `<div class="dash-ceo">${sections.join('')}</div><p class="dash-w-sub dash-ceo-status" aria-live="polite"></p>`;
  },
  finish(body, { file }) {
    const status = body.querySelector('.dash-ceo-status');
    for (const field of body.querySelectorAll<HTMLTextAreaElement>('[data-section]')) {
      const { section = '' } = field.dataset;
      const { content: written = '' } = file?.sections.find(({ id }) => id === section) ?? {};
      const content = shownPriorities(section, written);
      if (field.value !== content) field.value = content;
      field.oninput = () => {
        const say = (key: string, values = {}) => {
          if (status) status.textContent = translate(`dashgrid.w.ceoCap.${key}`, values);
        };
        say('saving');
        savePriorities(section, field.value, (reason) =>
          reason === undefined ? say('saved') : say('saveError', { reason }),
        );
      };
    }
  },
  async act(_action, _data, card) {
    if (isConverting) return;
    isConverting = true;
    void card.refresh();
    try {
      await getOrvane()?.objectives?.convert?.(PRIORITIES_CONTEXT);
    } catch (error) {
      console.warn('[ceo-objectives]', error);
    }
    isConverting = false;
    void card.refresh();
  },
});

function isBeingWritten(): boolean {
  const fields = [...document.querySelectorAll('.dash-ceo textarea')];
  return fields.length > 0 && (hasUnsavedPriorities() || fields.includes(document.activeElement!));
}
