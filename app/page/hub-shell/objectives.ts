// The objectives of the day: made once the vault has enough to draw on, ticked off by what the user
// writes.

import { escapeHtml } from '#base/common/escape-html.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { isDemoUniverse } from '#vault/page/demo-status.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { isStarterOrTemplatePath, showNotice } from './factories.ts';
import type { Shell } from './shell.ts';

const START_DELAY_MS = 1500;
/** Notes of the user's own, fewer than which give no objectives. */
const LEAST_NOTES = 20;

export interface ObjectivesOptions {
  getManifest(): NoteIndexManifest | null;
  /** Answers what unsubscribes. */
  onIndexUpdated(listener: () => void): () => void;
  generate(): void;
}

/** Decides as soon as the notes are indexed, once. Answers what stops the waiting. */
export function startObjectivesAutoGenerate({
  getManifest,
  onIndexUpdated,
  generate,
}: ObjectivesOptions): () => void {
  let isDecided = false;
  const unsubscribe = onIndexUpdated(decide);
  decide();
  return stop;

  function decide(): void {
    const manifest = getManifest();
    if (isDecided || !manifest) return;
    stop();
    const own = Object.values(manifest.entries).filter(
      ({ path, role, origin }) =>
        role === 'thought' && origin !== 'ai' && !isStarterOrTemplatePath(path),
    );
    if (own.length >= LEAST_NOTES) generate();
  }

  function stop(): void {
    isDecided = true;
    unsubscribe();
  }
}

export function followObjectives(shell: Shell): void {
  const { dailyObj } = shell.daily;
  void isDemoUniverse().then((isDemo) => {
    if (isDemo) return;
    setTimeout(() => {
      startObjectivesAutoGenerate({
        getManifest: getNoteIndexManifest,
        onIndexUpdated: (listener) => eventBus.on('provenance:updated', listener),
        generate: () => void generateObjectives(shell),
      });
    }, START_DELAY_MS);
  });
  getOrvane()?.vault?.onChanged?.(({ paths }) => {
    for (const { text, doneNote } of dailyObj.detectCompletions(paths ?? [])) {
      console.info(`[daily-objectives] ✓ "${text}" auto-complété par ${doneNote}`);
      showNotice(doneToast(text, doneNote), 4500);
    }
    shell.sessionPill.refresh();
  });
}

async function generateObjectives({ daily, sessionPill }: Shell): Promise<void> {
  try {
    const today = await daily.dailyObj.getToday();
    if (!today) return;
    sessionPill.refresh();
    const { objectives, date } = today;
    console.info(`[daily-objectives] ${objectives.length} objectifs générés pour ${date}`);
  } catch (error) {
    console.error('[daily-objectives] generation unavailable', error);
    showNotice(errorToast(translate('dailyObj.unavailable')), 8000);
  }
}

function errorToast(message: string): HTMLElement {
  return createElement(`
    <div class="nn-toast obj-err">
      <span class="nn-toast-icon" aria-hidden="true">!</span>
      <div class="nn-toast-title" data-i18n="dailyObj.errorTitle"></div>
      <div class="nn-toast-meta">${escapeHtml(message)}</div>
    </div>`);
}

function doneToast(text: string, path: string): HTMLElement {
  const title = text.length > 80 ? `${text.slice(0, 77)}…` : text;
  return createElement(`
    <div class="nn-toast obj-done">
      <span class="nn-toast-icon" aria-hidden="true">✓</span>
      <div class="nn-toast-title">${escapeHtml(title)}</div>
      <div class="nn-toast-meta">${escapeHtml(translate('dailyObj.doneMeta', { path }))}</div>
    </div>`);
}
