// Tells of notes that others put into the vault while the application runs.

import { escapeHtml } from '#base/common/escape-html.ts';
import { UI_ICONS } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { isSelfWrite } from '#features/learning/page/objectives/self-writes.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import { NOTE_TOAST_STACK_MAX, removeToastStack, showNotice } from './stack.ts';

/**
 * Time until the notice starts to leave; leaveStack adds its own exit time on top.
 */
const NOTE_TOAST_MS = 3500;
const PULSE_MS = 900;

/** What a pulse changes of a note in the universe. */
interface PulsingMesh {
  scale: number;
  material: { emissiveIntensity: number };
}

export interface NewNoteOptions {
  /** The notes in the universe, read at each pulse. */
  meshes: ReadonlyMap<string, PulsingMesh>;
  /** Known already: nobody needs to hear of them. */
  initialPaths: Iterable<string>;
  resolveTitle?(path: string): string | undefined;
}

/**
 * Both ways in, the vault's changes and a direct pulse, share one set of seen paths, so a note
 * announced by one is passed over by the other.
 */
export interface NewNoteToasts {
  /** Announces a note, the first time only. */
  pulse(path: string): void;
  dispose(): void;
}

export function createNewNoteToasts(options: NewNoteOptions): NewNoteToasts {
  const { meshes, initialPaths, resolveTitle } = options;
  const seen = new Set(initialPaths);
  // The first change may hold what happened before anyone listened. Its paths all go into seen, so
  // the loop after it finds nothing to announce.
  let isFirst = true;
  const unsubscribe = onVaultChange(({ arrived }) => {
    if (isFirst) for (const path of arrived) seen.add(path);
    // At most three notes of one change are announced, as many as the stack holds. Of ten arrivals
    // the other seven are not marked as seen, and can still be announced if they arrive in a later
    // change.
    for (const path of arrived.slice(0, NOTE_TOAST_STACK_MAX)) pulse(path);
    isFirst = false;
  });
  return {
    pulse,
    dispose(): void {
      unsubscribe();
      removeToastStack();
    },
  };

  function pulse(path: string): void {
    if (seen.has(path)) return;
    // Marked before the checks below, so a note that gets no notice now, such as one written here,
    // gets none later either.
    seen.add(path);
    if (!isKivoBlindPath(path) && !isSelfWrite(path)) {
      // An empty title falls back to the file's base name too, hence || and not ??.
      const title = resolveTitle?.(path) || noteBaseName(path);
      showNotice(noteNotice(title, path), NOTE_TOAST_MS);
    }
    // Runs for notes without a notice as well: the glow depends only on whether the universe holds
    // the note.
    pulseNode(path);
  }

  /** The note swells and glows once. */
  function pulseNode(path: string): void {
    const mesh = meshes.get(path);
    if (!mesh) return;
    // The resting values that each frame is computed from. Since seen lets a path through once, no
    // second pulse can start from a note that is already swollen.
    const size = mesh.scale;
    const light = mesh.material.emissiveIntensity;
    const start = performance.now();
    requestAnimationFrame(function step() {
      // Looked up again at each frame, because the note can leave the map or get another mesh
      // meanwhile; when it is gone the animation ends.
      const current = meshes.get(path);
      if (!current) return;
      const t = (performance.now() - start) / PULSE_MS;
      // Half a sine wave: at 450 ms t is 0.5 and swell 1, so the note is 1.6 times its size and
      // 1.4 brighter. From t = 1 on swell is exactly 0, so the last frame restores the resting
      // values however late it comes.
      const swell = t < 1 ? Math.sin(Math.PI * t) : 0;
      current.scale = size * (1 + 0.6 * swell);
      current.material.emissiveIntensity = light + 1.4 * swell;
      if (t < 1) requestAnimationFrame(step);
    });
  }
}

/**
 * Without data-persistent, so trimToastStack may remove it. Title and path come from file names
 * and are escaped, the path after it was put into the translated sentence.
 */
function noteNotice(title: string, path: string): HTMLElement {
  return createElement(`
    <div class="nn-toast added">
      <span class="nn-toast-icon" aria-hidden="true">${UI_ICONS.spark}</span>
      <div class="nn-toast-title">${escapeHtml(title)}</div>
      <em class="nn-toast-meta">${escapeHtml(translate('newNote.toast.added', { path }))}</em>
    </div>`);
}
