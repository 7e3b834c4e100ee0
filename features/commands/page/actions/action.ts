// What an action of the application is: one record for the command bar, Kivo, a voice and programs
// outside. An action exists as long as the window has what it needs.

import type { FRAME_ICONS, UiIcon } from '#base/common/icons.ts';
import type { ActionSurface, ActionTrust } from '#features/review/page/proposals/risk.ts';
import { NO_PARAMS, type ParamsSchema, type ParamValues } from './params.ts';
import type { ActionPorts } from './ports.ts';

interface ActionRecord {
  /** The same wherever the action is offered, and for good. */
  id: string;
  titleKey: string;
  /** One sentence. */
  descKey: string;
  params: ParamsSchema;
  trust: ActionTrust;
  /** Kinds of turns in which Kivo may use the tool that does the same. */
  caps: readonly ('vault' | 'chat' | 'create' | 'page')[];
  /** How hard a request for it is to answer; `E0` needs no model. */
  effort: 'E0' | 'E1' | 'E2' | 'E3' | 'E4' | 'E5';
  surfaces: Readonly<Record<ActionSurface, boolean>>;
  /** In three languages. */
  keywords: string;
  /** More words, by which only requests in sentences find it. */
  kivoKeywords?: string;
  /** Whoever says this name means it, however they ask. */
  owner?: string;
}

export interface RunnableAction extends ActionRecord {
  kind: 'runnable';
  /** Any one of them is enough. */
  needs: readonly (keyof ActionPorts)[];
  cmdk?: {
    id: `a:${string}`;
    category: string;
    icon: UiIcon | keyof typeof FRAME_ICONS;
    /** The name of the place in the window, where requests call it otherwise. */
    titleKey?: string;
    /** More words, by which only the command bar finds it. */
    words?: string;
  };
  /** The older tool call that does the same: a tool, or a tool and a panel's name. */
  legacyKivoTool?: string;
  /** A request for it is no request for a page, though it may read like one. */
  supersedesPage?: boolean;
  /** Defaults to always. */
  available?(ports: ActionPorts): boolean;
  /** What keeps it from working: nobody is asked to agree to what cannot be done. */
  check?(
    values: ParamValues,
    ports: ActionPorts,
  ): Failure | undefined | Promise<Failure | undefined>;
  run(values: ParamValues, at: ActionPlace): ActionResult | Promise<ActionResult>;
}

export interface ToolAction extends ActionRecord {
  kind: 'tool';
  /** Kivo's tool that does it; it cannot be run by its id. */
  kivoTool: string;
}

export type AppAction = RunnableAction | ToolAction;

export interface ActionPlace {
  ports: ActionPorts;
  surface: ActionSurface;
}

/** `done` names the text for the user. An error is for the model: a code, then what is wrong. */
export type ActionResult =
  { ok: true; done: string; vars?: Readonly<Record<string, string>> } | Failure;

interface Failure {
  ok: false;
  error: string;
  hint?: string;
}

export function isRunnableAction(action: AppAction): action is RunnableAction {
  return action.kind === 'runnable';
}

export function hasPort({ needs }: Pick<RunnableAction, 'needs'>, ports: ActionPorts): boolean {
  return needs.some((port) => ports[port] !== undefined);
}

export function actionSurfaces(
  offered: Partial<Record<ActionSurface, true>>,
): Readonly<Record<ActionSurface, boolean>> {
  return Object.freeze({ cmdk: false, kivo: false, mcp: false, voice: false, ...offered });
}

export function actionDone(done: string, vars?: Readonly<Record<string, string>>): ActionResult {
  return { ok: true, done, ...(vars && { vars }) };
}

export function actionUnavailable(id: string): ActionResult {
  return {
    ok: false,
    error: `unavailable:${id} — cette fonction n'est pas disponible dans cette fenêtre`,
  };
}

export function noteNotFound(id: string, path: string): Failure {
  return {
    ok: false,
    error: `not_found:${path} — cette note n'existe pas (action ${id}) ; cherche le bon chemin`,
  };
}

/** For what only has to be called. */
export function openWith(
  id: string,
  port: (() => unknown) | undefined,
  done: string,
): ActionResult {
  if (!port) return actionUnavailable(id);
  port();
  return actionDone(done);
}

/** Most actions take nothing and only show something. */
export const PLAIN_ACTION = {
  kind: 'runnable',
  params: NO_PARAMS,
  trust: 'navigate',
  effort: 'E0',
} as const;
