// What this window can do at this moment, and who hears of it. Set once, by whoever puts the window
// together.

import { type AppAction, hasPort, isRunnableAction } from './action.ts';
import { knownActions } from './catalogue.ts';
import type { ParamFormats } from './params.ts';
import type { ActionJournal } from './pending.ts';
import type { ActionPorts } from './ports.ts';

export interface ActionDispatcher {
  ports: ActionPorts;
  formats?: ParamFormats;
  journal?: ActionJournal;
  /** The universe that is open. */
  vaultId?(): string | undefined;
  /** Whether one of Kivo's tools works. Defaults to none. */
  servesTool?(name: string): boolean;
}

let installed: ActionDispatcher | undefined;

/** A later call takes the place of the first. */
export function installActionDispatcher(dispatcher: ActionDispatcher): void {
  installed = dispatcher;
}

export function actionDispatcher(): ActionDispatcher | undefined {
  return installed;
}

/** The actions behind which something stands. Until that is known, the whole catalogue. */
export function offeredActions(): readonly AppAction[] {
  if (!installed) return knownActions();
  const { ports, servesTool } = installed;
  return knownActions().filter((action) =>
    isRunnableAction(action) ? hasPort(action, ports) : servesTool?.(action.kivoTool) === true,
  );
}
