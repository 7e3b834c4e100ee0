// Builds what the browser loads: the pages, and the script that gives them the bridge object.

import { readFileSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { build, type Plugin } from 'vite';
import { LOADER_HTML, SPLASH_HTML } from '#app/page/splash-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { dictionaryIn } from '#contract/texts/dictionary.ts';
import { LANGUAGES } from '#contract/texts/languages.ts';
import { buildReader } from './reader-build.ts';
import { splashPage } from './splash-page.ts';

const root = join(import.meta.dirname, '..');

const buildingReader = buildReader(); // beside the others

await build({
  root: join(root, 'app/page'),
  configFile: false,
  logLevel: 'warn',
  build: {
    outDir: join(root, 'dist/pages'),
    emptyOutDir: true,
    target: 'esnext',
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input: [join(root, 'app/page/index.html'), join(root, 'app/page/onboarding.html')],
    },
  },
  plugins: [fragments(), textFiles(), stylesInPage()],
  worker: { format: 'es' },
});

await buildingReader;

await build({
  root,
  configFile: false,
  logLevel: 'warn',
  publicDir: false,
  build: {
    outDir: join(root, 'dist/preload'),
    emptyOutDir: true,
    target: 'esnext',
    lib: {
      entry: join(root, 'app/page/preload.ts'),
      formats: ['iife'],
      name: 'preload',
      fileName: () => 'preload.js',
    },
  },
});

// The desktop layer's own boxes look like the pages. They can load nothing, so the font comes along.
const tokens = readFileSync(join(root, 'base/ui/look/tokens.css'), 'utf8');
await writeFile(join(root, 'dist/preload/tokens.css'), tokens + fontFace());

for (const theme of ['dark', 'light'] as const) {
  await writeFile(join(root, `dist/preload/splash-${theme}.html`), splashPage(theme));
}

function fontFace(): string {
  const files = join(root, 'node_modules/@fontsource-variable/inter/files');
  const font = readFileSync(join(files, 'inter-latin-wght-normal.woff2'), 'base64');
  return `@font-face { font-family: "Inter Variable"; font-weight: 100 900;
  src: url(data:font/woff2;base64,${font}) format("woff2"); }`;
}

/** In a page `<!-- include PATH -->` stands for that file, `<!-- icon NAME -->` for that icon. */
function fragments(): Plugin {
  return {
    name: 'fragments',
    transformIndexHtml: {
      order: 'pre',
      handler: (html, { filename }) =>
        html
          .replace(/<!-- include (\S+) -->/g, (_comment, path: string) =>
            readFileSync(join(dirname(filename), path), 'utf8'),
          )
          .replace(/<!-- icon (\S+) -->/g, (_comment, name: 'info') => iconHtml(name))
          .replace('<!-- splash -->', SPLASH_HTML)
          .replace('<!-- loader -->', LOADER_HTML),
    },
  };
}

/**
 * The first paint waits for the style sheets and for nothing else: they come with the page, those of
 * its panels too, whose code follows.
 */
function stylesInPage(): Plugin {
  return {
    name: 'styles-in-page',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle, chunk }) {
        const late = chunk?.dynamicImports.flatMap((file) => {
          const panels = bundle?.[file];
          const isShell = panels?.type === 'chunk' && panels.name === 'compose';
          return isShell ? [...panels.viteMetadata!.importedCss] : [];
        });
        const links = late?.map((file) => `<link rel="stylesheet" crossorigin href="/${file}">`);
        return html
          .replace('</head>', `${links?.join('') ?? ''}</head>`)
          .replace(/<link rel="stylesheet"[^>]*href="\/([^"]+)">/g, (link, file: string) => {
            const sheet = bundle?.[file];
            if (sheet?.type !== 'asset') return link;
            // What loads later looks for the link, and would add the sheet again.
            return `<style>${sheet.source}</style>${link.replace('>', ' disabled>')}`;
          });
      },
    },
  };
}

/** A page begins with the texts of its own language, and finds the others in a file each. */
function textFiles(): Plugin {
  return {
    name: 'text-files',
    transformIndexHtml: () => [
      { tag: 'script', attrs: { defer: true, src: '/texts.js' }, injectTo: 'head-prepend' },
    ],
    generateBundle() {
      for (const language of LANGUAGES) {
        const source = JSON.stringify(dictionaryIn(language));
        this.emitFile({ type: 'asset', fileName: `texts/${language}.json`, source });
      }
    },
  };
}
