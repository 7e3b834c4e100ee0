// Writes how wide the letters of the interface's font are. Drawings are laid out where no font can be asked.
// The script runs when the font changes; its reader is installed for it alone.

import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { openSync } from 'fontkit';

const ROOT = join(import.meta.dirname, '..');
const FONTS = join(ROOT, 'node_modules/@fontsource-variable/geist/files');
const WEIGHTS = [400, 500, 600, 700];

/** Widths of each letter at each weight, in thousandths of the font's size. */
const widths = new Map();
for (const subset of ['latin-ext', 'latin']) {
  const font = openSync(join(FONTS, `geist-${subset}-wght-normal.woff2`));
  const variations = WEIGHTS.map((wght) => font.getVariation({ wght }));
  for (const letter of font.characterSet) {
    const advances = variations.map((one) => one.glyphForCodePoint(letter).advanceWidth);
    widths.set(
      letter,
      advances.map((advance) => Math.round((advance * 1000) / font.unitsPerEm)),
    );
  }
}

const runs = [];
for (const letter of [...widths.keys()].sort((a, b) => a - b)) {
  const last = runs.at(-1);
  if (last && letter === last.next) last.values.push(...widths.get(letter));
  else runs.push({ first: letter, values: [...widths.get(letter)] });
  runs.at(-1).next = letter + 1;
}
const text = runs.map(({ first, values }) => `  '${first}:${values.join(',')}',`).join('\n');
const common = [...'0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'];
const means = WEIGHTS.map((_, at) => {
  const sum = common.reduce((total, letter) => total + widths.get(letter.codePointAt(0))[at], 0);
  return Math.round(sum / common.length);
});
console.log(`${runs.length} runs; mean widths: ${means.join(', ')}`);

writeFileSync(
  join(ROOT, 'features/visuals/common/svg/geist-advances.ts'),
  `// How wide the letters of Geist are, at the weights 400, 500, 600 and 700. Written by
// tools/letter-widths.mjs; with other widths, change \`METRICS_VERSION\` as well.

/** Of each run of letters: the first one, then four widths a letter, in thousandths of the font's size. */
export const GEIST_RUNS = [
${text}
];
`,
);
