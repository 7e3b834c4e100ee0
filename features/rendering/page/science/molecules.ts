// Draws molecules from lines of SMILES, a card for each, in the colours of the theme.

import type SmilesDrawer from 'smiles-drawer';
import { translate } from '#base/page/i18n.ts';
import { onThemeChange } from '#base/page/theme.ts';

export interface SmilesLine {
  smiles: string;
  caption: string | null;
}

export type MoleculeTheme = 'light' | 'dark';

type Drawer = typeof SmilesDrawer;

const MOST_STRUCTURES = 64;
const LONGEST_SMILES = 1000;
const SIZE = { width: 240, height: 170, compactDrawing: false };
const SVG = 'http://www.w3.org/2000/svg';

export const MOLECULE_PALETTES = {
  dark: {
    ...{ fg: '#e8e6f0', bg: 'transparent', o: '#ff7b72', n: '#79b8ff', s: '#e3c75a' },
    ...{ halogen: '#7ee787', p: '#ffa657', b: '#d2a8ff' },
  },
  light: {
    ...{ fg: '#1d1b24', bg: 'transparent', o: '#c62828', n: '#1e5fb3', s: '#9a7b00' },
    ...{ halogen: '#1e8449', p: '#b35c00', b: '#6a3db3' },
  },
} as const;

let loading: Promise<Drawer> | undefined;
let loaded: Drawer | null = null;
const grids = new Set<{ grid: HTMLElement; redraw(): void }>();
let followsTheme = false;

export function loadMoleculeDrawer(): Promise<Drawer> {
  loading ??= import('smiles-drawer').then((module) => {
    loaded = module.default;
    return loaded;
  });
  return loading;
}

export const isMoleculeDrawerLoaded = (): boolean => loaded !== null;

/** Throws a message for people when there is nothing to draw, or too much. */
export function parseSmilesBlock(text: string): SmilesLine[] {
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '' && !line.startsWith('#'));
  if (lines.length > MOST_STRUCTURES) {
    throw new Error(translate('reading.sci.tooBig', { max: MOST_STRUCTURES }));
  }
  if (lines.length === 0) throw new Error(translate('reading.sci.empty'));
  return lines.map((line) => {
    const [smiles = ''] = line.split(/\s/, 1);
    const caption = line.slice(smiles.length).trim();
    return { smiles: smiles.slice(0, LONGEST_SMILES), caption: caption || null };
  });
}

/** The cards of a block; the drawer must be loaded. One that cannot be drawn says why. */
export function buildMoleculeGrid(lines: readonly SmilesLine[]): HTMLElement {
  const grid = document.createElement('div');
  grid.className = 'zr-sci-grid';
  grid.dataset.count = String(lines.length);
  const cards = lines.map((line) => ({ line, card: moleculeCard(line) }));
  const redraw = () => {
    for (const { line, card } of cards) drawCard(card, line);
  };
  redraw();
  grid.append(...cards.map(({ card }) => card));
  followTheme({ grid, redraw });
  return grid;
}

/** Draws into an SVG element; throws what the drawer has to say. */
export function drawMolecule(smiles: string, target: SVGElement, theme = documentTheme()): void {
  const drawer = new loaded!.SvgDrawer({ ...SIZE, themes: moleculeThemes() });
  let failure: unknown;
  loaded!.parse(
    smiles,
    (tree) => drawer.draw(tree, target as never, theme),
    (error) => {
      failure = error;
    },
  );
  if (failure !== undefined) throw failure;
}

export function documentTheme(): MoleculeTheme {
  return document.body.dataset.theme === 'light' ? 'light' : 'dark';
}

export function moleculeThemes(): Record<MoleculeTheme, Record<string, string>> {
  const own = getComputedStyle(document.body).getPropertyValue('--fg').trim();
  const themeOf = ({ fg, bg, o, n, s, halogen, p, b }: Record<string, string>) => {
    const ink = own && !own.startsWith('var(') ? own : fg!;
    return {
      ...{ FOREGROUND: ink, BACKGROUND: bg!, C: ink, H: ink, SI: ink, O: o!, N: n!, S: s! },
      ...{ F: halogen!, CL: halogen!, BR: halogen!, I: b!, B: b!, P: p! },
    };
  };
  return { dark: themeOf(MOLECULE_PALETTES.dark), light: themeOf(MOLECULE_PALETTES.light) };
}

function moleculeCard({ caption }: SmilesLine): HTMLElement {
  const card = document.createElement('figure');
  card.className = 'zr-sci-mol';
  if (caption !== null) {
    const text = document.createElement('figcaption');
    text.className = 'zr-sci-mol-cap';
    text.textContent = caption;
    card.append(text);
  }
  return card;
}

function drawCard(card: HTMLElement, { smiles, caption }: SmilesLine): void {
  const drawing = document.createElementNS(SVG, 'svg');
  drawing.setAttribute('class', 'zr-sci-mol-svg');
  drawing.setAttribute('role', 'img');
  drawing.setAttribute('aria-label', caption ?? smiles);
  drawing.setAttribute('viewBox', `0 0 ${SIZE.width} ${SIZE.height}`);
  card.querySelector('.zr-sci-mol-err')?.remove();
  card.classList.remove('zr-sci-mol--error');
  try {
    drawMolecule(smiles, drawing);
    card.querySelector('svg')?.remove();
    card.prepend(drawing);
  } catch (error) {
    card.classList.add('zr-sci-mol--error');
    const message = document.createElement('div');
    message.className = 'zr-sci-mol-err';
    message.textContent = `${smiles} — ${error instanceof Error ? error.message : error}`;
    card.append(message);
  }
}

/** Grids that have left the page are forgotten. */
function followTheme(entry: { grid: HTMLElement; redraw(): void }): void {
  if (!followsTheme) {
    followsTheme = true;
    onThemeChange(() => {
      for (const known of grids) {
        if (known.grid.isConnected) known.redraw();
        else grids.delete(known);
      }
    });
  }
  grids.add(entry); // only now: the listener is called at once, and the grid is not in the page yet
}
