// The colours of a scene, each by night and by day.

import { parseHexColour } from '../colour.ts';

/**
 * Both sides must have the same form, either one colour or a list.
 */
type Entry =
  | readonly [night: string, day: string]
  | readonly [night: readonly string[], day: readonly string[]];

/**
 * A pair of single strings becomes a number, and a pair of lists an array of numbers.
 */
type Palette<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends readonly [string, string]
    ? number
    : readonly number[];
};

export function createPalettes<const Table extends Record<string, Entry>>(table: Table) {
  const side = (place: 0 | 1) =>
    Object.fromEntries(
      Object.entries(table).map(([name, entry]) => {
        const colours = entry[place];
        const isOne = typeof colours === 'string';
        return [name, isOne ? parseHexColour(colours) : colours.map(parseHexColour)];
      }),
    ) as Palette<Table>;
  // Both sides are parsed once here, so asking for the palette in every frame only chooses between
  // two finished objects.
  const night = side(0);
  const day = side(1);
  return (surface: { day: boolean }) => (surface.day ? day : night);
}
