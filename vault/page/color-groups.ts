// Groups of notes and folders that people made, each with a name and a colour. They colour the graph
// and the tree. Where several claim a note, the first one has it.

import { isRecord } from '#base/common/records.ts';
import { tellPage } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { pathAndFolders } from '../common/paths/vault-path.ts';

export interface ColorGroup {
  id: string;
  name: string;
  /** As "#7c3aed". */
  color: string;
  /** Paths of notes, and of folders with all in them; a folder's path ends with "/" as a rule. */
  members: string[];
}

/** Of a note in the graph that belongs to no group: it takes the ink of its region. */
export const DEFAULT_NODE_COLOR = 0x726c88;

/** Offered for a group. Their names are in the texts, as `palette.` and the key. */
export const COLOR_GROUP_PALETTE = [
  { key: 'violet', color: '#7c3aed' },
  { key: 'blue', color: '#2563eb' },
  { key: 'emerald', color: '#059669' },
  { key: 'gold', color: '#d97706' },
  { key: 'red', color: '#dc2626' },
  { key: 'pink', color: '#db2777' },
  { key: 'cyan', color: '#0891b2' },
  { key: 'amber', color: '#ea580c' },
  { key: 'indigo', color: '#4f46e5' },
  { key: 'teal', color: '#0d9488' },
  { key: 'lime', color: '#65a30d' },
  { key: 'maroon', color: '#8C2A42' },
  { key: 'obsidian', color: '#5B3E8C' },
  { key: 'magenta', color: '#c026d3' },
] as const;

let groups: readonly ColorGroup[] | undefined;
let claims: Claims | undefined;

/** The groups themselves: copy them before you change one. */
export function loadColorGroups(): readonly ColorGroup[] {
  return (groups ??= validGroups(readStoredJson<unknown>('COLOR_GROUPS', [])));
}

export function listColorGroups(): ColorGroup[] {
  return copyGroups(loadColorGroups());
}

export function saveColorGroups(list: readonly ColorGroup[]): void {
  groups = copyGroups(list);
  claims = undefined;
  writeStoredJson('COLOR_GROUPS', groups);
  tellPage('orvane:color-groups-changed');
}

export function createColorGroup({
  id = newColorGroupId(),
  name,
  color,
  members = [],
}: Pick<ColorGroup, 'name' | 'color'> & Partial<ColorGroup>): ColorGroup {
  const group = { id, name, color, members };
  saveColorGroups([...loadColorGroups(), group]);
  return group;
}

export function updateColorGroup(id: string, changes: Partial<ColorGroup>): void {
  saveColorGroups(
    loadColorGroups().map((group) => (group.id === id ? { ...group, ...changes } : group)),
  );
}

export function deleteColorGroup(id: string): void {
  saveColorGroups(loadColorGroups().filter((group) => group.id !== id));
}

/** Members are paths: they follow a note or folder that moved. */
export function moveColorGroupMembers(from: string, to: string): void {
  let isMoved = false;
  const moved = loadColorGroups().map((group) => ({
    ...group,
    members: group.members.map((member) => {
      if (member !== from && !member.startsWith(`${from}/`)) return member;
      isMoved = true;
      return to + member.slice(from.length);
    }),
  }));
  if (isMoved) saveColorGroups(moved);
}

export function colorGroupOfPath(path: string): ColorGroup | null {
  return loadColorGroups()[firstClaimant(currentClaims(), path)] ?? null;
}

/** The first group that has the folder or something in it. */
export function colorGroupInFolder(path: string): ColorGroup | null {
  return loadColorGroups()[currentClaims().touching.get(path) ?? -1] ?? null;
}

/** For the graph, as a 24-bit number. */
export function nodeColorOfPath(path: string): number {
  const color = Number.parseInt(colorGroupOfPath(path)?.color.replace('#', '') ?? '', 16);
  return Number.isNaN(color) ? DEFAULT_NODE_COLOR : color;
}

/** Those of `paths` that a group with these members would have, in their order. */
export function coveredPaths(members: readonly string[], paths: readonly string[]): string[] {
  return pathsCoveredByEach([members], paths)[0]!;
}

/** The same for many groups at once, each for itself. */
export function pathsCoveredByEach(
  memberLists: readonly (readonly string[])[],
  paths: readonly string[],
): string[][] {
  const claimants = new Map<string, number[]>();
  for (const [at, members] of memberLists.entries()) {
    for (const place of new Set(members.map(placeOf))) {
      const others = claimants.get(place);
      if (others) others.push(at);
      else claimants.set(place, [at]);
    }
  }
  const covered: string[][] = memberLists.map(() => []);
  for (const path of paths) {
    const owners = pathAndFolders(path).flatMap((place) => claimants.get(place) ?? []);
    for (const at of new Set(owners)) covered[at]!.push(path);
  }
  return covered;
}

export function newColorGroupId(): string {
  return `g_${Math.random().toString(36).slice(2, 10)}${Date.now().toString(36)}`;
}

/** Which group has what, by the position of the group. */
export interface Claims {
  /** Notes and folders that are members. */
  covering: Map<string, number>;
  /** These, and the folders above them. */
  touching: Map<string, number>;
}

export function claimsOf(groups: readonly Pick<ColorGroup, 'members'>[]): Claims {
  const claims: Claims = { covering: new Map(), touching: new Map() };
  for (const [at, { members }] of groups.entries()) {
    for (const place of members.map(placeOf)) {
      if (!claims.covering.has(place)) claims.covering.set(place, at);
      for (const above of pathAndFolders(place)) {
        if (!claims.touching.has(above)) claims.touching.set(above, at);
      }
    }
  }
  return claims;
}

/** The position of the first group that has the note; -1 for none. */
export function firstClaimant({ covering }: Claims, path: string): number {
  let first = -1;
  if (covering.size === 0) return first; // as for most people, and asked for every note
  for (const place of pathAndFolders(path)) {
    const at = covering.get(place);
    if (at !== undefined && (first === -1 || at < first)) first = at;
  }
  return first;
}

function currentClaims(): Claims {
  return (claims ??= claimsOf(loadColorGroups()));
}

function placeOf(member: string): string {
  return member.replace(/\/$/, '');
}

function validGroups(stored: unknown): ColorGroup[] {
  if (!Array.isArray(stored)) return [];
  return stored.flatMap((group) => {
    if (!isRecord(group) || !Array.isArray(group.members)) return [];
    const { id, name, color } = group;
    if (typeof id !== 'string' || typeof name !== 'string' || typeof color !== 'string') return [];
    return {
      id,
      name,
      color,
      members: group.members.filter((member) => typeof member === 'string'),
    };
  });
}

function copyGroups(list: readonly ColorGroup[]): ColorGroup[] {
  return list.map((group) => ({ ...group, members: [...group.members] }));
}
