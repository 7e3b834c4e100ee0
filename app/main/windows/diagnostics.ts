// What goes wrong in a window shows on the console: a blank page tells nothing by itself.

import type { ShellWindow, WindowTrouble } from '#shell/types.ts';

const PROBE_DELAY_MS = 20_000; // a large vault takes more than half of it to boot

const TROUBLES: Readonly<Record<WindowTrouble['kind'], string | undefined>> = {
  'load-failed': 'ÉCHEC DE CHARGEMENT — ',
  crashed: 'RENDERER MORT — ',
  'preload-failed': 'PRÉLOAD EN ERREUR — ',
  unresponsive: 'fenêtre NE RÉPOND PLUS ',
  responsive: undefined,
  console: undefined,
};

/** What the page says of itself. */
const INSPECTION = `({
  url: location.href,
  title: document.title,
  bodyChildren: document.body?.children.length ?? -1,
  loader: { false: 'ENCORE VISIBLE', true: 'retiré' }[
    document.getElementById('loader')?.classList.contains('gone')
  ] ?? 'absent',
  bootError: document.getElementById('boot-error') !== null,
  text: document.body?.innerText.slice(0, 120) ?? '',
})`;

export function attachWindowDiagnostics(window: ShellWindow, isDev: boolean): void {
  window.onTrouble(({ kind, detail }) => {
    const trouble = TROUBLES[kind];
    if (trouble) console.error(`[orvane][window] ${trouble}${detail}`.trimEnd());
  });
  window.onLoaded(() => console.info(`[orvane][window] chargé — ${window.url}`));
  if (!isDev) return;
  const probe = setTimeout(() => probePage(window), PROBE_DELAY_MS);
  window.onClosed(() => clearTimeout(probe));
}

async function probePage(window: ShellWindow): Promise<void> {
  try {
    const found = await window.evaluate(INSPECTION);
    console.info(`[orvane][window] sonde DOM — ${JSON.stringify(found)}`);
  } catch (error) {
    console.error(`[orvane][window] sonde DOM IMPOSSIBLE — ${(error as Error).message}`);
  }
}
