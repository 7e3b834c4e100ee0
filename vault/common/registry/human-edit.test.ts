import { describe, expect, test } from 'vitest';
import { isMeaningfulHumanEdit } from './human-edit.ts';

describe('a meaningful edit', () => {
  const body = (length: number) =>
    'ab cd '
      .repeat(length)
      .slice(0, length - 1)
      .concat('.');
  test.each([
    ['15 characters more in 300', body(300), `x${'y'.repeat(14)}${body(300)}`, false],
    ['25 characters more in 300', body(300), `x${'y'.repeat(24)}${body(300)}`, true],
    ['40 characters more in 1,000', body(1000), `${'y'.repeat(40)}${body(1000)}`, false],
    ['other line breaks', body(300), body(300).replaceAll(' ', '\n  \u00A0'), false],
    [
      'another header',
      `---\na: 1\n---\n${body(300)}`,
      `---\nb: ${body(99)}\n---\n${body(300)}`,
      false,
    ],
  ])('%s: %3$s', (_case, before, after, meaningful) => {
    expect(isMeaningfulHumanEdit(before, after)).toBe(meaningful);
  });

  test('is one of 20 single-character changes, wherever they lie', () => {
    let seed = 11;
    const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below;
    for (let round = 0; round < 1500; round++) {
      const letters = Array.from({ length: 60 + random(60) }, () => 'ab \n'[random(4)]!);
      const changed = [...letters];
      for (let change = 0; change < 15 + random(25); change++) {
        changed.splice(
          random(changed.length),
          random(2),
          ...(random(3) ? ['ab \n'[random(4)]!] : []),
        );
      }
      const [a, b] = [letters.join(''), changed.join('')];
      expect(isMeaningfulHumanEdit(a, b), `${a} ${b}`).toBe(
        editDistance(squeeze(a), squeeze(b)) >= 20,
      );
    }
  });

  test('is decided fast in a long note', () => {
    const text = Array.from({ length: 60_000 }, (_, index) => `w${index % 977}`).join(' ');
    const started = performance.now();
    isMeaningfulHumanEdit(text, text.replaceAll('1', '2'));
    expect(performance.now() - started).toBeLessThan(10_000);
  });
});

const squeeze = (text: string) => text.replace(/\s+/g, ' ').trim();

function editDistance(a: string, b: string): number {
  let previous = Array.from({ length: b.length + 1 }, (_, column) => column);
  for (let row = 1; row <= a.length; row++) {
    const current = [row];
    for (let column = 1; column <= b.length; column++) {
      const replaced = previous[column - 1]! + (a[row - 1] === b[column - 1] ? 0 : 1);
      current.push(Math.min(replaced, previous[column]! + 1, current[column - 1]! + 1));
    }
    previous = current;
  }
  return previous[b.length]!;
}
