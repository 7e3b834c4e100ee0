// The one place where the user sees what outside assistants ask, and settles what each may do.

import './panel.css';
import { iconHtml } from '#base/common/icons.ts';
import type { BusTopics } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay, syncOverlay } from '#base/ui/overlays.ts';
import { redrawItems, redrawMarkup } from '#base/ui/redraw.ts';
import { makeCloseButton } from '#base/ui/sheet.ts';
import type { AssistantClient, AssistantClientId } from '#contract/channels/clients.ts';
import type { CaptureSource } from '#features/review/page/proposals/captures.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { privacyOfNew } from '#vault/page/private-sources.ts';
import { createCaptureItems } from './capture-items.ts';
import { type Connections, connectionsHtml, hasConnection } from './connections.ts';
import { notifyOnce, setPendingBadge } from './notices.ts';
import { createOwnWork } from './own-work.ts';
import { createPermissionItem } from './permission-item.ts';
import type { McpClientsPort } from './port.ts';
import { createPrivacyChoices } from './privacy-choices.ts';
import { createRoutineItem } from './routine-item.ts';
import type { McpSessionSummary } from './session-list.ts';
import { MCP_GRANT_DEFAULT_MS, PROPOSE_SCOPES, READ_SCOPES } from './sessions.ts';
import { type TodoItem, todoListHtml } from './todo-list.ts';

export interface AssistantsPanelOptions {
  /** Absent where no assistant can be connected from here. */
  clients?: McpClientsPort | undefined;
  captures: CaptureSource;
  /** Shows all that assistants would like to record. */
  openCaptures(): void;
  /** Whether Kivo may use the web. */
  webAllowed(): boolean;
  /** Whether the settings let assistants in at all. */
  clientsAllowed(): boolean;
  /** It wants to be seen before the other panels. */
  onOpen?(): void;
}

/**
 * State lives in the variables below; events and clicks change it and then call `redraw`, which
 * derives the view from it. The panel listens to the bus and keeps the badge up to date even while
 * it is closed, until `destroy` is called.
 */
