// An action that only shows or starts something: one call, without parameters.

import {
  actionSurfaces,
  actionUnavailable,
  openWith,
  PLAIN_ACTION,
  type RunnableAction,
} from './action.ts';

export type PlainAction = Pick<RunnableAction, 'id' | 'titleKey' | 'needs' | 'keywords'> &
  Partial<RunnableAction> & {
    /** What the user hears of it. Defaults to that it is open. */
    done?: 'opened' | 'done' | 'started' | 'picker' | 'mapFocus';
  };

const EVERYWHERE = actionSurfaces({ cmdk: true, kivo: true, voice: true });

/** Unless it says otherwise, it is offered to everyone in the window and concerns the notes. */
export function plainAction({ done = 'opened', ...action }: PlainAction): RunnableAction {
  const { id, needs } = action;
  return {
    ...PLAIN_ACTION,
    descKey: `actions.${id}.desc`,
    caps: ['vault'],
    surfaces: EVERYWHERE,
    run(_values, { ports }) {
      const name = needs.find((port) => ports[port] !== undefined);
      if (name === undefined) return actionUnavailable(id);
      return openWith(id, () => (ports[name] as () => unknown)(), `actions.done.${done}`);
    },
    ...action,
  };
}
