import { expect, test, vi } from 'vitest';
import { authorBio, authorKeyIdeas, type CachedTextIo } from './cached-texts.ts';
import { citedExcerpts } from './persona/persona.ts';
import { readBio, readKeyIdeas } from './prompts.ts';

const NOTE = { path: 'MOC Zola.md', body: '---\na: 1\n---\nTexte' };

function io<Value>(generated: Value | null, body = NOTE.body) {
  return {
    load: async () => ({ ...NOTE, body }),
    generate: vi.fn(async () => generated),
    save: vi.fn(async () => {}),
  } satisfies CachedTextIo<Value>;
}

test('a text about an author is asked for once, and silence is remembered only when it was one', async () => {
  const known = io('Un "romancier".');
  expect(await authorBio(known)).toBe('Un "romancier".');
  const saved = '---\na: 1\nbio: "Un \\"romancier\\"."\n---\nTexte';
  expect(known.save).toHaveBeenCalledWith(NOTE.path, saved);
  const again = io('Autre', saved);
  expect(await authorBio(again)).toBe('Un "romancier".');
  expect(again.generate).not.toHaveBeenCalled();

  const silent = io('');
  expect(await authorBio(silent)).toBeNull();
  expect(silent.save).toHaveBeenCalledWith(NOTE.path, '---\na: 1\nbio_checked: "true"\n---\nTexte');
  const offline = io<string>(null);
  expect(await authorBio(offline)).toBeNull();
  expect(offline.save).not.toHaveBeenCalled();

  const ideas = io([' a ', '', 'b']);
  expect(await authorKeyIdeas(ideas)).toEqual(['a', 'b']);
});

test('what a model does not know is no answer', () => {
  expect([readBio('« ? »'), readBio('Court'), readBio(' Écrivain français. ')]).toEqual([
    '',
    '',
    'Écrivain français.',
  ]);
  expect(readKeyIdeas('1. Une idée\n\n• Deux idées\n-')).toEqual(['Une idée', 'Deux idées']);
});

test('only numbers that mean an excerpt cite one', () => {
  const excerpts = [1, 3, 2].map((score) => ({ path: `${score}.md`, snippet: '', score }));
  const cited = (answer: string) => citedExcerpts(answer, excerpts, 5).map(({ path }) => path);
  expect(cited('Oui [1], et [2]. [0] [7]')).toEqual(['3.md', '1.md']);
  expect(cited('Non [7].')).toEqual([]);
});
