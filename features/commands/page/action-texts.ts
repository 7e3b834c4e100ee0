// What became of an action, in words: for the user in their language, for the model in French.

import { currentLanguage, translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { ActionResult, AppAction } from './actions/action.ts';
import type { DispatchResult } from './dispatch.ts';

/**
 * The language defaults to French because the texts for the model leave it out; those for the user
 * pass theirs.
 */
export function actionTitle(
  { titleKey }: Pick<AppAction, 'titleKey'>,
  language: Language = 'fr',
): string {
  return translateIn(language, titleKey);
}

export function actionDescription(
  { descKey }: Pick<AppAction, 'descKey'>,
  language: Language = 'fr',
): string {
  return translateIn(language, descKey);
}

/**
 * For the model, which needs the details: an error keeps its code and its hint, so that it can
 * correct the call.
 */
export function actionResultObservation(result: DispatchResult): string {
  if (result.status === 'error') return result.error;
  if (result.status === 'pending') {
    return `En attente de confirmation : ${actionTitle(result.action)}.`;
  }
  // Only `ran` is left here, and that means the action was started, not that it succeeded:
  // `outcome` tells which.
  const { action, result: outcome } = result;
  if (outcome.ok) return doneText(action, outcome, 'fr');
  return outcome.hint ? `${outcome.error} (${outcome.hint})` : outcome.error;
}

/**
 * For the user, who gets one general sentence for every failure, whether the call was refused or
 * the action ran and failed; the codes stay with the model.
 */
export function actionResultText(result: DispatchResult): string {
  const language = currentLanguage();
  if (result.status === 'pending') {
    const title = actionTitle(result.action, language);
    return translateIn(language, 'actions.result.pending', { title });
  }
  if (result.status === 'ran' && result.result.ok) {
    return doneText(result.action, result.result, language);
  }
  return translateIn(language, 'actions.result.failed');
}

/** What is named by a key comes in the same language: `tabKey` fills the place `tab`. */
function doneText(
  action: AppAction,
  { done, vars = {} }: Extract<ActionResult, { ok: true }>,
  language: Language,
): string {
  // `{ tabKey: k }` becomes `{ tab: <k translated> }`, the last three letters being cut off; other
  // values go in unchanged.
  const values = Object.entries(vars).map(([name, value]) =>
    name.endsWith('Key') ? [name.slice(0, -3), translateIn(language, value)] : [name, value],
  );
  const title = actionTitle(action, language);
  // `title` comes first, so an action that supplies its own `title` or `titleKey` replaces it.
  return translateIn(language, done, { title, ...Object.fromEntries(values) });
}
