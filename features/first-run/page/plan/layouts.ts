// The three ways of laying out a universe, before the answers add to it: by kinds of note, by links,
// or by a method that somebody already uses.

import { folderRoleOf } from '#vault/common/structure/roles.ts';
import {
  archetypeOfSystem,
  organizationTreeFor,
  type WorkType,
} from '#vault/common/structure/systems.ts';
import type { InterviewAnswers } from '../answers.ts';
import {
  type FamilyId,
  familyChildren,
  familyGroup,
  familySubs,
  familyTitle,
  pickLanguage,
} from './families.ts';
import {
  detectNumbering,
  type LayoutRow,
  leadingNumber,
  type NumberingScheme,
  stripNumber,
} from './numbering.ts';
import type { PlanFamilies } from './selection.ts';
import { PLAN_FOLDER_NAMES } from './tables.ts';
import type { RowKey } from './types.ts';

/**
 * Turns the interview answers and the chosen note families into the rows of top folders of a plan,
 * together with the way they are numbered. `layoutFor` picks one of three builders: a named method
 * wins, then the flow archetype, and everything else gets one folder per root family. Each builder
 * yields the same row shape: a position, a name without its number, a key for the row's role,
 * child folders, and seeds that tell which family goes into which child. Nothing is written to
 * disk here; the result is plain data.
 */
export interface Layout {
  /**
   * Not necessarily in slot order: with the `write` goal, `flowRows` appends the row at slot 20
   * after the one at slot 40. Read the position from `slot`, not from the array index.
   */
  rows: LayoutRow[];
  /**
   * Kept apart from the rows, whose `base` carries no number, so that name and number can be
   * joined later.
   */
  scheme: NumberingScheme;
}

/**
 * The families count only in the last two branches, and `workType` only in the first, where the
 * folders come from the method itself.
 */
export function layoutFor(
  answers: InterviewAnswers,
  families: PlanFamilies,
  language: string,
  workType: WorkType,
): Layout {
  const { expertSystem, archetype, goal } = answers;
  // Tested before the archetype, so an answer that holds both a method and an archetype follows
  // the method. Only null falls through to the branches below.
  if (expertSystem !== null) return expertLayout(expertSystem, language, workType);
  if (archetype === 'flow') {
    // The rows still carry slots here, though the scheme asks for no numbers: the slots then
    // express order alone.
    return { rows: flowRows(goal, families, language), scheme: { kind: 'none' } };
  }
  // The step of 10 matches the slots that `orderedRows` hands out (0, 10, 20 and so on), so change
  // the two together. `as const` keeps `kind` as the literal 'num' instead of widening it to
  // string.
  const scheme = { kind: 'num', sep: ' ', width: 2, step: 10 } as const;
  return { rows: orderedRows(families, language), scheme };
}

/** Whether structure comes from links rather than folders. */
export function isFlowLayout({ expertSystem, archetype }: InterviewAnswers): boolean {
  // A method replaces the archetype here as well, and is mapped to its own archetype before the
  // comparison. A method may therefore count as flow here while `layoutFor` still builds its
  // folders through `expertLayout`.
  return archetypeOfSystem(expertSystem ?? archetype) === 'flow';
}

/**
 * Puts the inbox first, then one row per root in the order given, then knowledge. With two roots
 * the slots are 0, 10, 20 and 30.
 */
function orderedRows({ roots, extraSubs }: PlanFamilies, language: string): LayoutRow[] {
  const families = roots.map((root, at) => {
    // The family's own subs come before the extra ones chosen for this plan, and that order
    // carries over to the child folders. A root with no entry in `extraSubs` simply adds none.
    const subs = [...familySubs(root), ...(extraSubs.get(root) ?? [])];
    // The key follows the group, not the id: a `partnerships` root gets the key 'projects' because
    // its group says so. Children and seeds are built from the same titles, so each seed points at
    // a folder that exists in the row.
    const row: LayoutRow = {
      slot: (at + 1) * 10,
      base: familyTitle(root, language),
      key: familyGroup(root) === 'projects' ? 'projects' : 'work',
      children: subs.map((sub) => familyTitle(sub, language)),
      seeds: subs.map((sub) => ({ sub: familyTitle(sub, language), family: sub })),
    };
    // Once a root has subs, each sub is seeded in its own folder and the root family itself gets
    // no seed. Only a root without subs falls back on its plain inner folders, as `practice`
    // declares them, with a single seed for the root.
    if (subs.length > 0) return row;
    return {
      ...row,
      children: familyChildren(root, language),
      seeds: [{ sub: '', family: root }],
    };
  });
  // One step past the last root, whose slot is `roots.length * 10`. With no roots at all,
  // knowledge lands on 10, right after the inbox.
  const last = (roots.length + 1) * 10;
  return [namedRow('inbox', 0, language), ...families, namedRow('knowledge', last, language)];
}

