// The file by which a universe keeps its dashboard preset and its wallpaper.

import { localDateIso } from '#base/common/local-date.ts';
import { parseRecord } from '#base/common/parse-json.ts';
import { recordOf } from '#base/common/records.ts';

export const UNIVERSE_FILE = '.orvane/universe.json';

const DASHBOARD_PRESET_IDS = ['build', 'learn', 'read', 'write', 'watch'] as const;

export const DASHBOARD_MODULE_IDS = [
  ...(['resurface', 'atomq', 'questions', 'decisions', 'firmware', 'projects'] as const),
  ...(['ideas', 'drafts', 'tensions', 'cards', 'coverage', 'theses', 'journal'] as const),
  ...(['capture', 'graph', 'activity', 'reading'] as const),
] as const;

const WALLPAPER_IDS = ['uni', 'points', 'lignes', 'halo', 'contours', 'hachures'] as const;

export const MAX_DASHBOARD_MODULES = 6;

export type PresetId = (typeof DASHBOARD_PRESET_IDS)[number];
export type ModuleId = (typeof DASHBOARD_MODULE_IDS)[number];
export type WallpaperId = (typeof WALLPAPER_IDS)[number];

export const PRESET_MODULES: Readonly<Record<PresetId, readonly ModuleId[]>> = {
  build: ['decisions', 'firmware', 'projects', 'resurface', 'tensions', 'activity'],
  learn: ['cards', 'coverage', 'resurface', 'activity', 'atomq', 'questions'],
  read: ['reading', 'resurface', 'graph', 'drafts', 'atomq', 'tensions'],
  write: ['ideas', 'drafts', 'tensions', 'resurface', 'capture', 'activity'],
  watch: ['theses', 'journal', 'tensions', 'resurface', 'activity', 'graph'],
};

export interface UniverseManifest {
  version: 1;
  presetId: PresetId;
  /** In display order. */
  modules: ModuleId[];
  wallpaperId: WallpaperId;
  /** ISO 8601. */
  createdAt: string;
  source: 'default' | 'onboarding';
}

/** What somebody chooses of it. */
export type UniverseConfig = Pick<UniverseManifest, 'presetId' | 'modules' | 'wallpaperId'>;

export const isPresetId = oneOf(DASHBOARD_PRESET_IDS);
export const isModuleId = oneOf(DASHBOARD_MODULE_IDS);
export const isWallpaperId = oneOf(WALLPAPER_IDS);

/** The known modules of `value`, each once, as many as a dashboard takes. */
export function sanitizeModules(value: unknown): ModuleId[] {
  if (!Array.isArray(value)) return [];
  return [...new Set(value.filter(isModuleId))].slice(0, MAX_DASHBOARD_MODULES);
}

export function defaultUniverseManifest(now: Date): UniverseManifest {
  return {
    version: 1,
    presetId: 'build',
    modules: [...PRESET_MODULES.build],
    wallpaperId: 'uni',
    createdAt: now.toISOString(),
    source: 'default',
  };
}

/** Exactly what was chosen, or undefined: nothing is corrected or left out. */
export function validateInterviewConfig(raw: unknown): UniverseConfig | undefined {
  const { presetId, modules, wallpaperId } = recordOf(raw);
  if (!isPresetId(presetId) || !isWallpaperId(wallpaperId) || !Array.isArray(modules)) {
    return undefined;
  }
  const known = sanitizeModules(modules);
  return known.length === modules.length ? { presetId, modules: known, wallpaperId } : undefined;
}

/** The text of the file for a universe that begins with `config`. */
export function serializeConfig(config: UniverseConfig, createdAt: Date): string {
  const { presetId, modules, wallpaperId } = config;
  const manifest: UniverseManifest = {
    version: 1,
    presetId,
    modules,
    wallpaperId,
    createdAt: createdAt.toISOString(),
    source: 'onboarding',
  };
  return `${JSON.stringify(manifest, null, 2)}\n`;
}

/** What a dashboard needs of the file; undefined when its preset cannot be used. */
export function readUniverseManifest(
  text: string | null | undefined,
): Pick<UniverseManifest, 'presetId' | 'modules'> | undefined {
  const { presetId, modules } = parseRecord(text) ?? {};
  return isPresetId(presetId) ? { presetId, modules: sanitizeModules(modules) } : undefined;
}

/** Whether the universe whose file says `text` was made on the day of `now`. */
export function isCreatedToday(text: string | null | undefined, now: Date): boolean {
  const createdAt = parseRecord(text)?.createdAt;
  const created = new Date(typeof createdAt === 'string' ? createdAt : Number.NaN);
  return !Number.isNaN(created.getTime()) && localDateIso(created) === localDateIso(now);
}

function oneOf<const Id extends string>(ids: readonly Id[]) {
  return (value: unknown): value is Id => (ids as readonly unknown[]).includes(value);
}
