// A window of the shell's own that asks the user something. No page can reach, fake or answer it.

import { ignoreGone } from '../browser/connection.ts';
import { parseColour } from '../colour.ts';
import type { Bounds } from '../types.ts';
import { wait } from '../wait.ts';
import type { OpenedPage } from '../windows/opening.ts';
import { holdInput, listenToPage, type PageTarget } from '../windows/target.ts';
import { loadWhole } from '../windows/whole.ts';
import { DIALOG_STYLE } from './style.ts';

export const DIALOG_ORIGIN = 'https://dialog.shell.invalid';

export interface DialogHost {
  /** Opens a page of the browser in a window of its own, before it has loaded anything. */
  openPage(url: string, bounds: Bounds): Promise<OpenedPage>;
  /** Where a window of this size lies over `parent`, or in the middle of the screen. */
  placeOver(parent: PageTarget | undefined, width: number, height: number): Promise<Bounds>;
  /** The application's colours and type, as a style sheet. */
  styleSheet: string;
  /** Of windows until their first paint, in the dark theme. */
  background: string;
}

export interface Dialog {
  title: string;
  /** Markup of the body; texts in it are escaped already. */
  body: string;
  /** Runs in the dialog after its body; `answer(value)` ends it, `ask(question)` resolves. */
  script: string;
  width: number;
  height: number;
  parent?: PageTarget | undefined;
  /** Theme and accent of the page beneath, when it cannot be asked. */
  look?: unknown[] | undefined;
  /** Answers what the dialog's script asks while it is open. */
  onAsk?: (question: unknown) => unknown;
}

export function createDialogs(host: DialogHost) {
  /** Documents by address and by the frame that may load them. */
  const documents = new Map<string, { html: string; frameId: string | undefined }>();
  const open = new Set<{ parent: PageTarget | undefined; target: PageTarget }>();
  let last = 0;

  /** What the user answered; undefined when the dialog was closed. */
  async function show(dialog: Dialog): Promise<unknown> {
    const url = `${DIALOG_ORIGIN}/${++last}`;
    const { parent, width, height } = dialog;
    const look = dialog.look ?? (parent && (await readLook(parent))) ?? [];
    const html = documentOf(dialog, lookAttributes(look), host.styleSheet);
    const document = { html, frameId: undefined };
    documents.set(url, document);
    const place = await host.placeOver(parent, width, height);
    const { target, isOnItsWay } = await host.openPage(url, place);
    Object.assign(document, { frameId: target.targetId });
    const entry = { parent, target };
    open.add(entry);
    const color = parseColour(look[0] === 'light' ? undefined : host.background);
    void target.connection
      .sendTo(target.sessionId, 'Emulation.setDefaultBackgroundColorOverride', { color })
      .catch(ignoreGone);
    try {
      await holdInput(parent, true);
      return await answerOf(target, dialog, url, isOnItsWay);
    } finally {
      open.delete(entry);
      documents.delete(url);
      if (![...open].some((other) => other.parent === parent)) await holdInput(parent, false);
      await end(target);
    }
  }

  return {
    show,
    /** The document for a frame, when the shell itself opened that frame for it. */
    documentFor(url: string, frameId: string): string | undefined {
      const document = documents.get(url);
      return document?.frameId === frameId ? document.html : undefined;
    },
    /** A dialog stays before the window that it belongs to. */
    raiseOver(parent: PageTarget): void {
      for (const { target, ...entry } of open) {
        if (entry.parent !== parent) continue;
        void target.connection.sendTo(target.sessionId, 'Page.bringToFront').catch(ignoreGone);
      }
    },
  };
}