/**
 * Gathers the families into one notes folder instead of giving each its own. The roots therefore
 * decide which seeds that folder receives, not how many rows there are.
 */
function flowRows(
  goal: InterviewAnswers['goal'],
  { roots }: PlanFamilies,
  language: string,
): LayoutRow[] {
  // These families are kept out of the shared notes folder. `drafts` and `published` are seeded in
  // a row of their own, which exists only for the `write` goal.
  const hasOwnPlace = (id: FamilyId) =>
    familyGroup(id) === 'projects' || id === 'drafts' || id === 'published';
  // A root with subs is represented by its first two at most, and a root without any by itself.
  // The cut comes before the `hasOwnPlace` filter, so a sub removed by the filter is not replaced
  // by the third one.
  const ofRoot = (id: FamilyId) => (familySubs(id).length > 0 ? familySubs(id).slice(0, 2) : [id]);
  // The Set drops a family reached through two roots, and keeps the order in which each was first
  // met.
  const models = new Set(roots.flatMap(ofRoot).filter((id) => !hasOwnPlace(id)));
  // Slots are fixed here, whatever the number of roots: 0, 10 and 40. The gap after 10 leaves room
  // for the drafts row at 20.
  const rows = [
    namedRow('inbox', 0, language),
    {
      ...namedRow('notes', 10, language),
      seeds: [...models].map((family) => ({ sub: '', family })),
    },
    namedRow('knowledge', 40, language),
  ];
  if (goal !== 'write') return rows;
  // Held in a constant because the child folder and the seed's `sub` must carry the same name; the
  // family's own title might differ from this one.
  const published = pickLanguage(PLAN_FOLDER_NAMES.published, language);
  // Built by hand rather than with `namedRow`, since its key is 'work' while its name is looked up
  // under `drafts`.
  const drafts: LayoutRow = {
    slot: 20,
    base: pickLanguage(PLAN_FOLDER_NAMES.drafts, language),
    key: 'work',
    children: [published],
    seeds: [
      { sub: '', family: 'drafts' },
      { sub: published, family: 'published' },
    ],
  };
  return [...rows, drafts];
}

/**
 * The folder roles that are row keys under the same name. A folder with any other role, or with
 * none, becomes 'work' in `expertLayout`.
 */
const KEYS_BY_ROLE: readonly RowKey[] = ['inbox', 'projects', 'areas', 'archive'];

/** Only folders: whoever has a method has their own notes. */
function expertLayout(system: string, language: string, workType: WorkType): Layout {
  // Top folders come as names that may start with a number, and clusters as paths that begin with
  // such a name, number included.
  const { topFolders, clusters } = organizationTreeFor(system, language, workType);
  const rows = topFolders.map((name, at): LayoutRow => {
    // The role is looked up on the name without its number. The full `name` is still needed below
    // to match the cluster paths.
    const base = stripNumber(name);
    const role = folderRoleOf(base);
    // `??` keeps a leading number of 0, where `||` would replace it with the index. The slash in
    // the prefix stops a folder `Work` from claiming `Workshop/Tools`, and the slice removes name
    // and slash together: for `Areas`, `Areas/Health/Sleep` becomes `Health/Sleep`, so deeper
    // levels stay in the child path.
    return {
      slot: leadingNumber(name) ?? at,
      base,
      key: KEYS_BY_ROLE.find((key) => key === role) ?? 'work',
      children: clusters
        .filter((path) => path.startsWith(`${name}/`))
        .map((path) => path.slice(name.length + 1)),
      seeds: [],
    };
  });
  // Detection reads the original folder names, because the `base` of each row has already lost its
  // number.
  return { rows, scheme: detectNumbering(topFolders) };
}

/**
 * The key serves twice, as the role of the row and as the entry to look up in `PLAN_FOLDER_NAMES`,
 * hence the intersection type: a key missing from either side does not compile.
 */
function namedRow(
  key: RowKey & keyof typeof PLAN_FOLDER_NAMES,
  slot: number,
  language: string,
): LayoutRow {
  const base = pickLanguage(PLAN_FOLDER_NAMES[key], language);
  // Starts with no children and no seeds. `flowRows` spreads such a row and sets its own seeds
  // after the spread; the other way round, the empty list would win.
  return { slot, base, key, children: [], seeds: [] };
}
