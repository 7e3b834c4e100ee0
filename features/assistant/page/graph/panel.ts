// Kivo in the universe: it tells of the chosen note, of its surroundings or of the whole vault, and draws
// what it proposes. Nothing of that is written.

import { messageOf } from '#base/common/message-of.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { mountActivityIndicator } from '#features/models/page/activity/indicator.ts';
import { createActivityHandle } from '#features/models/page/activity/store.ts';
import { createAskBar } from './ask-bar.ts';
import { type GraphRequest, nameOf } from './context.ts';
import { createGraphPanelFrame } from './frame.ts';
import type { GraphRunOptions, GraphRuns } from './runs.ts';

export interface KivoPanelOptions extends Pick<GraphRunOptions, 'makersFor'> {
  universe: GraphRunOptions['universe'] & Pick<PanelHandles, 'state'>;
  /** Elsewhere the answer would come unseen. */
  showUniverse(): void;
  /** Where a model is set up. */
  openSettings(): void;
}

export type KivoPanel = ReturnType<typeof mountKivoPanel>;

declare global {
  /** For the console, probes and whoever else asks about the universe. */
  var Kivo: KivoPanel | undefined;
}

const FAILURES_TO_SET_UP = ['NO_KEY', 'NO_BRIDGE'];

export function mountKivoPanel(options: KivoPanelOptions) {
  const { universe, makersFor, showUniverse, openSettings } = options;
  const { state, nodeById } = universe;
  const activity = createActivityHandle();
  const indicator = mountActivityIndicator(activity, { cancel: activity.requestCancel });
  const askBar = createAskBar({
    onAsk(question) {
      if (current) return false;
      void runAction('free', anchor, question);
      return true;
    },
  });
  const frame = createGraphPanelFrame({ onClose: close }); // Tab leads on from the bar
  frame.dom.querySelector('#kivo-status')!.before(indicator.el);
  let anchor: string | null = null;
  /** The run that the panel waits for. */
  let current: AbortController | undefined;
  let loading: Promise<GraphRuns> | undefined;
  let runs: GraphRuns | undefined;

  for (const buttons of [frame.actions, askBar.strip])
    buttons.addEventListener('click', pressButton);
  const stopHearingCancel = activity.onCancel(close);
  askBar.offer('vault');
  const stopFollowing = eventBus.on('graph:chosen', followSelection);

  const panel = {
    runAction,
    clearOverlay,
    /** The note that the panel works on. */
    anchor: () => anchor,
    dispose(): void {
      stopFollowing();
      close();
      stopHearingCancel();
      indicator.destroy();
      activity.release();
      askBar.destroy();
      frame.destroy();
      void loading?.then((loaded) => loaded.dispose());
      if (globalThis.Kivo === panel) globalThis.Kivo = undefined;
    },
  };
  globalThis.Kivo = panel;
  return panel;

  function followSelection(): void {
    if (state.selectedId === anchor) return;
    anchor = state.selectedId;
    // Whoever looks around meanwhile still gets the answer that they wait for.
    if (!current) close();
    askBar.offer(anchor === null ? 'vault' : 'node');
    if (anchor !== null) askBar.open();
    else {
      askBar.close();
      askBar.clear();
    }
  }

  function pressButton({ target }: Event): void {
    const { action } = (target as HTMLElement).closest<HTMLElement>('[data-action]')?.dataset ?? {};
    if (action === undefined || current) return;
    askBar.close();
    void runAction(action, anchor);
  }

  /** Without a note it is about the whole vault, as far as the action can be. One at a time. */
  async function runAction(
    action: string,
    nodeId: string | null = null,
    question = '',
  ): Promise<void> {
    const isAboutVault = action.startsWith('global-') || (action === 'free' && nodeId === null);
    if (current || !(isAboutVault || nodeById.has(nodeId ?? ''))) return;
    followSelection(); // what was chosen a moment ago closes no panel that opens now
    const request = { action, nodeId: isAboutVault ? null : nodeId, question: question.trim() };
    const run = new AbortController();
    begin(run, request);
    try {
      const content = await (await loadRuns()).answer(request, run.signal);
      if (run.signal.aborted) return;
      frame.show(...content);
      askBar.clear(request.question);
      activity.send({ type: 'done' });
    } catch (error) {
      if (run.signal.aborted) return;
      activity.send({ type: 'error' });
      const message = messageOf(error);
      if (FAILURES_TO_SET_UP.includes(message)) frame.show(keyHelp(request));
      else frame.complain(message || translate('kivo.error.requestFailed'));
    } finally {
      end(run);
    }
  }

  function begin(run: AbortController, { nodeId }: GraphRequest): void {
    current = run;
    setBusy(true);
    activity.claim();
    activity.send({ type: 'listen' });
    activity.send({ type: 'process', action: 'reading' });
    clearOverlay();
    showUniverse();
    const node = nodeById.get(nodeId ?? '');
    frame.open(node ? nameOf(node) : '');
  }

  function end(run: AbortController): void {
    if (current !== run) return;
    current = undefined;
    setBusy(false);
    if (activity.get().phase === 'idle') activity.release();
  }

  function setBusy(isBusy: boolean): void {
    for (const buttons of [frame.actions, askBar.strip]) {
      for (const button of buttons.querySelectorAll('button')) button.disabled = isBusy;
    }
  }

  /** An answer that nobody would see is not waited for. */
  function close(): void {
    current?.abort();
    activity.send({ type: 'cancel' }); // a failure that was read is over too
    if (current) end(current);
    else activity.release();
    frame.close();
    clearOverlay();
  }

  function clearOverlay(): void {
    runs?.clearOverlay();
  }

  async function loadRuns(): Promise<GraphRuns> {
    loading ??= import('./runs.ts').then(({ createGraphRuns }) =>
      createGraphRuns({ universe, makersFor, activity, close }),
    );
    runs = await loading;
    return runs;
  }

  function keyHelp({ action, nodeId, question }: GraphRequest): HTMLElement {
    const help = createElement(`
      <section class="kivo-section">
        <h3 class="ui-label" data-i18n="kivo.keyHelp.title"></h3>
        <p data-i18n="kivo.keyHelp.body"></p>
        <div class="kivo-choices">
          <button type="button" id="kivo-open-settings" class="btn-primary btn-sm" data-i18n="kivo.keyHelp.openSettings"></button>
          <button type="button" id="kivo-retry" class="btn-ghost btn-sm" data-i18n="kivo.keyHelp.retry"></button>
        </div>
      </section>`);
    help.querySelector('#kivo-open-settings')!.addEventListener('click', openSettings);
    help.querySelector('#kivo-retry')!.addEventListener('click', () => {
      void runAction(action, nodeId, question);
    });
    return help;
  }
}
