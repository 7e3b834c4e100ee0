// Whether a newer version is published, and what became of the updates in the background.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { UpdateCheckResult } from '#contract/channels/desktop.ts';
import { updateBlockedText, updateFaultText } from '#features/desktop/page/notices/updates.ts';
import { actionButton, settingRow } from './rows.ts';

const text = (key: string, values?: Record<string, string | number>) =>
  translate(`settings.about.${key}`, values);

type Answer = Omit<UpdateCheckResult, 'hasUpdate'> & { hasUpdate?: boolean };
type UpdateRowState = 'idle' | 'checking' | Answer;

/** The last answer is there again when the settings open anew. */
let state: UpdateRowState = 'idle';
/** The one on screen. */
let row: HTMLElement | undefined;

export function updateRow(): HTMLElement {
  row = document.createElement('div');
  row.className = 'set-beh-row set-update';
  show(state);
  return row;
}

async function check(): Promise<void> {
  show('checking');
  const checkedAt = Date.now();
  const failed = (error: string): Answer => ({
    current: '',
    latest: null,
    downloadUrl: null,
    autoUpdater: null,
    checkedAt,
    error,
  });
  const ask = getOrvane()?.app?.checkUpdate;
  show(
    ask
      ? await ask().catch((error: Error) => failed(error.message || 'check failed'))
      : failed(text('ipcUnavailableWeb')),
  );
  // The button that was pressed is gone.
  if (document.activeElement === document.body) row?.querySelector('button')?.focus();
}

function show(next: UpdateRowState): void {
  state = next;
  row?.replaceChildren(...drawn(state).children);
}

function drawn(shown: UpdateRowState): HTMLElement {
  const again = (key: string) => actionButton(text(key), check);
  if (shown === 'idle') return settingRow(text('updates'), again('check'));
  if (shown === 'checking') return settingRow(text('updates'), hint(text('checking')));
  const { current, latest, hasUpdate, error, downloadUrl, checkedAt } = shown;
  const background = backgroundLines(shown);
  if (error) {
    const row = settingRow(text('updates'), again('retry'));
    // The text for `disabled` has markup of its own.
    const reason =
      error === 'disabled'
        ? text('updateDisabled')
        : escapeHtml(text('updateFailed', { reason: faultText(error) }));
    return withLines(row, reason, ...background);
  }
  const installed = escapeHtml(
    text('installedVersion', { version: current, ago: formatCheckedAgo(checkedAt) }),
  );
  if (!hasUpdate || !latest) {
    return withLines(settingRow(text('upToDate'), again('recheck')), installed, ...background);
  }
  const download = downloadUrl
    ? actionButton(text('download'), () => void window.open(downloadUrl, '_blank'))
    : again('recheck'); // by then it may have arrived, or been refused
  const way = downloadUrl ? [] : [text(isComing(shown) ? 'installsOnQuit' : 'releaseUnavailable')];
  const row = settingRow(text('newVersion', { version: latest }), download);
  row.querySelector('b')!.insertAdjacentHTML('afterbegin', `${iconHtml('spark')} `);
  return withLines(row, ...way.map(escapeHtml), installed, ...background);
}

/** What requests say of themselves is English alone. */
function faultText(error: string): string {
  return updateFaultText(/^(?:timeout|fetch failed)$/.test(error) ? 'unreachable' : error);
}

/** Nobody has to fetch what arrives by itself. */
function isComing({ autoUpdater }: Answer): boolean {
  return ['available', 'downloading', 'downloaded'].includes(autoUpdater?.phase ?? '');
}

/** What the person would otherwise never hear of. */
function backgroundLines({ autoUpdater }: Answer): string[] {
  if (!autoUpdater) return [];
  const { phase, error, installBlocked } = autoUpdater;
  const lines = [];
  if (installBlocked) lines.push(escapeHtml(updateBlockedText(installBlocked)));
  if (phase === 'error') {
    lines.push(escapeHtml(text('bgUpdateFailed', { reason: updateFaultText(error || 'unknown') })));
  }
  return lines.length > 0 ? [...lines, escapeHtml(text('bgUpdateLogHint'))] : [];
}

function withLines(row: HTMLElement, ...lines: string[]): HTMLElement {
  for (const line of lines) {
    row.firstElementChild!.insertAdjacentHTML('beforeend', `<p class="ui-hint">${line}</p>`);
  }
  return row;
}

function hint(text: string): HTMLElement {
  const dom = document.createElement('span');
  dom.className = 'ui-hint';
  dom.textContent = text;
  return dom;
}

/** Rounds, and knows seconds. */
function formatCheckedAgo(checkedAt: number, now = Date.now()): string {
  const seconds = Math.max(0, Math.round((now - checkedAt) / 1000));
  if (seconds < 5) return translate('settings.common.ago.now');
  if (seconds < 60) return translate('settings.common.ago.sec', { n: seconds });
  if (seconds < 3600) return translate('settings.common.ago.min', { n: Math.round(seconds / 60) });
  return translate('settings.common.ago.hour', { n: Math.round(seconds / 3600) });
}