export function mountAssistantsPanel({
  clients: port,
  captures: source,
  openCaptures,
  webAllowed,
  clientsAllowed,
  onOpen,
}: AssistantsPanelOptions) {
  const el = createElement(`
    <aside id="process-panel" class="proc-panel tx-sheet" tabindex="-1" data-i18n-aria-label="assist.title">
      <header class="proc-head tx-head"><span class="proc-title tx-title" data-i18n="assist.title"></span></header>
      <div class="proc-body">
        <section class="proc-section proc-todo">
          <div class="proc-section-h">
            <span class="proc-todo-count"></span>
            <button type="button" class="proc-accept-all btn-ghost btn-sm" data-act="accept-all" data-i18n="assist.todo.acceptAll"></button>
          </div>
          <ul class="proc-todo-list"></ul>
        </section>
        <section class="proc-section proc-conn">
          <div class="proc-section-h" data-i18n="assist.conn.title"></div>
          <ul class="proc-conn-list"></ul>
          <p class="proc-restart-hint ui-hint" role="status" hidden>
            <span></span>
            <button type="button" class="btn-ghost btn-sm" data-act="hide-hint" data-i18n="assist.restartHint.dismiss"></button>
          </p>
          <div class="proc-empty-block">
            <p data-i18n="assist.empty"></p>
            <div class="proc-actions">
              <button type="button" class="proc-connect-claude btn-primary" data-act="connect-claude" data-i18n="assist.empty.connect"></button>
              <button type="button" class="proc-others btn-ghost" data-act="others" data-i18n="assist.conn.others"></button>
            </div>
          </div>
        </section>
      </div>
      <details class="proc-more">
        <summary>${iconHtml('chevron')}<span data-i18n="assist.more"></span></summary>
        <h3 data-i18n="process.rules.title"></h3>
        <ul>${[1, 2, 3, 4, 5, 6].map((rule) => `<li data-i18n="process.rules.${rule}"></li>`).join('')}</ul>
      </details>
    </aside>`);
  const part = <Kind extends HTMLElement = HTMLElement>(name: string) =>
    el.querySelector<Kind>(`.proc-${name}`)!;
  part('head').append(makeCloseButton(close));
  // `redraw` is hoisted, but it reads variables declared further down. The helpers may keep it,
  // yet must not call it while they are being created, or it throws.
  const routine = createRoutineItem(redraw);
  const permission = createPermissionItem(redraw);
  part('todo').append(permission.dom, routine.dom);
  const work = createOwnWork(webAllowed);
  const privacy = createPrivacyChoices(redraw);
  const captures = createCaptureItems(source, privacy, redraw);
  part('more').querySelector('summary')!.after(work.dom);
  const reminder = createElement<HTMLButtonElement>(
    '<button type="button" class="proc-reminder btn-secondary btn-sm" data-i18n="assist.title"></button>',
  );
  reminder.addEventListener('click', open);
  document.body.append(el, reminder);

  let isOpen = false;
  let clients: readonly AssistantClient[] = [];
  let sessions: readonly McpSessionSummary[] = [];
  // As last drawn; clicks find their item here by id. `redraw` puts a new array in its place
  // instead of changing this one, so 'accept-all' can walk the old list to its end while a yes on
  // the way draws a shorter one.
  let todo: readonly TodoItem[] = [];
  let showsOthers = false;
  let confirming: string | undefined;
  let isAsking = false;
  // Makes the notice key of each round differ: 'request:Bot 0:1', then 'request:Bot 0:2'. Without
  // it `notifyOnce` would keep silent about a name that comes back.
  let asked = 0;
  // By id, in the order of arrival. Being in here means undecided: whoever deletes the entry first
  // settles it.
  const proposals = new Map<string, BusTopics['mcp:proposal']>();
  // Names, not session ids, because a program can come back with a new session. Kept for the life
  // of the panel and not stored.
  const refusedNames = new Set<string>();
  // Kept outside the page, since the list is drawn anew from markup that has to be told which
  // previews were open.
  const openPreviews = new Set<string>();
  const underWay = new Set<string>();
  const failed = new Set<string>();

  el.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-act]');
    if (button) act(button);
  });
  el.addEventListener(
    'toggle', // does not bubble
    ({ target }) => {
      const preview = target as HTMLDetailsElement;
      const id = preview.closest<HTMLElement>('[data-item]')?.dataset.item;
      // The rules at the foot of the panel are a `details` too, but belong to no item.
      if (id === undefined) return;
      if (preview.open) openPreviews.add(id);
      else openPreviews.delete(id);
    },
    true,
  );

  const subscriptions = [
    registerOverlay({
      el,
      close,
      // While something else on the page holds the focus, the panel does not count as open for the
      // overlays, though it stays visible. Focus on the body counts, as that is where it falls
      // when nothing holds it.
      isOpen: () => isOpen && [el, document.body].some((place) => holdsFocus(place)),
    }),
    registerRelocalizer(redraw),
    getOrvane()?.settings?.onChanged?.(redraw),
    eventBus.on('mcp:sessions', ({ sessions: summaries }) => {
      const live = summaries as readonly McpSessionSummary[];
      // Must be set before both calls: `redraw` and `tellRequests` read `sessions`. A session in
      // any other state vanishes from the panel here.
      sessions = live.filter(({ state }) => state === 'pending' || state === 'active');
      redraw();
      tellRequests();
    }),
    eventBus.on('mcp:proposal', (proposal) => {
      const { id, client } = proposal;
      proposals.set(id, proposal);
      redraw();
      notifyOnce(`proposal:${id}`, translate('assist.notify.proposal', { client }), open);
    }),
    eventBus.on('mcp:proposal-dropped', ({ id }) => {
      if (proposals.delete(id)) redraw();
    }),
    eventBus.on('mcp:capture', ({ id, client, kind, added }) => {
      if (!added) return;
      notifyOnce(
        `capture:${id}`,
        translate(`assist.notify.capture.${kind}`, { client }),
        openCaptures,
      );
    }),
    eventBus.on('mcp:captures', () => void captures.load()),
    eventBus.on('process:auth', (action) => {
      // The question is handed over first, so that the redraw at the end of `open` already counts
      // it.
      permission.ask(action);
      open();
    }),
    eventBus.on('process:propose-card', ({ slug, title }) => {
      redraw();
      notifyOnce(`card:${slug}:${title}`, translate('assist.notify.card'), open);
    }),
    eventBus.on('mcp:auto-applied', async ({ id, client, title, written }) => {
      const key = written ? 'assist.auto.applied' : 'assist.auto.recorded';
      const more =
        typeof written === 'string' && isMd(written) ? await privacyOfNew([written]) : {};
      notifyOnce(`auto:${id}`, translate(key, { client, title }), undefined, more);
    }),
  ];
  redraw();
  void captures.load();

  return {
    el,
    open,
    close,
    isOpen: () => isOpen,
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe?.();
      work.destroy();
      // The badge sits on the body and would outlive the panel; 0 takes its two shares out of the
      // sum.
      setPendingBadge('assistants', 0);
      setPendingBadge('ai-captures', 0);
      el.remove();
      reminder.remove();
    },
  };

  function open(): void {
    // Loading happens only on the way from closed to open. A call while open brings the panel
    // forward again, focuses it and redraws.
    if (!isOpen) {
      isOpen = true;
      el.classList.add('on');
      document.body.classList.add('proc-open');
      void loadClients();
      void captures.load();
    }
    onOpen?.();
    el.focus({ preventScroll: true });
    syncOverlay(el);
    redraw();
  }

  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    // Comes before the redraw, so that a permission left undecided is no longer counted and the
    // badge does not keep it after closing.
    permission.leave();
    part('restart-hint').hidden = true;
    el.classList.remove('on');
    document.body.classList.remove('proc-open');
    redraw();
  }

  function redraw(): void {
    const asking = requests();
    const noted = captures.list();
    todo = [
      ...[...asking].map(([client, pending]) => requestItem(client, pending)),
      ...[...proposals.values()].map(proposalItem),
      ...noted,
    ];
    const others = [permission.update(), routine.update()].filter((isWaiting) => isWaiting);
    const waiting = todo.length + others.length;
    part('todo').hidden = waiting === 0;
    part('todo-count').textContent = translate('assist.todo.title', { n: waiting });
    part('accept-all').hidden = todo.length < 2;
    const list = part('todo-list');
    // Asked before the list is drawn, because an element taken out of the page loses the focus and
    // the answer would be lost.
    const hadFocus = holdsFocus(list);
    redrawItems(list, todoListHtml(todo, openPreviews));
    // Not to the next item: a second Enter would settle it unread.
    if (hadFocus && !holdsFocus(list)) el.focus({ preventScroll: true });
    // The two shares must not overlap, as the badge adds them up: 5 waiting with 2 captures among
    // them gives 3 and 2.
    setPendingBadge('assistants', waiting - noted.length);
    setPendingBadge('ai-captures', noted.length);

    const names = new Set(asking.keys());
    const connections: Connections = {
      clients,
      sessions,
      asking: names,
      showsOthers,
      underWay,
      failed,
      confirming,
      isShut: !clientsAllowed(),
    };
    redrawMarkup(part('conn-list'), connectionsHtml(connections));
    part('empty-block').hidden = hasConnection(connections);
    part('connect-claude').hidden = !port;
    part('others').hidden = !port || showsOthers;
    part('restart-hint').querySelector('span')!.textContent = translate('assist.restartHint');
    work.update();
  }

  // What waits.

  /** One notice, however many names a program gives itself: the count tells of the others. */
  function tellRequests(): void {
    // Speaks only on the change from nobody to somebody. `isAsking` falls back to false when no
    // request is left, and the next one is told again.
    const [client] = requests().keys();
    if (client !== undefined && !isAsking) {
      const message = translate('assist.notify.request', { client });
      notifyOnce(`request:${client}:${++asked}`, message, open);
    }
    isAsking = client !== undefined;
  }

  /** The pending sessions by the name that they gave. */
  function requests(): Map<string, McpSessionSummary[]> {
    // Refused names drop out here, and with them from the list, the count, the notices and the
    // names marked as asking.
    const pending = sessions.filter(
      ({ state, client }) => state === 'pending' && !refusedNames.has(client),
    );
    return Map.groupBy(pending, ({ client }) => client);
  }

  function requestItem(client: string, pending: readonly McpSessionSummary[]): TodoItem {
    const allow = (scopes: readonly string[], level?: 'create') => {
      // One yes covers every pending session under the name, and for each the grant goes out
      // before the level. The type of `level` leaves no way to allow rewriting from a request.
      for (const { id } of pending) {
        eventBus.emit('mcp:grant', { id, scopes, ttlMs: MCP_GRANT_DEFAULT_MS });
        if (level) eventBus.emit('mcp:auto', { id, client, level });
      }
      showRestartHint();
    };
    return {
      id: `session:${client}`,
      client,
      sentence: translate('assist.request', { client }),
      accept: () => allow(READ_SCOPES),
      // Whoever is not known again is asked about each time.
      extra: pending.some(({ hasKey }) => hasKey)
        ? {
            label: translate('assist.request.auto'),
            run: () => allow(PROPOSE_SCOPES, 'create'),
          }
        : undefined,
      refuse() {
        // The sessions stay in `sessions` as pending until the next 'mcp:sessions', so the name
        // has to be noted first for the redraw to leave the item out.
        refusedNames.add(client);
        for (const { id } of pending) eventBus.emit('mcp:revoke', { id });
        redraw();
      },
    };
  }

  function proposalItem(proposal: BusTopics['mcp:proposal']): TodoItem {
    const { id, client, title, target, preview, changesNote, holdReason, mayRepeat } = proposal;
    const kind = translate(`kivoChat.approve.kind.${changesNote ? 'edit' : proposal.kind}`);
    const decide = (approved: boolean) => {
      // A second click, or one after the proposal was dropped, finds nothing to delete and sends
      // nothing.
      if (!proposals.delete(id)) return;
      // A no, or a yes without leave to publish, gives a falsy value here, and spreading that adds
      // no field to the event.
      const allowed = approved && privacy.mayBePublished(id) && { isPublishable: true };
      eventBus.emit('mcp:decision', { id, approved, ...allowed });
      redraw();
    };
    const reasons = [
      holdReason === 'web-read' && translate('assist.heldWebRead'),
      mayRepeat !== undefined && translate('keptPrivate.mayRepeat', { title: mayRepeat }),
    ];
    return {
      id,
      client,
      sentence: translate('assist.proposal', { client, kind, title }),
      reason: reasons.filter(Boolean).join(' · '),
      ...privacy.linesOf(id, proposal.staysPrivateFor),
      preview: `${target}\n\n${preview}`,
      accept: () => decide(true),
      refuse: () => decide(false),
    };
  }

  // The assistants of this computer.

  async function loadClients(): Promise<void> {
    clients = (await port?.list().catch(() => [])) ?? [];
    redraw();
  }

  async function change(way: 'connect' | 'disconnect', id: AssistantClientId): Promise<void> {
    // Buttons in the list are disabled while their client is in `underWay`, but 'connect-claude'
    // is not, so this check is what stops its second click.
    if (!port || underWay.has(id)) return;
    underWay.add(id);
    failed.delete(id);
    redraw();
    const answer = await port[way](id);
    underWay.delete(id);
    // 'declined' leaves no error mark. The clients are listed again after either outcome, so the
    // row shows what is installed now and not what was asked for.
    if (!answer.ok && answer.error !== 'declined') failed.add(id);
    if (answer.ok && way === 'connect') showRestartHint();
    await loadClients();
  }

  /** Once for all times. */
  function showRestartHint(): void {
    if (readStoredJson('MCP_RESTART_HINT_SEEN', false)) return;
    // Marked as seen when shown, not when dismissed: closing the panel hides the hint, and it does
    // not come back.
    writeStoredJson('MCP_RESTART_HINT_SEEN', true);
    part('restart-hint').hidden = false;
  }

  // Clicks.

  function act(button: HTMLElement): void {
    // Finds the nearest element around the button that has the attribute. Outside such a row the
    // answer is undefined, which matches no id below.
    const placeOf = (name: string) =>
      button.closest(`[data-${name}]`)?.getAttribute(`data-${name}`) ?? undefined;
    const session = sessions.find(({ id }) => id === placeOf('session'));
    const client = clients.find(({ id }) => id === placeOf('client'));
    const item = todo.find(({ id }) => id === placeOf('item'));
    const { act = '', level = 'off' } = button.dataset;
    const grant = (scopes: readonly string[]) => {
      if (!session) return;
      eventBus.emit('mcp:grant', { id: session.id, scopes, ttlMs: MCP_GRANT_DEFAULT_MS });
    };
    // A session is addressed by its id, a client without one by its key. Whichever was sent, the
    // open question closes and the panel redraws.
    const setLevel = (wish: Pick<BusTopics['mcp:auto'], 'level' | 'confirmed'>) => {
      const { clientKey, name = '' } = client ?? {};
      if (session) eventBus.emit('mcp:auto', { id: session.id, client: session.client, ...wish });
      else if (clientKey) eventBus.emit('mcp:auto', { clientKey, client: name, ...wish });
      confirm(undefined);
    };
    const confirm = (key: string | undefined) => {
      confirming = key;
      redraw();
    };
    const actions: Readonly<Record<string, () => unknown>> = {
      accept: () => item?.accept(),
      refuse: () => item?.refuse(),
      extra: () => item?.extra?.run(),
      'accept-all': () => todo.map((each) => each.accept()),
      'hide-hint': () => {
        part('restart-hint').hidden = true;
      },
      others: () => {
        showsOthers = true;
        redraw();
      },
      'connect-claude': () => change('connect', preferredClaude()),
      connect: () => client && change('connect', client.id),
      disconnect: () => {
        // For a stranger the revoked session is all there is to end; a client that is installed is
        // disconnected through the port as well.
        if (session) eventBus.emit('mcp:revoke', { id: session.id });
        return client?.installed && change('disconnect', client.id);
      },
      'can-propose': () => grant(button.ariaChecked === 'true' ? READ_SCOPES : PROPOSE_SCOPES),
      level: () => {
        // Pressing the level in force does nothing. 'off' and 'create' are sent at once, while
        // 'all' first opens the question under this row, and only 'confirm-all' sends it, with
        // `confirmed`.
        if (button.ariaPressed === 'true') return;
        if (level === 'all') confirm(placeOf('mode-key'));
        else setLevel({ level });
      },
      'confirm-all': () => setLevel({ level: 'all', confirmed: true }),
      'keep-level': () => confirm(undefined),
    };
    actions[act]?.();
  }

  function preferredClaude(): AssistantClientId {
    const isThere = (id: AssistantClientId) =>
      clients.some((client) => client.id === id && client.detected);
    // 'claude-code' is chosen only if it was detected and 'claude-desktop' was not; with both, or
    // with neither, the answer is 'claude-desktop'.
    return !isThere('claude-desktop') && isThere('claude-code') ? 'claude-code' : 'claude-desktop';
  }
}

function holdsFocus(place: HTMLElement): boolean {
  const focused = document.activeElement;
  // The body contains everything on the page, so it counts only when it has the focus itself;
  // otherwise focus in any field elsewhere would pass as focus on the body.
  return focused === place || (place !== document.body && place.contains(focused));
}
