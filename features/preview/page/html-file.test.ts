import { expect, test } from 'vitest';
import { prepareHtmlFile, resolveRelativeVaultPath } from './html-file.ts';

test.each([
  ['img.png?v=2#top', 'Site/img.png'],
  ['../a%20b.png', 'a b.png'],
  ['/assets/a.png', 'assets/a.png'],
  ['../../a.png', null],
  ['https://a.fr/b.png', null],
  ['//a.fr/b.png', null],
  ['data:,x', null],
  ['#top', null],
])('%j in a page of a folder is %j', (reference, path) => {
  expect(resolveRelativeVaultPath('Site/index.html', reference)).toBe(path);
});

async function prepared(html: string, files: Record<string, string> = {}): Promise<Document> {
  const { still } = await prepareHtmlFile(
    html,
    'Site/index.html',
    async (path) => files[path] ?? null,
  );
  return new DOMParser().parseFromString(still, 'text/html');
}

test('a page finds its styles, pictures and subtitles in the vault', async () => {
  const page = await prepared(
    `<link rel="stylesheet" href="css/a.css" media="print"><link rel=stylesheet href=none.css>
    <img src="a b.png" data-src="c.png" srcset="d.png 1x, https://e.fr/e.png 2x">
    <p style="background: url(f.png)"><video src="https://g.fr/g.mp4"><track src="h.vtt"></video>`,
    {
      'Site/css/a.css': 'p { background: url("../i.png") } /* </style> */',
      'Site/h.vtt': 'WEBVTT',
    },
  );
  const style = page.querySelector('style')!;
  expect(style.textContent).toContain('url("orvane-vault://v/Site/i.png")');
  expect([style.media, page.querySelectorAll('link').length]).toEqual(['print', 1]);
  const image = page.querySelector('img')!;
  expect(image.getAttribute('src')).toBe('orvane-vault://v/Site/a%20b.png');
  expect(image.dataset.src).toBe('c.png');
  expect(image.srcset).toBe('orvane-vault://v/Site/d.png 1x, https://e.fr/e.png 2x');
  expect(page.querySelector('p')!.getAttribute('style')).toContain('orvane-vault://v/Site/f.png');
  expect(page.querySelector('video')!.getAttribute('src')).toBe('https://g.fr/g.mp4');
  expect(page.querySelector('track')!.src).toBe('data:text/vtt;charset=utf-8,WEBVTT');
});

test('a page gets no note of the vault by calling it a style or subtitles', async () => {
  const page = await prepared(
    '<link rel="stylesheet" href="../Diary.md"><video><track src="../Diary.md"></video>',
    { 'Diary.md': 'secret' },
  );
  expect(decodeURIComponent(page.documentElement.outerHTML)).not.toContain('secret');
});

test.each([
  ['no head', 'a'],
  ['a head in a comment', '<!-- <head> --><img src="https://a.fr">'],
  ['something before its head', '<img src="https://a.fr"><head></head>'],
  ['a header first', '<header>a</header>'],
])('the policy comes first in a page with %s', async (_case, html) => {
  const { head } = await prepared(html);
  const policy = head.firstElementChild as HTMLMetaElement;
  expect(policy.httpEquiv).toBe('Content-Security-Policy');
  expect(policy.content).toMatch(/^default-src 'none';/);
});
