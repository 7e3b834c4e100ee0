// The one way in which an action of the application is run, whoever asks: it has to be offered there,
// be possible now, take what it was given, and be trusted or confirmed.

import { messageOf } from '#base/common/message-of.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import {
  type ActionSurface,
  decideActionTrust,
  type McpAuto,
} from '#features/review/page/proposals/risk.ts';
import {
  type ActionPlace,
  type ActionResult,
  type AppAction,
  hasPort,
  isRunnableAction,
  type RunnableAction,
} from './actions/action.ts';
import { findAction } from './actions/catalogue.ts';
import { actionDispatcher } from './actions/offered.ts';
import { type ParamFormats, type ParamValues, validateActionParams } from './actions/params.ts';
import type { ActionJournal } from './actions/pending.ts';
import {
  addPendingAction,
  type PendingConfirmation,
  pendingActions,
  settlePendingAction,
} from './actions/pending.ts';
import type { ActionPorts } from './actions/ports.ts';

/** Errors are for the model: a code, then what is wrong. */
export type DispatchResult =
  | { status: 'error'; error: string }
  | { status: 'pending'; action: RunnableAction; pending: PendingConfirmation }
  | { status: 'ran'; action: RunnableAction; result: ActionResult };

export interface DispatchOptions {
  surface: ActionSurface;
  ports?: ActionPorts;
  formats?: ParamFormats;
  journal?: ActionJournal | undefined;
  scope?: string;
  vaultId?: string | undefined;
  mcpAuto?: McpAuto;
  now?: number;
}

const NOT_INSTALLED = refusal('unavailable — registre non installé');
const EXPIRED = refusal('expired — cette demande n’est plus valable');

/** Never rejects. `params` may be their text in JSON. */
export async function dispatchAction(
  asked: AppAction | string,
  params: unknown,
  options: DispatchOptions,
): Promise<DispatchResult> {
  const { surface, ports = {}, formats, journal, scope = surface, vaultId, mcpAuto, now } = options;
  const action = typeof asked === 'string' ? findAction(asked) : asked;
  if (!action) {
    return refusal(
      `unknown_action:${cutText(String(asked), 60)} — cette action n'existe pas dans Orvane ; consulte list_actions`,
    );
  }
  const { id, trust } = action;
  if (!isRunnableAction(action)) {
    return refusal(`tool_backed:${id} — cette fonction passe par l'outil ${action.kivoTool}`);
  }
  if (!action.surfaces[surface]) {
    return refusal(`not_offered:${id} — action indisponible depuis cette surface`);
  }
  if (!hasPort(action, ports) || action.available?.(ports) === false) {
    return refusal(`unavailable:${id} — pas disponible maintenant`);
  }
  const checked = validateActionParams(id, action.params, params, formats);
  if (!checked.ok) return refusal(checked.error);
  const decision = decideActionTrust(trust, surface, { mcpAuto });
  if (decision === 'run') {
    return { status: 'ran', action, result: await run(action, checked.values, { surface, ports }) };
  }
  if (decision !== 'confirm') {
    return refusal(`denied:${id} — action ${trust} impossible depuis cette surface`);
  }
  const fault = await action.check?.(checked.values, ports);
  if (fault) return refusal(fault.error);
  const pending = addPendingAction(
    {
      actionId: id,
      trust,
      params: checked.values,
      surface,
      scope,
      ...(vaultId !== undefined && { vaultId }),
      createdAt: now ?? Date.now(),
    },
    journal,
  );
  return { status: 'pending', action, pending };
}

export interface ConfirmContext {
  scope: string;
  vaultId?: string | undefined;
  now?: number;
}

/** A yes counts once, in time, and from where the question was asked. */
export async function confirmPendingAction(
  token: string,
  { scope, vaultId, now = Date.now() }: ConfirmContext,
  { ports, journal }: { ports: ActionPorts; journal?: ActionJournal | undefined },
): Promise<DispatchResult> {
  const pending = pendingActions.get(token);
  if (!pending) return EXPIRED;
  const isElsewhere =
    scope !== pending.scope ||
    (vaultId !== undefined && pending.vaultId !== undefined && vaultId !== pending.vaultId);
  const action = findAction(pending.actionId);
  const isValid = now <= pending.expiresAt && !isElsewhere;
  settlePendingAction(token, isValid ? 'accepted' : 'ignored', journal);
  if (!isValid) return EXPIRED;
  if (!action || !isRunnableAction(action)) return refusal(`unknown_action:${pending.actionId}`);
  const place = { surface: pending.surface, ports };
  return { status: 'ran', action, result: await run(action, pending.params, place) };
}

/** As above, with what this window can do. */
export async function dispatchAppAction(
  id: string,
  params: unknown,
  options: Omit<DispatchOptions, 'ports' | 'formats' | 'journal'>,
): Promise<DispatchResult> {
  const installed = actionDispatcher();
  if (!installed) return NOT_INSTALLED;
  const { ports, formats = {}, journal } = installed;
  const vaultId = options.vaultId ?? installed.vaultId?.();
  return dispatchAction(id, params, { ...options, ports, formats, journal, vaultId });
}

export async function confirmAppAction(
  token: string,
  scope: string,
  vaultId?: string,
): Promise<DispatchResult> {
  const installed = actionDispatcher();
  if (!installed) return NOT_INSTALLED;
  const context = { scope, vaultId: vaultId ?? installed.vaultId?.() };
  return confirmPendingAction(token, context, installed);
}

/** The user said no. */
export function rejectAppAction(token: string): void {
  settlePendingAction(token, 'rejected', actionDispatcher()?.journal);
}

/** Nobody will answer any more, such as after a conversation was closed. */
export function ignoreAppActionsInScope(scope: string): void {
  for (const pending of [...pendingActions.values()]) {
    if (pending.scope !== scope) continue;
    settlePendingAction(pending.token, 'ignored', actionDispatcher()?.journal);
  }
}

async function run(
  action: RunnableAction,
  values: ParamValues,
  place: ActionPlace,
): Promise<ActionResult> {
  try {
    return (await action.check?.(values, place.ports)) ?? (await action.run(values, place));
  } catch (error) {
    const message = messageOf(error);
    return { ok: false, error: `failed:${action.id} — ${cutText(message, 200)}` };
  }
}

function refusal(error: string) {
  return { status: 'error', error } as const;
}
