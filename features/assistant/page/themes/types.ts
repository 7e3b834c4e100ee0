// What the parts of the chat's animated background say to each other: a theme says what to draw, a
// source fills a grid of cells with it, a renderer puts that grid on a canvas.

import type { MediaMime } from '../../common/theme-media.ts';

export type PresetBackgroundId =
  | 'orb'
  | 'constellation'
  | 'armillary'
  | 'palace'
  | 'library'
  | 'ink'
  | 'garden'
  | 'tensions'
  | 'tokyo'
  | 'lake'
  | 'meadow';

/** What a saved background keeps in its `theme.json`. */
export interface BackgroundTheme {
  version: 1;
  name: string;
  source:
    | { kind: 'preset'; id: PresetBackgroundId }
    | { kind: 'media'; file: string; mime: MediaMime };
  /** From dark to bright; the first one is a space. */
  charset: string;
  /** 0 = largest cells, 1 = smallest. */
  density: number;
  contrast: number;
  colour: 'mono' | 'accent' | 'source';
  speed: number;
  invert: boolean;
  style: 'tiles' | 'ascii' | 'glyphs';
}

/** The background in use; a custom one is named by the folder it is saved in. */
export type BackgroundRef =
  { kind: 'preset'; id: PresetBackgroundId } | { kind: 'custom'; id: string };

/** How lively a background is; it follows what Kivo does. */
export interface BackgroundDrive {
  speed: number;
  energy: number;
  /** Opacity of the canvas. */
  intensity: number;
  /** Strength of the band that sweeps over it while Kivo reads the web. */
  scan: number;
}

/** Colours of the page, as hex. */
export interface BackgroundPalette {
  mono: string;
  accent: string;
  light?: boolean;
  page?: string;
  text?: string;
}

export interface CellGrid {
  cols: number;
  rows: number;
  /** Height of a cell divided by its width. */
  aspect: number;
}

/** Brightness of each cell, row by row; 0 is dark, 1 bright. */
export interface BrightnessField extends CellGrid {
  luma: Float32Array;
  /** Three bytes a cell; left out when no colour is wanted. */
  rgb?: Uint8Array;
}

/** Colours and characters of each cell, row by row. */
export interface CellField extends CellGrid {
  /** The colours for a light page are in use. */
  day: boolean;
  /** Red, green, blue and alpha from the top byte down; 0 is an empty cell. */
  fill: Uint32Array;
  /** 0 for no character, else the place in `glyphs` plus one. */
  glyph: Uint16Array;
  glyphs: string[];
}

/** What is painted once behind the cells. Places and radii are shares of the canvas. */
export interface Backdrop {
  stops: readonly (readonly [position: number, colour: string])[];
  glows: readonly { x: number; y: number; r: number; colour: string; a: number }[];
  dots?: string;
  diagonal?: boolean;
}

/** A scene, film or picture. Times are seconds of the scene, which passes as fast as its drive. */
export interface BackgroundSource {
  hasColour: boolean;
  readonly ready: boolean;
  sample(time: number, field: BrightnessField, drive: BackgroundDrive): void;
  /** Scenes draw straight into cells. */
  sampleTiles?(time: number, field: CellField, drive: BackgroundDrive): void;
  setPlaying(isPlaying: boolean): void;
  dispose(): void;
  background?: Backdrop;
  /** On a light page. */
  dayBackground?: Backdrop;
  /** How often a second the characters change that a scene leaves open. */
  shimmer?: number;
}

/** The column of the conversation, in pixels of the canvas. */
export interface ColumnSpan {
  x0: number;
  x1: number;
}
