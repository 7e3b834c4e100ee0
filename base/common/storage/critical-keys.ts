// What pages keep that must outlive the browser's profile: the main process holds a copy of it.

import { type StorageKeyName, UNIVERSE_SCOPED_KEYS } from './keys.ts';

const LATER = [
  'MERGE_DISMISSED',
  'DECISION_JOURNAL',
  'KIVO_BG',
  'PARTNER_PIN',
  'BUDGET_USAGE',
  'UNIVERSE_CREATED_NOTICE',
  'ONBOARDING_COMPLETED',
  'ONBOARDING_PROFILE',
  'TOUR_SEEN',
] as const satisfies readonly StorageKeyName[];

export const CRITICAL_STORAGE_KEYS = [
  'DASHBOARD_LAYOUT',
  'DASHBOARD_APPEARANCE',
  'DASHBOARD_BLOCKS',
  'FIRST_TEXT_DRAFT',
  'FIRST_TEXT_TRIED',
  'FIRST_TEXT_NAME',
  'PROMPT_MODAL_DRAFTS',
  'INGEST_DOCS_DISMISSED',
  'REVIEW_DISMISSED',
  'HIDDEN_PATHS',
  'RAIL_ADDED_TOOL_IDS',
  'FOLDER_TREE_EMPTY',
  'NOTE_ARCHETYPE',
  'ORGANIZATION_SYSTEM',
  'WORK_TYPE',
  'NOTE_FULL_WIDTH',
  'EDITOR_LIVE_PREVIEW',
  'NOTE_STRICT_LINE_BREAKS',
  'NOTE_FOOTER_VISIBLE',
  'SETTINGS_PROFILES',
  'RITUAL_PROFILE',
  'HUB_KANBAN',
  'CUSTOM_ROLES',
  'CUSTOM_FIRMWARE',
  'COLOR_GROUPS',
  'STREAKS',
  'XP',
  ...LATER,
] as const satisfies readonly StorageKeyName[];

export type CriticalStorageKey = (typeof CRITICAL_STORAGE_KEYS)[number];

/** Earlier versions change these and tell no copy, which may then be the older one. */
export const LATER_CRITICAL_KEYS: ReadonlySet<StorageKeyName> = new Set(LATER);

export function isCriticalStorageKeyName(value: unknown): value is CriticalStorageKey {
  return (CRITICAL_STORAGE_KEYS as readonly unknown[]).includes(value);
}

/** Kept once for each vault; the others are shared by all vaults. */
export function isKeptPerUniverse(key: CriticalStorageKey): boolean {
  return UNIVERSE_SCOPED_KEYS.has(key);
}
