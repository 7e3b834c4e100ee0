// The backgrounds that there are, preset and saved, and what draws each of them.

import { parseJson } from '#base/common/parse-json.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { createBlobMediaSource } from './media.ts';
import { PRESET_SCENES, presetSource } from './scenes/presets.ts';
import { buildPresetTheme, PRESET_BACKGROUND_IDS, validateBackgroundTheme } from './theme.ts';
import type {
  BackgroundRef,
  BackgroundSource,
  BackgroundTheme,
  PresetBackgroundId,
} from './types.ts';

export type BackgroundStore = NonNullable<PageBridge['kivoThemes']>;

export interface BackgroundEntry {
  ref: BackgroundRef;
  theme: BackgroundTheme;
}

/** Whoever asked for it disposes of the source, or hands it to a renderer that will. */
export interface ResolvedBackground {
  theme: BackgroundTheme;
  source: BackgroundSource;
}

export function presetTheme(id: PresetBackgroundId): BackgroundTheme {
  const scene = PRESET_SCENES[id];
  const isAscii = scene?.style === 'ascii';
  const charset = isAscii ? scene.ramp : scene?.chars;
  return buildPresetTheme(id, translate(`kivoBg.preset.${id}`), charset, scene?.style);
}

export function listPresetBackgrounds(): BackgroundEntry[] {
  return PRESET_BACKGROUND_IDS.filter((id) => PRESET_SCENES[id]).map((id) => ({
    ref: { kind: 'preset', id },
    theme: presetTheme(id),
  }));
}

/** Those that can be read; a damaged one hides itself, not the others. */
export async function listSavedBackgrounds(
  store: BackgroundStore | undefined = getOrvane()?.kivoThemes,
): Promise<BackgroundEntry[]> {
  const saved = (await store?.list?.().catch(() => [])) ?? [];
  return saved.flatMap(({ id, themeJson }) => {
    const check = validateBackgroundTheme(parseJson(themeJson));
    return check.ok ? [{ ref: { kind: 'custom', id }, theme: check.theme }] : [];
  });
}

/** Null for a film or picture without its bytes. */
export function sourceForTheme(
  { source }: BackgroundTheme,
  media?: Uint8Array | null,
): BackgroundSource | null {
  if (source.kind === 'preset') return presetSource(source.id);
  return media ? createBlobMediaSource(media as Uint8Array<ArrayBuffer>, source.mime) : null;
}

/** Null when there is no such background any more, or when its media cannot be read. */
export async function resolveBackground(
  ref: BackgroundRef,
  store: BackgroundStore | undefined = getOrvane()?.kivoThemes,
): Promise<ResolvedBackground | null> {
  const theme =
    ref.kind === 'preset'
      ? presetTheme(ref.id)
      : (await listSavedBackgrounds(store)).find((saved) => saved.ref.id === ref.id)?.theme;
  if (!theme) return null;
  const isMedia = theme.source.kind === 'media';
  const media = isMedia ? await store?.readMedia?.(ref.id).catch(() => null) : null;
  const source = sourceForTheme(theme, media);
  return source && { theme, source };
}
