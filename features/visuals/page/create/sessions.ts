// The panes in which drawings can be made and changed. What that takes is loaded when somebody does so.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import type { VisualizeController, VisualizeOptions } from '#features/notes/page/note/additions.ts';
import type { VisualActions } from '../show/runtime.ts';
import type { VisualizeSession } from './session.ts';

interface Pane {
  host: VisualizeOptions;
  session?: VisualizeSession;
}

const panes = new Set<Pane>();

export function createVisualizeController(host: VisualizeOptions): VisualizeController {
  const pane: Pane = { host };
  panes.add(pane);
  return {
    visualize({ range }) {
      const seen = { path: host.hostPath(), text: host.markdown() };
      withSession(pane, (session) => session.visualize(seen, range));
    },
    isOpen: () => pane.session?.isOpen() ?? false,
    close: () => pane.session?.close(),
    destroy(): void {
      panes.delete(pane);
      pane.session?.destroy();
    },
  };
}

/** What the buttons of figures do in the note that shows them. */
export const SESSION_ACTIONS = {
  edit: (path) => withPaneOf(path, (session) => session.edit(path)),
  regenerate: (path) => withPaneOf(path, (session) => session.regenerate(path)),
  reanchor: (path) => withPaneOf(path, (session) => session.reanchor(path)),
  delete: (path) => withPaneOf(path, (session) => session.remove(path)),
  setDisplay(path, display, figure) {
    const pane = [...panes].find(({ host }) => host.mount.contains(figure));
    if (pane) withSession(pane, (session) => session.setDisplay(path, display, figure));
  },
} satisfies VisualActions;

/** Panes that show the drawing's own page read it again. */
export function reloadPage(path: string): void {
  for (const { host } of panes) if (host.hostPath() === path) host.reload();
}

/** Where a drawing is shown, for panels beside it. */
export function surfaceForVisual(path: string): VisualizeOptions | undefined {
  return paneOf(path)?.host;
}

/** The pane in which one works comes first. */
function paneOf(path: string): Pane | undefined {
  const selector = `[data-visual-path="${CSS.escape(path)}"]`;
  const showing = [...panes].filter(({ host }) => host.mount.querySelector(selector));
  const focused = document.activeElement;
  return (
    showing.find(({ host }) => host.mount.contains(focused)) ??
    showing.find(({ session }) => session?.isOpen()) ??
    showing[0]
  );
}

function withPaneOf(path: string, act: (session: VisualizeSession) => Promise<void>): void {
  const pane = paneOf(path);
  if (pane) withSession(pane, act);
}

function withSession(pane: Pane, act: (session: VisualizeSession) => void | Promise<void>): void {
  const run = async () => {
    const { createVisualizeSession } = await import('./session.ts');
    if (!panes.has(pane)) return;
    pane.session ??= createVisualizeSession(pane.host);
    await act(pane.session);
  };
  run().catch((error) => {
    console.warn('[visuals] geste de la figure en échec', error);
    eventBus.emit('toast:error', { message: translate('visuals.error.unknown') });
  });
}
