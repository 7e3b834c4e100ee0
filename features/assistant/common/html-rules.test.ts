import { expect, test } from 'vitest';
import { validateHtml } from './html-rules.ts';

test.each([
  ['<h1>Bon</h1><img src="orvane-vault://a.png"><img src="data:image/png;base64,AA==">', []],
  ['<svg xmlns="http://www.w3.org/2000/svg" xmlns:x=\'https://x\'></svg>', []],
  ['<svg xmlns=http://www.w3.org/2000/svg>', ['external-url']],
  ['<SCRIPT>1</SCRIPT><a href="http://x">', ['script-tag', 'external-url']],
  ['<scripted>', []],
  ['<a onclick = "x">', ['inline-handler']],
  ['<svg/onload=x>', ['inline-handler']],
  ['<img alt="x"onerror=x>', ['inline-handler']],
  ['<a href="javascript :x">', ['javascript-url']],
  ['<a href=" \x01javascript:x">', ['javascript-url']],
  ['<a href="&#9javascript:x">', ['javascript-url']],
  ['<a href=&#x00020javascript:x>', ['javascript-url']],
  ['<a href="&Tab;&#10;javascript:x">', ['javascript-url']],
  ['<meta content="0;url=javascript:x">', ['javascript-url']],
  ['<h1>JavaScript : les bases</h1><p>Learn JavaScript: it is easy</p>', []],
  ['<img src="//host/x.png">', ['protocol-relative-url']],
  ['<img src=//host/x.png>', ['protocol-relative-url']],
  ['<link rel=stylesheet href="a.css">', ['external-stylesheet']],
  ['<link a="<link" rel=stylesheet>', ['external-stylesheet']],
  ['<iframe></iframe>', ['embedded-frame']],
  [
    '<style>@import "a"; a { background: url( "//host/x.png") }</style>',
    ['css-protocol-relative-url', 'css-import'],
  ],
])('%s breaks %j', (html, violations) => {
  expect(validateHtml(html)).toEqual({ ok: violations.length === 0, violations });
});
