// The channels over universes: the first run, the demo, and the choice of another vault when one is
// lost.

import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { UniverseConfig } from '#vault/common/universe-manifest.ts';

export interface OnboardingHandoff {
  intent: 'capture';
  /** The universe that the first run made; empty for the current one. */
  vaultPath: string;
}

export interface MissingUniverseInfo {
  path: string;
  name: string;
  reason: 'absent' | 'file' | 'unreadable' | 'universes-root' | 'sensitive-vault-root';
  parent: string;
  parentExists: boolean;
  /** Its folder can be opened again. */
  isBack: boolean;
}

export interface KnownUniverse {
  name: string;
  absPath: string;
  /** Milliseconds since the epoch; absent when it was never opened. */
  lastOpenedAt?: number;
  present: boolean;
}

export interface RecoveryList {
  universesDir: string;
  inParent: KnownUniverse[];
  recents: KnownUniverse[];
}

/** A page chooses at most the language of a native dialog, never its words. */
export interface PickerHint {
  lang?: string;
}

/** What the main process thinks of a name or a place for a new universe. */
export type UniverseCandidate = {
  /** The folder of the universes. */
  parent: string;
  /** Empty, as `name`, when the name cannot be used. */
  path: string;
  name: string;
} & ({ ok: true } | { ok: false; code: UniverseRefusal });

export type UniverseRefusal = 'invalid-name' | 'exists' | 'universes-root';

/** A note that a new universe begins with. */
export interface StarterNote {
  /** In one of the folders that are asked for. */
  path: string;
  body: string;
}

/** Everything that the first universe needs; nothing is written when one part of it is wrong. */
export interface InterviewRequest {
  name: string;
  folders: readonly string[];
  config: UniverseConfig;
  /** Copies the universe on the method that comes with Orvane. */
  starter?: boolean;
  /** Of the starter universe. */
  language?: string;
  /** `path` as `universe:pickImportFolder` gave it, `folder` in the new universe. */
  import?: { path: string; folder: string };
  notes?: readonly StarterNote[];
  /** `{{importReport}}` in the body becomes the report, whose texts hold `{{n}}`. */
  welcome?: StarterNote & {
    report?: {
      files: string;
      others?: string;
      /** When the folder held more notes than one import takes. */
      more?: string;
      errors: string;
      left?: string;
    };
  };
}

export interface InterviewResult {
  ok: boolean;
  /** Only when `ok` is false. */
  code?: UniverseRefusal | 'invalid-request' | 'invalid-config' | 'import-not-picked';
  root: string;
  name: string;
  createdFolders: string[];
  /** Folders and notes that were not made. */
  failed: { folder: string; reason: string }[];
  /** Notes copied, and those that could not be. */
  imported: number;
  importErrors: number;
  /** Pictures and other files that came along with the notes. */
  importedFiles: number;
  /** Notes and files that were not copied, by their paths in the old folder. */
  importLeft: string[];
  /** There were more notes than one import takes. */
  importTruncated: boolean;
  starterFiles: number;
}

export type OpenedDemo =
  | { ok: true; root: string; name: string; created: boolean }
  | { ok: false; code: 'invalid-request' | 'universes-root' | 'exists' }
  | { ok: false; code: 'invalid-content'; detail: string };

export type DemoLanguage = 'fr' | 'en';

/** The demo's history, in milliseconds since the epoch. */
export interface ResolvedDemoSeed {
  version: 1;
  language: DemoLanguage;
  contentVersion: number;
  /** ISO 8601. */
  installedAt: string;
  tensions: { a: string; b: string; reason: string; detectedAt: number; resolved: false }[];
  deck: {
    id: string;
    title: string;
    cards: { front: string; back: string; source: string; tag: string }[];
  };
  sr: { key: string; record: DemoReview }[];
}

export interface DemoReview {
  ease: number;
  interval: number;
  reps: number;
  lapses: number;
  last_review: number;
  next_review: number;
  state: 'review';
}

export type DemoStatus =
  | { isDemo: false }
  | {
      isDemo: true;
      language: DemoLanguage;
      contentVersion: number;
      /** Null when it is damaged or gone. */
      seed: ResolvedDemoSeed | null;
    };

