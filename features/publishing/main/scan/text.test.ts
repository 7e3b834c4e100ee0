import { expect, test } from 'vitest';
import { textBlocks } from './blocks.ts';
import { isDateTitle } from './candidates.ts';
import { isTemplateNote } from './templates.ts';
import { jsonStrings, visibleHtmlText, words } from './text.ts';

test.each([
  ['accents, however written', 'L&rsquo;&Eacute;t&#233; e\u0301te\u0301', 'l été été'],
  ['a reference that is text', 'a&amp;lt;b', 'a lt b'],
  ['words with unseen joints in them', 'Ca\u00admille par\u200btie', 'camille partie'],
  ['what is no reference', 'R&D; x', 'r d x'],
  ['markup', '<!-- secret --> [a](b%20c)', 'secret a b 20c'],
])('the words of a text include %s', (_case, text, found) => {
  expect(words(text).join(' ')).toBe(found);
});

test('the visible text of markup has its words as shown', () => {
  const html = '<h1 id="x">A</h1><p>se<b>cr</b>et&lt;i&gt; &amp;amp;</p><br>c';
  expect(visibleHtmlText(html)).toBe('A secret<i> &amp; c');
});

test('a piece of JSON is read but for the names of its fields', () => {
  const data = { title: 'a', frontmatter: { mood: ['b', 3], title: 'c' }, notes: [{ id: 'd' }] };
  expect(jsonStrings(JSON.stringify(data))).toEqual(['a', 'mood', 'b', 'c', 'd']);
});

test('a note is read in blocks', () => {
  const note =
    '---\nmood: very good\nlist:\n  - one\n---\nA\nb\n# C\n- d\n```\ne\nf\n```\n| g |\n\nh';
  const blocks = ['very good', '', 'one', 'A b', '# C', '- d', 'e', 'f', '| g |', 'h'];
  expect(textBlocks(note)).toEqual(blocks);
});

test('dates tell nothing, and templates are known by folder, name or header', () => {
  const dates = [
    '2024-05-17',
    '2024-05',
    '2024年5月17日',
    '5月7日 星期二',
    '５月７日（火）',
    '5月',
    '2024年',
    '42',
    'vendredi 17 mai 2024',
    'Mai 2024',
    'Freitag, 17. Mai 2024',
    '17 мая',
    '5월 17일',
  ];
  expect(
    [...dates, '7', '2024-05-17 Meeting', 'Claire 17 mai', 'June'].filter(isDateTitle),
  ).toEqual(dates);
  const templates = ['Template.md', 'gabarit-réunion.md', '10. Modèles/a.md', '_templates/b.md'];
  const notes = [...templates, 'Templates.md', 'Contemplate/a.md'];
  expect(notes.filter((path) => isTemplateNote(path, ''))).toEqual(templates);
  expect(isTemplateNote('a.md', '---\nType: Template\n---\n')).toBe(true);
});
