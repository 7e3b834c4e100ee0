// Draws molecules from lines of SMILES, a card for each, in the colours of the theme.

import type SmilesDrawer from 'smiles-drawer';
import { messageOf } from '#base/common/message-of.ts';
import { translate } from '#base/page/i18n.ts';
import { onThemeChange } from '#base/page/theme.ts';
import { drawNear } from '../near.ts';

export interface SmilesLine {
  smiles: string;
  caption: string | null;
}

export type MoleculeTheme = 'light' | 'dark';

type Drawer = typeof SmilesDrawer;

const MOST_STRUCTURES = 64;
const LONGEST_SMILES = 1000;
/** Rings times the square of the length tell how long a molecule takes: this much, half a second. */
const MOST_WORK = 5_000_000;
const CARDS_AT_ONCE = 4;
/** Rings that share more than a side find their places step by step; what is not found by then never is. */
const PLACING = { kkMaxIteration: 2000 };
const SIZE = { width: 240, height: 170, compactDrawing: false };
const SVG = 'http://www.w3.org/2000/svg';

const MOLECULE_PALETTES = {
  dark: {
    fg: '#e8e6f0',
    bg: 'transparent',
    o: '#ff7b72',
    n: '#79b8ff',
    s: '#e3c75a',
    halogen: '#7ee787',
    p: '#ffa657',
    b: '#d2a8ff',
  },
  light: {
    fg: '#1d1b24',
    bg: 'transparent',
    o: '#c62828',
    n: '#1e5fb3',
    s: '#9a7b00',
    halogen: '#1e8449',
    p: '#b35c00',
    b: '#6a3db3',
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
  const cards = new Map(lines.map((line) => [moleculeCard(line), line]));
  const redraw = () =>
    drawNear(cards.keys(), (card) => drawCard(card, cards.get(card)!), CARDS_AT_ONCE);
  redraw();
  grid.append(...cards.keys());
  followTheme({ grid, redraw });
  return grid;
}

/** Draws into an SVG element; throws what the drawer has to say. */
function drawMolecule(smiles: string, target: SVGElement, theme = documentTheme()): void {
  if (ringsOf(smiles) * smiles.length ** 2 > MOST_WORK) {
    throw new Error(translate('reading.sci.tooManyRings'));
  }
  const drawer = new loaded!.SvgDrawer({ ...SIZE, ...PLACING, themes: moleculeThemes() });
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

/** Each is a pair of equal numbers outside brackets. */
function ringsOf(smiles: string): number {
  return (smiles.replace(/\[[^\]]*\]/g, '').match(/%\d\d|\d/g)?.length ?? 0) / 2;
}

export function documentTheme(): MoleculeTheme {
  return document.body.dataset.theme === 'light' ? 'light' : 'dark';
}

function moleculeThemes(): Record<MoleculeTheme, Record<string, string>> {
  const own = getComputedStyle(document.body).getPropertyValue('--fg').trim();
  const themeOf = ({ fg, bg, o, n, s, halogen, p, b }: Record<string, string>) => {
    const ink = own && !own.startsWith('var(') ? own : fg!;
    return {
      FOREGROUND: ink,
      BACKGROUND: bg!,
      C: ink,
      H: ink,
      SI: ink,
      O: o!,
      N: n!,
      S: s!,
      F: halogen!,
      CL: halogen!,
      BR: halogen!,
      I: b!,
      B: b!,
      P: p!,
    };
  };
  return { dark: themeOf(MOLECULE_PALETTES.dark), light: themeOf(MOLECULE_PALETTES.light) };
}

function moleculeCard({ smiles, caption }: SmilesLine): HTMLElement {
  const card = document.createElement('figure');
  card.className = 'zr-sci-mol';
  card.append(emptyDrawing(caption ?? smiles)); // takes the room that the molecule will need
  if (caption !== null) {
    const text = document.createElement('figcaption');
    text.className = 'zr-sci-mol-cap';
    text.textContent = caption;
    card.append(text);
  }
  return card;
}

function drawCard(card: HTMLElement, { smiles, caption }: SmilesLine): void {
  const drawing = emptyDrawing(caption ?? smiles);
  card.querySelector('.zr-sci-mol-err, svg')?.remove();
  card.classList.remove('zr-sci-mol--error');
  try {
    drawMolecule(smiles, drawing);
    card.prepend(drawing);
  } catch (error) {
    card.classList.add('zr-sci-mol--error');
    const message = document.createElement('div');
    message.className = 'zr-sci-mol-err';
    message.textContent = `${smiles} — ${messageOf(error)}`;
    card.append(message);
  }
}

function emptyDrawing(label: string): SVGSVGElement {
  const drawing = document.createElementNS(SVG, 'svg');
  drawing.setAttribute('class', 'zr-sci-mol-svg');
  drawing.setAttribute('role', 'img');
  drawing.setAttribute('aria-label', label);
  drawing.setAttribute('viewBox', `0 0 ${SIZE.width} ${SIZE.height}`);
  return drawing;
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
