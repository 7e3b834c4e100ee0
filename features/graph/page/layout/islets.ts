// Divides a large domain into islets: its sub-folders, or the notes that gather around its hubs.

import { compareIds } from '#base/common/compare-ids.ts';
import type { Grain } from './folders.ts';
import { byDegree, pickHub } from './graph.ts';
import {
  buildIsletContext,
  countLinks,
  type DomainNotes,
  type Islet,
  type IsletContext,
  type IsletGroup,
  MOST_ISLETS,
} from './islet-context.ts';
import { nameIslets } from './islet-names.ts';
import { mergeSmallGroups, orderIslet, partitionByHubs } from './partition.ts';

/**
 * One less than the tier is the index into the scene's lists of offsets, so the numbers must stay
 * 1 to 3.
 */
export type Tier = 1 | 2 | 3;

/** What is kept of a plan, so that the islets of a domain stay where people know them. */
export interface IsletRecord {
  mode: 'folder' | 'similarity' | 'links';
  /**
   * Their order matters: an islet's index decides its angle on the cap.
   */
  slots: { key: string; hub: string; order: string[] }[];
}

export interface IsletPlan {
  islets: Islet[];
  /** The notes of each islet from its middle outwards. */
  orders: string[][];
  tiers: Map<string, Tier>;
  record: IsletRecord;
  /** The kept plan still served. */
  warm: boolean;
}

/** `plan` is null for a domain that stays whole; `plainTiers` are its sizes then. */
export function planIslets(
  notes: DomainNotes,
  cached: unknown,
  grain: Grain = 'coarse',
): { plan: IsletPlan | null; plainTiers: Map<string, Tier>; degree: (id: string) => number } {
  const degree = countLinks(notes);
  // Worked out even if a plan follows, as the caller may still turn that plan down for crowding
  // and then needs sizes without forced hubs.
  const plainTiers = assignTiers(notes.ids, degree, []);
  const context = buildIsletContext(notes, degree, grain);
  const record = parseIsletRecord(cached);
  const kept = context && record && planIsletsWarm(context, record);
  // A record that is absent, malformed or no longer fitting gives null, and the domain is planned
  // afresh.
  const groups = kept ?? (context && planIsletsFresh(context));
  if (!context || !groups) return { plan: null, plainTiers, degree };
  const islets = nameIslets(context, groups);
  const plan: IsletPlan = {
    islets,
    orders: groups.map(({ order }) => order),
    tiers: assignTiers(
      notes.ids,
      degree,
      groups.map(({ hubId }) => hubId),
    ),
    record: {
      mode: islets[0]!.source,
      slots: groups.map(({ key, hubId, order }) => ({ key, hub: hubId, order: [...order] })),
    },
    warm: kept !== null,
  };
  return { plan, plainTiers, degree };
}

function planIsletsFresh(context: IsletContext): IsletGroup[] | null {
  const { ids, degree, graph, folderMode, folderOf, grain } = context;
  if (folderMode) {
    const folders = [...new Set(folderOf.values())].sort(compareIds);
    const groups = groupByFolder(context, folders);
    // Sorted by key, so that the slots of a first plan don't depend on the sizes of the folders.
    return groups?.sort((a, b) => compareIds(a.key, b.key)) ?? null;
  }
  // For 100 notes the coarse grain aims at 5 hubs, the root of 25, and the fine one at 7. Coarse
  // stops at 8.
  const target =
    grain === 'fine'
      ? Math.min(MOST_ISLETS, Math.round(ids.length ** 0.42))
      : Math.max(2, Math.min(8, Math.round(Math.sqrt(ids.length / 4))));
  const hubs: string[] = [];
  for (const id of ids.toSorted(byDegree(degree))) {
    if (hubs.length === target) break;
    // A note tied to a chosen hub would split that hub's own surroundings, so it is passed over.
    // The list may thus end short of the target.
    if (!hubs.some((hub) => graph.weight.get(hub)?.has(id))) hubs.push(id);
  }
  if (hubs.length < 2) return null;
  const parts = partitionByHubs(ids, graph, hubs);
  const leaders = parts.map((group) => pickHub(group, degree));
  const { groups } = mergeSmallGroups(parts, leaders, graph, grain);
  if (groups.length < 2) return null;
  // Merging can change which note leads a group, so hubs are picked again and the notes divided
  // anew around them. Sorting by id fixes the order of the slots.
  const settled = groups.map((group) => pickHub(group, degree)).sort(compareIds);
  return isletsFromHubs(context, settled, new Map());
}

