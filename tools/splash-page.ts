// The splash as a page by itself, for the time before the browser can ask the application for files.

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SPLASH_HTML } from '#app/page/splash-html.ts';

const root = join(import.meta.dirname, '..');

/** Looks as the main page's own splash does. It travels as an address, so it must be small. */
export function splashPage(theme: 'dark' | 'light'): string {
  const tokens = tokensOf(theme);
  const withValues = (css: string): string =>
    css.replace(/var\((--[\w-]+)\)/g, (_use, name: string) => withValues(tokens.get(name)!));
  const [body] = /\bbody \{[^}]*\}/.exec(readSheet('base/ui/look/ground.css'))!;
  const css = withValues(body + readSheet('app/page/splash.css')).replace(/\s+/g, ' ');
  // These classes are for scripts that move the mark's parts.
  const html = SPLASH_HTML.replace(/ class="bs-(plate|facet|halo|core)[^"]*"| style="[^"]*"/g, '');
  return `<style>${css}</style>${html}`;
}

function tokensOf(theme: string): Map<string, string> {
  const holds = [':root', `[data-theme="${theme}"]`];
  const rules = readSheet('base/ui/look/tokens.css').matchAll(/([^{}]+)\{([^{}]*)\}/g);
  return new Map(
    [...rules]
      .filter(([, selectors]) => selectors!.split(',').some((one) => holds.includes(one.trim())))
      .flatMap(([, , body]) => [...body!.matchAll(/(--[\w-]+):\s*([^;]+);/g)])
      .map(([, name, value]) => [name!, value!]),
  );
}

function readSheet(path: string): string {
  return readFileSync(join(root, path), 'utf8').replace(/\/\*.*?\*\//gs, '');
}
