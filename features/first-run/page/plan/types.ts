// What an interview comes to: the universe that it proposes.

import type { StarterNote } from '#contract/channels/universe.ts';
import type { FolderRole } from '#vault/common/structure/roles.ts';
import type { WorkType } from '#vault/common/structure/systems.ts';
import type { ModuleId, PresetId, WallpaperId } from '#vault/common/universe-manifest.ts';
import type { ExistingKind } from '../answers.ts';
import type { FamilyId } from './families.ts';

/** What a top folder is for. */
export type RowKey =
  | 'inbox'
  | 'work'
  | 'projects'
  | 'knowledge'
  | 'notes'
  | 'areas'
  | 'archive'
  | 'domains'
  | 'company'
  | 'import';

/** A model note to come. */
export interface PlanSeed {
  /** A child of the row, or empty for the row's own folder. */
  sub: string;
  family: FamilyId;
}

/** A top folder. */
export interface PlanRow {
  /** As created, number included. */
  name: string;
  role: FolderRole | null;
  /** Names of the folders inside. */
  children: string[];
  /** The inbox: it cannot be left out. */
  required: boolean;
  key: RowKey;
  seeds?: PlanSeed[];
}

export interface InterviewPlan {
  universeName: string;
  presetId: PresetId;
  /** In display order, unticked ones included. */
  rows: PlanRow[];
  /** What is created, parents first. */
  folders: string[];
  notes: StarterNote[];
  inbox: string;
  modules: ModuleId[];
  /** Those of `modules` that answer a pain: a suggestion never takes their place. */
  pinnedModules: ModuleId[];
  wallpaperId: WallpaperId;
  workType: WorkType;
  /** Their names in the language of the plan. */
  domains: string[];
  /** True when the universe begins with the starter notes. */
  starter: boolean;
  import: { kind: ExistingKind; path: string; folder: string } | null;
  freeText: string;
}

export type PlanSuggestion = { kind: 'folder'; name: string } | { kind: 'module'; id: ModuleId };

/** What was accepted of the suggestions, at most one of each kind. */
export interface AcceptedSuggestion {
  folder: string | null;
  module: ModuleId | null;
}