export interface OnboardingEventInput {
  event:
    | 'onboarding_step_viewed'
    | 'onboarding_step_completed'
    | 'onboarding_skipped'
    | 'universe_created'
    | 'first_value';
  props?: {
    /** From 1 to 12. */
    step?: number;
    presetId?: string;
    wallpaperId?: string;
    importType?: string;
    /** Of the first card that was of use. */
    path?: 'demo' | 'dump' | 'ritual';
  };
}

/** The shape of a folder: how many notes lie where, never what they say. */
export interface FolderStructure {
  exists: boolean;
  /** Folders on the first two levels, with the notes anywhere below them. */
  folders: { path: string; notes: number }[];
  rootNotes: number;
  totalNotes: number;
  /** True when the folder was too large or too deep to be seen whole. */
  truncated: boolean;
}

export interface CreatedUniverse {
  ok: boolean;
  /** Only when `ok` is false. */
  code?: UniverseRefusal;
  root: string;
  name: string;
  createdFolders: string[];
  failed: { folder: string; reason: string }[];
}

/** Lost is the folder `source` that cannot be read any more. */
export type FinishedImport =
  | { ok: true; source: string; imported: number; importErrors: number }
  | { ok: false; code: 'lost' | 'disk-full'; source: string };

export interface UniverseChannels {
  /** Null when the dialog was cancelled. */
  'vault:pickStandaloneFolder': (
    hint?: PickerHint,
  ) =>
    | { path: string }
    | { error: 'universes-root'; universes: { name: string; absPath: string }[] }
    | { error: 'sensitive-vault-root' }
    | null;
  'vault:pickParentFolder': (hint?: PickerHint) => { path: string } | null;
  'vault:pickFolderInVault': (
    labels?: { title?: string; buttonLabel?: string },
    startRel?: string,
  ) => { rel: string } | { error: 'outside-vault' } | null;
  'vault:getDefaultStandalonePath': () => string;
  'vault:getUniversesDir': () => string;
  'vault:inspectPath': (absPath: string) => { exists: boolean; empty: boolean };
  'vault:inspectStructure': (absPath: string) => FolderStructure;
  'vault:initStandaloneStructure': (
    absPath: string,
    folders: string[],
    context: WriteContext,
  ) => {
    ok: true;
    root: string;
    createdFolders: string[];
    failed: { folder: string; reason: string }[];
  };
  /** Reads only. A path may lie anywhere on the disk. */
  'vault:universeCandidate': (request: { name: string } | { path: string }) => UniverseCandidate;
  /** The main process makes the folder's name out of `name`. The universe does not open yet. */
  'vault:createUniverse': (
    request: { name: string; folders: readonly string[] },
    context: WriteContext,
  ) => CreatedUniverse;
  /** Counted only when the user agreed, and only on this computer. */
  'onboarding:analytics': (input: OnboardingEventInput) => { recorded: boolean };
  /** Null when the dialog was cancelled. */
  'universe:pickImportFolder': (hint?: PickerHint) => { path: string; name: string } | null;
  /** The notes that an import would copy. A folder that was not picked is never looked at. */
  'universe:inspectImportFolder': (absPath: string) => { count: number; truncated: boolean };
  'universe:createFromInterview': (
    request: InterviewRequest,
    context: WriteContext,
  ) => InterviewResult;
  /** Brings what is missing of an import that was cut off; null when there is none. */
  'universe:finishImport': (context: WriteContext) => FinishedImport | null;
  /** The universe stays as it is, without the rest. */
  'universe:leaveImport': (context: WriteContext) => { ok: true };
  /** Finds the demo universe or installs it; the caller opens it. */
  'universe:openDemo': (request: { language: string }, context: WriteContext) => OpenedDemo;
  'universe:demoStatus': () => DemoStatus;
  'onboarding:status': () => { completed: boolean };
  'onboarding:markCompleted': () => { completed: true };
  'onboarding:finish': (handoff?: OnboardingHandoff) => { ok: true; restartRequired?: boolean };
  'onboarding:reopen': (request?: { mode?: 'newUniverse' }) => { ok: true };
  'universe:missingInfo': () => MissingUniverseInfo | null;
  'universe:recoveryList': () => RecoveryList;
  /** The choice counts from the next start, which follows at once unless `relaunched` is false. */
  'universe:choose': (
    absPath: string,
  ) => { ok: true; relaunched: boolean } | { ok: false; code: string };
  'universe:forget': (absPath: string) => { ok: boolean };
}

export interface UniverseEvents {
  /** How many of the notes that a new universe takes over are copied. */
  'universe:importProgress': { done: number; total: number };
}
