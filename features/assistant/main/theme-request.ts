// What a page asks to save as a background of the chat, judged before the disk is touched.

import { parseJson } from '#base/common/parse-json.ts';
import { recordOf } from '#base/common/records.ts';
import type { ThemeRefusal } from '#contract/channels/themes.ts';
import {
  checkThemeMedia,
  isMediaFileName,
  mediaFileName,
  THEME_ID_RE,
  THEME_JSON_MAX_BYTES,
} from '../common/theme-media.ts';

export interface ThemePlan {
  /** None for a new background. */
  id?: string;
  themeJson: string;
  /** The name of its media; none for a background that is drawn. */
  mediaFile?: string;
  /** None when the saved media stays as it is. */
  media?: Uint8Array;
}

export type PlannedSave = { ok: true; plan: ThemePlan } | { ok: false; reason: ThemeRefusal };

export function planSave(request: unknown): PlannedSave {
  const { id, themeJson, media } = recordOf(request);
  const isNew = id === undefined || id === null;
  if (!isNew && !isThemeId(id)) return refuse('id');
  if (typeof themeJson !== 'string' || Buffer.byteLength(themeJson) > THEME_JSON_MAX_BYTES) {
    return refuse('json');
  }
  const source = sourceOf(themeJson);
  if (source === undefined) return refuse('json');
  const plan = { ...(!isNew && { id }), themeJson };
  if (source.kind === 'preset') return { ok: true, plan };

  const { kind, file: mediaFile, mime } = source;
  const isMedia = kind === 'media' && typeof mime === 'string' && isMediaFileName(mediaFile);
  if (!isMedia || mediaFileName(mime) !== mediaFile) return refuse('source');
  if (media === undefined) {
    return isNew ? refuse('media_missing') : { ok: true, plan: { ...plan, mediaFile } };
  }
  if (!(media instanceof Uint8Array)) return refuse('media_type');
  const check = checkThemeMedia(media);
  if (!check.ok) return check;
  return check.mime === mime
    ? { ok: true, plan: { ...plan, mediaFile, media } }
    : refuse('media_type');
}

export function isThemeId(value: unknown): value is string {
  return typeof value === 'string' && THEME_ID_RE.test(value);
}

/** Where a described background comes from; undefined when the text is no JSON. */
export function sourceOf(themeJson: string): Record<string, unknown> | undefined {
  const theme = parseJson(themeJson);
  return theme === undefined ? undefined : recordOf(recordOf(theme).source);
}

function refuse(reason: ThemeRefusal): PlannedSave {
  return { ok: false, reason };
}
