import { expect, test } from 'vitest';
import { DEFAULT_NODE_COLOR } from '#vault/page/color-groups.ts';
import { commonColor } from './hues.ts';

const [RED, BLUE, NONE] = [0xdc2626, 0x2563eb, DEFAULT_NODE_COLOR];

test.each([
  ['one colour for all', [RED, RED], RED],
  ['the most common of several', [BLUE, RED, RED, NONE], RED],
  ['half of the notes have none', [RED, RED, NONE, NONE], undefined],
  ['no notes', [], undefined],
])('a region takes the colour of its notes: %s', (_case, colors, common) => {
  expect(commonColor(colors)).toBe(common);
});
