// The assistants of this computer and those that are connected, each with what it may do.

import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import type { AssistantClient } from '#contract/channels/clients.ts';
import type { McpAuto } from '#features/review/page/proposals/risk.ts';
import { autoLevelOf } from './grants.ts';
import type { McpSessionSummary } from './session-list.ts';

/**
 * A snapshot that the panel's redraw fills anew. The functions below read it and return markup, so
 * a change to one of these values shows after the next redraw and not before.
 */
export interface Connections {
  clients: readonly AssistantClient[];
  /** Pending and active ones. */
  sessions: readonly McpSessionSummary[];
  /** Names whose request waits further up. */
  asking: ReadonlySet<string>;
  /** The settings let nobody in, whatever each was allowed. */
  isShut: boolean;
  /** The user wants to see those that are not connected too. */
  showsOthers: boolean;
  /** Clients that are being connected or disconnected. */
  underWay: ReadonlySet<string>;
  /**
   * Ids of clients, as in `underWay`; `asking` holds names instead. An id enters when connecting
   * or disconnecting ends in an error other than 'declined', and leaves as the next try for that
   * client starts.
   */
  failed: ReadonlySet<string>;
  /** Whose wider permission waits for a second yes. */
  confirming: string | undefined;
}

/**
 * Pending sessions count through `asking` alone: a name that the user refused is left out there,
 * so its session does not make the panel look connected. One installed client is enough, even
 * without a session.
 */
export function hasConnection({ clients, sessions, asking }: Connections): boolean {
  return (
    asking.size > 0 ||
    sessions.some(({ state }) => state === 'active') ||
    clients.some(({ installed }) => installed)
  );
}

export function connectionsHtml(connections: Connections): string {
  const { clients, sessions, showsOthers } = connections;
  const active = sessions.filter(({ state }) => state === 'active');
  // With nothing connected and no wish to see the others the list stays empty, and the panel's
  // empty block stands in its place. Once one of three clients is installed, all three are listed.
  const known = showsOthers || hasConnection(connections) ? clients : [];
  // Sessions whose name fits no listed client still get a row, or the user could not end them from
  // here. While the clients are not loaded yet, `known` is empty and every active session counts
  // as a stranger.
  const strangers = active.filter(({ client }) => known.every(({ name }) => name !== client));
  return [
    ...known.flatMap((client) => {
      // All of them: one that only took the name must not hide behind the other.
      const own = active.filter((session) => session.client === client.name);
      if (own.length === 0) return clientHtml(client, connections);
      return own.map((session) => sessionHtml(session, connections, client));
    }),
    ...strangers.map((session) => sessionHtml(session, connections)),
  ].join('');
}

function clientHtml(
  { id, name, installed, clientKey }: AssistantClient,
  connections: Connections,
): string {
  const isAsking = connections.asking.has(name);
  const ready = connections.isShut ? 'shut' : 'ready';
  // The order matters: a name that asks shows 'asking' even if it is installed. Shut settings
  // change only installed clients, so one that is not installed shows 'off' either way.
  const state = isAsking ? 'asking' : installed ? ready : 'off';
  const act = installed ? 'disconnect' : 'connect';
  const level = autoLevelOf(clientKey);
  return `
    <li class="proc-conn-row" data-client="${id}">
      <div class="proc-conn-top">
        <b>${escapeHtml(name)}</b>
        <span class="tx-status ${state === 'ready' ? 'ok' : ''}">${text(`assist.conn.${state}`)}</span>
        ${isAsking ? '' : connectionButton(act, connections.underWay.has(id))}
      </div>
      ${failureHtml(connections, id)}
      ${installed && clientKey ? autoLevelHtml(`c:${id}`, name, level, connections) : ''}
    </li>`;
}

/**
 * Without `known` the row carries no client id, so a click on its button can revoke the session
 * but finds no installed client to disconnect.
 */
function sessionHtml(
  { id, client, expiresAt, scopes, auto, remembered }: McpSessionSummary,
  connections: Connections,
  known?: AssistantClient,
): string {
  const { isShut } = connections;
  const until = translate('assist.conn.until', { time: timeText(expiresAt) });
  // The switch shows only while `auto` is 'off'. Its `aria-checked` is also what the panel reads
  // on a click to choose the next scopes: true leads to reading only, false to proposing.
  const canPropose = scopes.includes('write');
  return `
    <li class="proc-conn-row proc-mcp-row" data-session="${escapeHtml(id)}" ${known ? `data-client="${known.id}"` : ''}>
      <div class="proc-conn-top">
        <b>${escapeHtml(client)}</b>
        <span class="tx-status ${isShut ? '' : 'ok'}">${isShut ? text('assist.conn.shut') : escapeHtml(until)}</span>
        ${connectionButton('disconnect', known !== undefined && connections.underWay.has(known.id))}
      </div>
      ${known ? failureHtml(connections, known.id) : ''}
      ${remembered ? autoLevelHtml(`s:${id}`, client, auto, connections) : ''}
      ${
        auto === 'off'
          ? `<div class="proc-switch">
              <span>${text('assist.conn.canPropose')}</span>
              <button type="button" class="ctl-switch" role="switch" data-act="can-propose" aria-checked="${canPropose}" aria-label="${text('assist.conn.canPropose')}"></button>
            </div>`
          : ''
      }
    </li>`;
}

function connectionButton(act: 'connect' | 'disconnect', isUnderWay: boolean): string {
  const look = act === 'connect' ? 'btn-secondary proc-connect' : 'btn-ghost';
  return `<button type="button" class="${look} btn-sm" data-act="${act}" ${isUnderWay ? 'disabled' : ''}>${text(`assist.conn.${act}`)}</button>`;
}

function failureHtml({ failed }: Connections, id: string): string {
  return failed.has(id)
    ? `<p class="tx-status err" role="alert">${text('assist.conn.failed')}</p>`
    : '';
}

/**
 * `key` is 'c:' plus a client id or 's:' plus a session id, so the two kinds cannot collide. The
 * panel reads it back from `data-mode-key` and keeps it as `confirming`, which puts the question
 * under the row with that key.
 */
function autoLevelHtml(
  key: string,
  client: string,
  current: McpAuto,
  { confirming }: Connections,
): string {
  const label = escapeHtml(translate('assist.mode.label', { client }));
  const levels = (['off', 'create', 'all'] as const).map(
    (level) =>
      `<button type="button" class="ctl-seg-b" data-act="level" data-level="${level}" aria-pressed="${level === current}">${text(`assist.mode.${level}`)}</button>`,
  );
  // Until the second yes nothing has been sent, so the pressed button above still shows the old
  // level.
  const question = `
    <div class="proc-confirm">
      <p>${escapeHtml(translate('assist.mode.confirm', { client }))}</p>
      <div class="proc-actions">
        <button type="button" class="btn-secondary btn-sm" data-act="confirm-all">${text('assist.mode.confirmYes')}</button>
        <button type="button" class="btn-primary btn-sm" data-act="keep-level">${text('assist.refuse')}</button>
      </div>
    </div>`;
  return `
    <div class="proc-mode" data-mode-key="${escapeHtml(key)}">
      <div class="ctl-seg" role="group" aria-label="${label}">${levels.join('')}</div>
      <p class="ui-hint">${text(`assist.mode.hint.${current}`)}</p>
      ${confirming === key ? question : ''}
    </div>`;
}

function timeText(time: number): string {
  const format = { hour: '2-digit', minute: '2-digit' } as const;
  return new Date(time).toLocaleTimeString(currentLocale(), format);
}

function text(key: string): string {
  return escapeHtml(translate(key));
}
