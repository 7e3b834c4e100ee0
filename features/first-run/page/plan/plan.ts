// From the answers of the interview to a whole universe: name, folders, model notes, dashboard.

import {
  MAX_DASHBOARD_MODULES,
  type ModuleId,
  PRESET_MODULES,
} from '#vault/common/universe-manifest.ts';
import type { InterviewAnswers } from '../answers.ts';
import { localizedDomainNames, universeNameInUse } from './names.ts';
import { planFolderRows } from './rows.ts';
import { GOAL_PRESETS, GOAL_WORK_TYPES, PAIN_MODULES } from './tables.ts';
import { starterNotes } from './template-notes.ts';
import type { InterviewPlan } from './types.ts';

/** The same answers always give the same plan. */
export function buildInterviewPlan(
  answers: InterviewAnswers,
  language: string = answers.language,
): InterviewPlan {
  const { goal, existing, excludedRoots } = answers;
  const workType = GOAL_WORK_TYPES[goal];
  const rows = planFolderRows(answers, language, workType);
  const kept = rows.filter(({ required, name }) => required || !excludedRoots.includes(name));
  const domains = localizedDomainNames(answers.domains, language);
  const { modules, pinned } = dashboardModulesFor(answers);
  const importRow = kept.find(({ key }) => key === 'import');
  return {
    universeName: universeNameInUse(answers, language),
    presetId: GOAL_PRESETS[goal],
    rows,
    folders: kept.flatMap(({ name, children }) => [
      name,
      ...children.map((child) => `${name}/${child}`),
    ]),
    notes: starterNotes(kept, language, domains),
    inbox: rows.find(({ required }) => required)!.name,
    modules,
    pinnedModules: pinned,
    wallpaperId: 'uni',
    workType,
    domains,
    starter: existing === 'none',
    import: importRow
      ? { kind: existing, path: answers.importPath.trim(), folder: importRow.name }
      : null,
    freeText: answers.freeText.trim(),
  };
}

/** Where an import would go, for texts that speak of it before there is one. */
export function importFolderName(
  answers: InterviewAnswers,
  language: string = answers.language,
): string {
  const importing: InterviewAnswers = {
    ...answers,
    existing: 'markdown',
    importPath: '.',
    excludedRoots: [],
  };
  return buildInterviewPlan(importing, language).import!.folder;
}

/** What answers the pains comes first, and is `pinned`: suggestions leave it in its place. */
export function dashboardModulesFor({
  goal,
  pains,
  topics,
}: Pick<InterviewAnswers, 'goal' | 'pains' | 'topics'>): {
  modules: ModuleId[];
  pinned: ModuleId[];
} {
  const pinned = pains.map((pain) => PAIN_MODULES[pain]);
  const modules = new Set<ModuleId>([
    ...pinned,
    ...(goal === 'exam' ? (['cards'] as const) : []),
    ...PRESET_MODULES[GOAL_PRESETS[goal]],
    ...(topics === 'many' ? (['graph'] as const) : []),
  ]);
  return { modules: [...modules].slice(0, MAX_DASHBOARD_MODULES), pinned };
}
