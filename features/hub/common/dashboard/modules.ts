// The cards that a universe asks for when it begins, and how they make its first board.

import type { ModuleId, PresetId } from '#vault/common/universe-manifest.ts';
import type { WidgetPlacement } from './placement.ts';

/** In units of the preset grid: columns, then rows. */
type ModuleSize = '1x1' | '2x1' | '1x2';

const PRESET_COLUMNS = 4;
const UNIT_CELLS = 6; // 24 columns in four parts, and as many rows

/** The kinds of cards that show a module under another name. */
const WIDGET_OF_MODULE: Partial<Record<ModuleId, string>> = { cards: 'flashcards' };

const DOUBLE_WIDTH: readonly ModuleId[] = ['decisions', 'projects', 'coverage', 'reading'];

const PRESET_SIZES: Readonly<Record<PresetId, Partial<Record<ModuleId, ModuleSize>>>> = {
  build: { decisions: '2x1', projects: '2x1' },
  learn: { cards: '1x2', coverage: '2x1', atomq: '2x1' },
  read: { reading: '2x1', resurface: '2x1' },
  write: { ideas: '2x1', resurface: '2x1' },
  watch: { theses: '2x1', resurface: '2x1' },
};

/** In the order of the modules, each at the first place that is free. */
export function presetLayout(
  preset: PresetId,
  modules: readonly ModuleId[],
  isAvailable: (widgetId: string) => boolean = () => true,
): WidgetPlacement[] {
  const taken = new Set<string>();
  return modules.flatMap((module) => {
    const id = WIDGET_OF_MODULE[module] ?? module;
    if (!isAvailable(id)) return [];
    const size = PRESET_SIZES[preset][module] ?? (DOUBLE_WIDTH.includes(module) ? '2x1' : '1x1');
    const [w, h] = size.split('x').map(Number) as [number, number];
    const { column, row } = takeUnits(taken, w, h);
    return [{ id, ...inCells({ x: column, y: row, w, h }) }];
  });
}

function takeUnits(taken: Set<string>, w: number, h: number): { column: number; row: number } {
  const unitsFrom = (column: number, row: number) =>
    Array.from({ length: w * h }, (_, i) => `${column + (i % w)},${row + Math.floor(i / w)}`);
  for (let row = 0; ; row++) {
    for (let column = 0; column + w <= PRESET_COLUMNS; column++) {
      const units = unitsFrom(column, row);
      if (units.some((unit) => taken.has(unit))) continue;
      for (const unit of units) taken.add(unit);
      return { column, row };
    }
  }
}

function inCells(units: { x: number; y: number; w: number; h: number }) {
  const { x, y, w, h } = units;
  return { x: x * UNIT_CELLS, y: y * UNIT_CELLS, w: w * UNIT_CELLS, h: h * UNIT_CELLS };
}