/** The kept islets with today's notes; null when they no longer fit. */
function planIsletsWarm(context: IsletContext, record: IsletRecord): IsletGroup[] | null {
  const { folderMode, folderOf, members } = context;
  // Between similarity and links a record stays usable, since both are built on hubs; a change to
  // or from folders makes its keys meaningless.
  if ((record.mode === 'folder') !== folderMode) return null;
  if (folderMode) {
    const present = new Set(folderOf.values());
    const known = record.slots.map(({ key }) => key).filter((key) => present.has(key));
    // Known folders come first in their kept order and new ones follow by id, so a new folder
    // doesn't push the old ones from their slots. The set drops the repeats.
    const folders = new Set([...known, ...[...present].sort(compareIds)]);
    return groupByFolder(context, [...folders], record);
  }
  const hubs = record.slots.map(({ hub }) => hub).filter((hub) => members.has(hub));
  const orders = new Map(record.slots.map(({ hub, order }) => [hub, order]));
  // Hubs that have left the domain are dropped. No new ones are sought here: with fewer than two
  // left the result is null, which leads to a fresh plan.
  return isletsFromHubs(context, [...new Set(hubs)], orders);
}

function groupByFolder(
  { ids, graph, folderOf, degree, grain }: IsletContext,
  folders: readonly string[],
  record?: IsletRecord,
): IsletGroup[] | null {
  const byFolder = Map.groupBy(ids, (id) => folderOf.get(id)!);
  // Each folder passed in must hold a note, else its part would be undefined; both callers take
  // them from `folderOf`.
  const parts = folders.map((folder) => byFolder.get(folder)!);
  const { groups } = mergeSmallGroups(parts, folders, graph, grain);
  if (groups.length < 2) return null;
  return groups.map((group) => {
    const key = dominantFolder(group, folderOf);
    const slot = record?.slots.find((slot) => slot.key === key);
    // The kept hub stays as long as its note is in the group, even if another now has more links;
    // otherwise the middle of the islet would change.
    const hubId = slot && group.includes(slot.hub) ? slot.hub : pickHub(group, degree);
    return { key, hubId, ids: group, order: orderIslet(group, hubId, graph, slot?.order) };
  });
}

/** The folder of most of the notes. */
function dominantFolder(ids: readonly string[], folderOf: ReadonlyMap<string, string>): string {
  // After a merge a group can hold notes of several folders. The largest share gives the key, and
  // a tie goes to the first by id.
  const groups = [...Map.groupBy(ids, (id) => folderOf.get(id)!)];
  groups.sort((a, b) => b[1].length - a[1].length || compareIds(a[0], b[0]));
  return groups[0]![0];
}

/** Every note joins the nearest hub; hubs that gather too few give up theirs, until all stand. */
function isletsFromHubs(
  { ids, graph, grain }: IsletContext,
  hubs: readonly string[],
  previous: ReadonlyMap<string, readonly string[]>,
): IsletGroup[] | null {
  while (hubs.length >= 2) {
    const parts = partitionByHubs(ids, graph, hubs);
    const { groups, kept } = mergeSmallGroups(parts, hubs, graph, grain);
    if (groups.length < 2) return null;
    // Only when no group was dissolved do groups and hubs match by index. Otherwise the remaining
    // hubs divide all the notes again, so those of a lost hub may part ways.
    if (kept.length === hubs.length) {
      return groups.map((group, i) => {
        const hubId = hubs[i]!;
        const order = orderIslet(group, hubId, graph, previous.get(hubId));
        return { key: hubId, hubId, ids: group, order };
      });
    }
    hubs = kept.map((i) => hubs[i]!);
  }
  return null;
}

/** Sizes: a tenth of the notes are large and two fifths at least middling, if they are linked. */
export function assignTiers(
  ids: readonly string[],
  degree: (id: string) => number,
  forced: readonly string[],
): Map<string, Tier> {
  const degrees = ids.map(degree).sort((a, b) => b - a);
  // The degree at the end of a share: among 40 notes, the 4th highest for a tenth and the 16th for
  // two fifths. At least one note is counted, and an empty list gives 0. Ties at the cut all pass,
  // so a tier can outgrow its share.
  const cut = (share: number) => degrees[Math.max(1, Math.round(ids.length * share)) - 1] ?? 0;
  const [large, middling] = [cut(0.1), cut(0.4)];
  return new Map(
    ids.map((id) => {
      const links = degree(id);
      // Hubs are large whatever their links. For the others the check above zero matters where few
      // notes are linked: the cut is then 0, and unlinked notes would pass it.
      if (forced.includes(id) || (links > 0 && links >= large)) return [id, 3];
      return [id, links > 0 && links >= middling ? 2 : 1];
    }),
  );
}

/**
 * The value comes from a cache and may have any shape. One bad slot rejects the whole record, as
 * does a list of fewer than two, which could not make a plan.
 */
function parseIsletRecord(value: unknown): IsletRecord | null {
  const { mode, slots } = (value ?? {}) as Partial<IsletRecord>;
  const isText = (text: unknown) => typeof text === 'string';
  const isValid =
    (mode === 'folder' || mode === 'similarity' || mode === 'links') &&
    Array.isArray(slots) &&
    slots.length >= 2 &&
    slots.every(
      (slot) =>
        isText(slot?.key) &&
        isText(slot.hub) &&
        Array.isArray(slot.order) &&
        slot.order.every(isText),
    );
  return isValid ? { mode, slots } : null;
}
