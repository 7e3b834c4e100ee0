import { expect, test } from 'vitest';
import { highlightCode, highlightCodeHtml } from './code-tokens.ts';

/** Coloured pieces as `class:text`. */
test.each([
  ['js', 'période(1)', 'function:période number:1'],
  [
    ' TS ',
    'function render(x) { Promise; JSON }',
    'keyword:function function:render className:Promise',
  ],
  ['js', '"a\nlet /* b', 'string:"a keyword:let comment:/* b'],
  ['js', '0x1F + 1_000.5e3n @Input()', 'number:0x1F number:1_000.5e3n meta:@Input'],
  [
    'css',
    '#main a:hover { color: #fff; url(http://x) }',
    'className:#main propertyName:color number:#fff propertyName:http',
  ],
  ['json', '{"name": [1, "a", true]}', 'propertyName:"name" number:1 string:"a" bool:true'],
  ['sql', 'Select count(*) -- a', 'keyword:Select function:count comment:-- a'],
  ['yaml', 'a:b\n  - name: yes # c', 'propertyName:  - name bool:yes comment:# c'],
  [
    'sh',
    'echo a#b $HOME $1 # note',
    'keyword:echo variableName:$HOME variableName:$1 comment:# note',
  ],
  [
    'python',
    'def f(): """a\nb""" + rb\'x\'',
    'keyword:def function:f string:"""a\nb""" string:rb\'x\'',
  ],
  ['toml', '[a]\n b = 1\n; c', 'className:[a] propertyName: b number:1 comment:; c'],
  [
    'rust',
    "#include <a>\nfn run(a: u8) { 'a' }",
    "meta:#include <a> keyword:fn function:run typeName:u8 string:'a'",
  ],
  ['rb', 'def ok?; :sym; @a', 'keyword:def function:ok? atom::sym variableName:@a'],
  ['php', '<?php $a = null', 'meta:<?php variableName:$a atom:null'],
  [
    'html',
    '<a href="x" hidden>&amp;</a><script>a<b</script><!-- c',
    'tagName:a attributeName:href string:"x" attributeName:hidden atom:&amp; tagName:a tagName:script tagName:script comment:<!-- c',
  ],
  ['diff', '--- a\n-b\n+c\n d', 'meta:--- a deleted:-b inserted:+c'],
  ['md', '## T\n#tag\n- a', 'heading:## T keyword:- a'],
  ['quiz', 'let a', ''],
])('%s: %j', (language, code, tokens) => {
  const found = highlightCode(language, code);
  expect(
    found.map(({ from, to, cls }) => `${cls.slice(4)}:${code.slice(from, to)}`).join(' '),
  ).toBe(tokens);
});

test('coloured code is escaped code', () => {
  expect(highlightCodeHtml('a < "b"', 'js')).toBe(
    'a &lt; <span class="tok-string">&quot;b&quot;</span>',
  );
  expect(highlightCodeHtml('a < b', '')).toBe('a &lt; b');
});

test('endless digits that are no number take no time', () => {
  expect(highlightCode('yaml', `${'1'.repeat(500_000)}x`)).toEqual([]);
});
