// What waits for a yes, as the panel shows it.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';

export interface TodoItem {
  id: string;
  /** Who asks; the sentence holds this name. */
  client: string;
  sentence: string;
  /** Why it waits, or what to look out for. */
  reason?: string | undefined;
  /** What will be of its note. */
  fate?: string | undefined;
  preview?: string | undefined;
  /** Why the last yes had no effect. */
  error?: string | undefined;
  accept(): unknown;
  refuse(): unknown;
  /** A wider yes, or what a yes will mean. */
  extra?: { label: string; run(): unknown } | undefined;
}

/** `openPreviews` names the items whose preview is unfolded. */
export function todoListHtml(
  items: readonly TodoItem[],
  openPreviews: ReadonlySet<string>,
): string {
  return items.map((item) => itemHtml(item, openPreviews.has(item.id))).join('');
}

function itemHtml(
  { id, client, sentence, reason, fate, preview, error, extra }: TodoItem,
  isPreviewOpen: boolean,
): string {
  const button = (act: string, label: string, look: string) =>
    `<button type="button" class="${look} btn-sm" data-act="${act}">${escapeHtml(label)}</button>`;
  return `
    <li class="proc-item ui-proposed" data-item="${escapeHtml(id)}">
      <p>${escapeHtml(sentence).replace(escapeHtml(client), '<b>$&</b>')}</p>
      ${reason ? `<p class="proc-reason">${escapeHtml(reason)}</p>` : ''}
      ${fate ? `<p class="ui-hint">${escapeHtml(fate)}</p>` : ''}
      ${
        preview
          ? `<details class="proc-preview" ${isPreviewOpen ? 'open' : ''}>
              <summary>${iconHtml('chevron')}${escapeHtml(translate('assist.preview'))}</summary>
              <pre>${escapeHtml(preview)}</pre>
            </details>`
          : ''
      }
      ${error ? `<p class="tx-status err" role="alert">${escapeHtml(error)}</p>` : ''}
      <div class="proc-actions">
        ${button('accept', translate('assist.accept'), 'btn-secondary')}
        ${extra ? button('extra', extra.label, 'btn-ghost') : ''}
        ${button('refuse', translate('assist.refuse'), 'btn-ghost')}
      </div>
    </li>`;
}
