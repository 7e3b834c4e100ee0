// The amounts that a text states, whatever the language and whether in figures or in words.

import { joinDigitGroups } from '#base/common/prose/digit-groups.ts';
import { foldForMatch } from '#base/common/prose/fold.ts';

const UNITS = [
  ['percent', 'pour ?cent|per ?cent|por ciento|%'],
  ['money', 'euros?|€|dollars?|\\$'],
  ['kg', 'kilos?|kg'],
  ['session', 'seances?|sessions?|sesion(?:es)?|entrainements?|workouts?'],
  ['client', 'clients?|clientes?|customers?'],
  ['day', 'jours?|days?|dias?'],
  ['week', 'semaines?|weeks?|semanas?'],
  ['month', 'mois|months?|meses'],
  ['hour', 'heures?|hours?|horas?|h'],
  ['ticket', 'tickets?'],
  ['times', 'fois|times|veces'],
  ['sets', 'series|sets'],
  ['minute', 'minutes?|minutos?'],
  ['year', 'ans|annees?|years?'],
] as const;

export type UnitKind = (typeof UNITS)[number][0];

export interface Quantity {
  value: number;
  unit: UnitKind;
  /** As it was written. */
  raw: string;
}

const NUMBER_WORDS: ReadonlyMap<string, number> = new Map(
  [
    'deux 2 trois 3 quatre 4 cinq 5 six 6 sept 7 huit 8 neuf 9 dix 10 onze 11 douze 12 quinze 15',
    'vingt 20 trente 30 quarante 40 cinquante 50 soixante 60 cent 100',
    'two 2 three 3 four 4 five 5 seven 7 eight 8 nine 9 ten 10 eleven 11 twelve 12 fifteen 15',
    'twenty 20 thirty 30 forty 40 fifty 50 sixty 60 hundred 100',
    'dos 2 tres 3 cuatro 4 cinco 5 seis 6 siete 7 ocho 8 nueve 9 diez 10 doce 12 quince 15',
    'veinte 20 treinta 30 cuarenta 40 cincuenta 50 sesenta 60 cien 100',
  ].flatMap((line) =>
    Array.from(line.matchAll(/([a-z]+) (\d+)/g), ([, word, value]) => [word!, Number(value)]),
  ),
);

const NUMBER = `(?:\\d+(?:[.,]\\d+)?|(?:${[...NUMBER_WORDS.keys()].join('|')})(?![a-z]))`;
const AMOUNT = new RegExp(
  `(?<![\\p{L}\\d_.,])(${NUMBER})(?:\\s*(?:-|–|(?:a|to|al|et|y|and)(?![a-z]))\\s*(${NUMBER}))?\\s*(${UNITS.map(([, names]) => names).join('|')})(?!\\p{L})`,
  'gu',
);
const UNIT_PATTERNS = UNITS.map(([kind, names]) => [kind, new RegExp(`^(?:${names})$`)] as const);

export function extractQuantities(text: string): Quantity[] {
  return Array.from(joinDigitGroups(foldForMatch(text)).matchAll(AMOUNT)).flatMap(
    ([, first, second, written = '']) => {
      const [unit] = UNIT_PATTERNS.find(([, names]) => names.test(written))!;
      return [first, second]
        .filter((number) => number !== undefined)
        .map((number) => ({ value: valueOfNumber(number), unit, raw: `${number} ${written}` }));
    },
  );
}

function valueOfNumber(written: string): number {
  return NUMBER_WORDS.get(written) ?? Number(written.replace(',', '.'));
}