async function answerOf(
  target: PageTarget,
  { onAsk, width }: Dialog,
  url: string,
  /** The page goes there by itself. */
  isOnItsWay: boolean,
): Promise<unknown> {
  const { connection, sessionId, targetId } = target;
  const page = listenToPage(target);
  const loading = loadWhole(target, url);
  const answer = Promise.withResolvers<unknown>();
  page.on('Runtime.bindingCalled', async ({ payload }) => {
    const message = JSON.parse(payload);
    if ('answer' in message) return answer.resolve(message.answer);
    if ('height' in message) return fitWindow(target, width, message.height);
    const reply = JSON.stringify([message.id, await onAsk?.(message.question)]);
    const expression = `replied(...${reply})`;
    await connection.sendTo(sessionId, 'Runtime.evaluate', { expression }).catch(ignoreGone);
  });
  const stop = connection.on('Target.detachedFromTarget', (gone) => {
    if (gone.sessionId === sessionId || gone.targetId === targetId) answer.resolve(undefined);
  });
  try {
    await Promise.all([
      connection.sendTo(sessionId, 'Page.enable'),
      connection.sendTo(sessionId, 'Runtime.enable'),
      connection.sendTo(sessionId, 'Runtime.addBinding', { name: 'tellShell' }),
      connection.sendTo(sessionId, 'Runtime.runIfWaitingForDebugger'),
    ]);
    if (!isOnItsWay) await connection.sendTo(sessionId, 'Page.navigate', { url });
    return await answer.promise;
  } finally {
    stop();
    page.stop();
    loading.stop();
  }
}

/** Gives the window the height of what it shows. */
async function fitWindow(
  { connection, targetId }: PageTarget,
  width: number,
  height: number,
): Promise<void> {
  const { windowId } = await connection.send('Browser.getWindowForTarget', { targetId });
  await connection.send('Browser.setContentsSize', { windowId, width, height }).catch(ignoreGone);
}

async function end({ connection, targetId }: PageTarget): Promise<void> {
  await connection.send('Target.closeTarget', { targetId }).catch(ignoreGone);
}

async function readLook({ connection, sessionId }: PageTarget): Promise<unknown[]> {
  const expression =
    "[document.body.dataset.theme, document.documentElement.style.getPropertyValue('--accent'), document.documentElement.lang]";
  const read = connection
    .sendTo(sessionId, 'Runtime.evaluate', { expression, returnByValue: true })
    .then(({ result }) => (result.value ?? []) as unknown[])
    .catch(() => []);
  return Promise.race([read, wait(300).then(() => [])]);
}

/** Boxes follow the page beneath them, but take nothing from it except three known values. */
function lookAttributes([theme, accent, language]: unknown[]): string {
  const isColour = typeof accent === 'string' && /^\s*#[0-9a-f]{6}\s*$/i.test(accent);
  const style = isColour ? ` style="--accent:${accent}"` : '';
  const isLanguage = typeof language === 'string' && /^[a-z]{2}$/.test(language);
  const lang = isLanguage ? ` lang="${language}"` : '';
  return `data-theme="${theme === 'light' ? 'light' : 'dark'}"${style}${lang}`;
}

function documentOf({ title, body, script }: Dialog, theme: string, styleSheet: string): string {
  return `<!doctype html><html ${theme}><meta charset="utf-8"><title>${escapeText(title)}</title>
<style>${styleSheet}</style><style>${DIALOG_STYLE}</style>
<body ${theme}>${body}<script>{(${installDialog})();${script}}</script>`;
}

/** Runs in the dialog, from its source text. */
function installDialog(): void {
  const scope = window as unknown as Record<string, (message: unknown, value?: unknown) => unknown>;
  const tell = (message: object) => scope.tellShell?.(JSON.stringify(message));
  const waiting = new Map<number, (value: unknown) => void>();
  const answer = (value?: unknown) => tell({ answer: value ?? null });
  Object.assign(window, {
    answer,
    ask: (question: unknown) =>
      new Promise((resolve) => {
        const id = waiting.size;
        waiting.set(id, resolve);
        tell({ id, question });
      }),
    replied: (id: number, value: unknown) => waiting.get(id)?.(value),
  });
  addEventListener('keydown', (event) => {
    const { key, keyCode, ctrlKey, metaKey } = event;
    if (key === 'Escape') answer();
    // Key codes tell the letter on a Russian keyboard, too.
    else if ((ctrlKey || metaKey) && !/[ACVX]/.test(String.fromCharCode(keyCode)))
      event.preventDefault();
    else if (/^F\d/.test(key)) event.preventDefault();
  });
  for (const name of ['contextmenu', 'dragover', 'drop']) {
    addEventListener(name, (event) => event.preventDefault());
  }
  addEventListener('load', () => {
    // The middle part scrolls: its own height says how much it holds.
    document.body.classList.add('measured');
    const parts = [...document.querySelectorAll('main, footer')];
    const height = parts.reduce((sum, part) => sum + part.scrollHeight, 1);
    document.body.classList.remove('measured');
    tell({ height: Math.min(height, screen.availHeight - 80) });
  });
}

export function escapeText(text: string): string {
  return text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
}
