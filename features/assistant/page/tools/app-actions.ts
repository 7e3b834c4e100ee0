// The application's own functions as Kivo's tools. Names and descriptions are French: the model reads
// them.

import { cutText } from '#base/common/prose/cuts.ts';
import { detectCommandLanguage } from '#base/common/prose/language.ts';
import { currentLanguage } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { PendingAction } from '#features/commands/common/tool-records.ts';
import {
  actionDescription,
  actionResultObservation,
  actionResultText,
  actionTitle,
} from '#features/commands/page/action-texts.ts';
import { type AppAction, isRunnableAction } from '#features/commands/page/actions/action.ts';
import { findAction, PANEL_ACTION_IDS } from '#features/commands/page/actions/catalogue.ts';
import { offeredActions } from '#features/commands/page/actions/offered.ts';
import { describeActionParams } from '#features/commands/page/actions/params.ts';
import { type ActionSearchHit, searchActions } from '#features/commands/page/actions/search.ts';
import { type DispatchResult, dispatchAppAction } from '#features/commands/page/dispatch.ts';
import type { ActionRun, ToolSet } from './tool-set.ts';

const LISTED_ACTIONS = 8;

const TRUST_SUFFIXES: Readonly<Record<AppAction['trust'], string>> = {
  navigate: '',
  create: ' [attend sa confirmation]',
  modify: ' [attend sa confirmation]',
  destructive: ' [SUPPRESSION — attend sa confirmation]',
  external: " [appel à l'IA — attend sa confirmation]",
};

export interface ActionContext {
  /** The conversation: what it asked ends with it. */
  scope(): string;
  vaultId?(): string;
  lang: Language;
}

export function withActionTools(tools: ToolSet, context: ActionContext): ToolSet {
  return {
    ...tools,
    listActions: (query) => listActionsText(query, context.lang),
    panels() {
      const there = offeredActions().map(({ id }) => id);
      return Object.keys(PANEL_ACTION_IDS).filter((name) =>
        there.includes(PANEL_ACTION_IDS[name]!),
      );
    },
    runAction: (id, params) => runActionTool(id, params, context),
  };
}

function listActionsText(query: string, language: Language): string {
  const lang = detectCommandLanguage(query) ?? language;
  const hits = searchActions(query, { surface: 'kivo', limit: LISTED_ACTIONS, lang });
  const asked = `« ${cutText(query, 80)} »`;
  if (hits.length === 0) {
    return `Aucune fonction d’Orvane ne correspond à ${asked} : elle n'existe pas encore dans Orvane.`;
  }
  const lines = hits.map(
    ({ action, section }) =>
      `${actionCatalogLine(action, section).trimStart()} (${wayToRun(action)})`,
  );
  return [`Fonctions d’Orvane pour ${asked} :`, ...lines].join('\n');
}

async function runActionTool(
  id: string,
  params: string,
  { scope, vaultId }: Pick<ActionContext, 'scope' | 'vaultId'>,
): Promise<ActionRun> {
  if (!findAction(id)) {
    return {
      status: 'error',
      error: `unknown_action:${cutText(id, 60)} — cette action n'existe pas dans Orvane ; consulte list_actions`,
    };
  }
  const asked = { surface: 'kivo', scope: scope(), vaultId: vaultId?.() } as const;
  const result = await dispatchAppAction(id, params, asked);
  const observation = actionResultObservation(result);
  if (result.status === 'pending') {
    return { status: 'pending', observation, pending: pendingActionCard(result) };
  }
  const isDone = result.status === 'ran' && result.result.ok;
  return isDone
    ? { status: 'ran', observation, display: actionResultText(result) }
    : { status: 'error', error: observation };
}

function pendingActionCard({
  action,
  pending: { token, actionId, trust, params },
}: Extract<DispatchResult, { status: 'pending' }>): PendingAction {
  return {
    token,
    actionId,
    params: { ...params },
    trust: trust === 'navigate' ? 'create' : trust,
    title: actionTitle(action, currentLanguage()),
    description: actionDescription(action, currentLanguage()),
  };
}

/** What the model is told beside `run_action`; null when nothing fits. */
export function actionCatalogListing(hits: readonly ActionSearchHit[]): string | null {
  const lines = hits
    .filter(({ action }) => action.surfaces.kivo && isRunByActionTool(action))
    .slice(0, LISTED_ACTIONS)
    .map(({ action, section }) => actionCatalogLine(action, section));
  return lines.length > 0 ? ['Actions d’Orvane pour cette demande :', ...lines].join('\n') : null;
}

function actionCatalogLine(action: AppAction, section?: string): string {
  const { id, params, trust } = action;
  const tab = section === undefined ? '' : ` (onglet demandé : ${section})`;
  return `  · ${id}(${describeActionParams(params)}) — ${actionTitle(action)} : ${actionDescription(action)}${TRUST_SUFFIXES[trust]}${tab}`;
}

/** Older tools open some panels already, but only this one can say where in them. */
function isRunByActionTool(action: AppAction): boolean {
  if (!isRunnableAction(action)) return false;
  const { legacyKivoTool, params } = action;
  if (!legacyKivoTool) return true;
  return legacyKivoTool.startsWith('open_panel:') && Object.keys(params.properties).length > 0;
}

function wayToRun(action: AppAction): string {
  if (!isRunnableAction(action)) return `par l'outil ${action.kivoTool}`;
  const older = action.legacyKivoTool?.replace(':', ' ');
  return older ? `run_action ou ${older}` : 'run_action';
}
