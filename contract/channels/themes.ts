// The channels over backgrounds of the chat that people made on this machine.

export interface SavedTheme {
  id: string;
  /** As the page sent it. */
  themeJson: string;
}

export interface ThemeToSave {
  /** Of the background to change; none for a new one. */
  id?: string | null;
  themeJson: string;
  /** Left out when the saved media stays as it is. */
  media?: Uint8Array;
}

export type ThemeRefusal =
  | 'id'
  | 'json'
  | 'source'
  | 'media_type'
  | 'media_empty'
  | 'media_too_big'
  | 'media_missing'
  | 'not_found';

export interface ThemeChannels {
  'themes:list': () => SavedTheme[];
  'themes:save': (
    theme: ThemeToSave,
  ) => { ok: true; id: string } | { ok: false; reason: ThemeRefusal };
  'themes:readMedia': (id: string) => Uint8Array | null;
  /** To the system's trash. */
  'themes:remove': (id: string) => boolean;
  'themes:export': (
    bytes: Uint8Array,
    suggestedName: string,
  ) => { ok: true } | { ok: false; reason: 'file_too_big' | 'canceled' };
  'themes:import': () =>
    | { ok: true; bytes: Uint8Array }
    | { ok: false; reason: 'canceled' | 'not_found' | 'file_too_big' };
}
