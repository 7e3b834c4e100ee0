// What can be done with a page or a script that is kept. The user hears how it went.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import type { InlineQuestion } from '#base/ui/inline-prompt.ts';
import { copyToClipboard } from '#features/rendering/page/copy.ts';
import { type Artifact, artifactPath, PAGE_SLUG_RE, slugifyPageName } from './artifacts.ts';
import type { CardMenuEntry } from './card-menu.ts';
import type { StudioShelf } from './shelf.ts';

export interface ArtifactActionsOptions {
  shelf: StudioShelf;
  /** Null when there is no answer. */
  askText(question: InlineQuestion): Promise<string | null>;
  onRenamed(from: string, to: string): void;
  onRemoved(slug: string): void;
}

export function createArtifactActions(options: ArtifactActionsOptions) {
  const { shelf, askText, onRenamed, onRemoved } = options;
  return { rename, exportArtifact, menuOf };

  /** Only pages can be renamed and deleted. */
  function menuOf(artifact: Artifact): CardMenuEntry[] {
    const entry = (id: string, run: () => unknown, isDangerous = false): CardMenuEntry => {
      return { id, label: translate(`kivoPages.${id}`), isDangerous, run };
    };
    const exporting = entry('export', () => exportArtifact(artifact));
    if (artifact.kind === 'code') return [exporting];
    const renaming = entry('rename', () => askNewName(artifact.id));
    return [renaming, exporting, entry('delete', () => remove(artifact), true)];
  }

  async function askNewName(slug: string): Promise<void> {
    const name = await askText({
      title: translate('kivoPages.renameTitle'),
      value: slug,
      placeholder: translate('kivoPages.slugPlaceholder'),
      okLabel: translate('kivoPages.rename'),
    });
    if (name !== null) await rename(slug, name);
  }

  async function rename(from: string, name: string): Promise<void> {
    const to = slugifyPageName(name);
    if (to === '' || to === from) return;
    if (!PAGE_SLUG_RE.test(to)) return complain('renameInvalid');
    const answer = await shelf.rename(from, to);
    if (answer.ok) onRenamed(from, to);
    else complain(answer.error === 'slug_taken' ? 'renameTaken' : 'renameFailed');
  }

  async function remove({ id, title }: Artifact): Promise<void> {
    const isSure = await askToConfirm({
      title: translate('kivoPages.deleteTitle'),
      body: translate('kivoPages.deleteBody', { name: title }),
      okLabel: translate('kivoPages.delete'),
    });
    if (!isSure) return;
    const { ok } = await shelf.remove(id);
    if (ok) onRemoved(id);
    else complain('deleteFailed');
  }

  /** Shows the file; where there is none to show, `text` or what is kept goes to the clipboard. */
  async function exportArtifact(artifact: Omit<Artifact, 'mtime'>, text?: string): Promise<void> {
    if ((await shelf.reveal(artifactPath(artifact))).ok) {
      eventBus.emit('toast:success', { message: translate('kivoPages.revealed') });
      return;
    }
    const copied = text ?? (await shelf.read(artifact));
    if (copied === undefined) complain('open.failed', { name: artifact.title });
    else await copy(copied);
  }
}

export async function copy(text: string): Promise<void> {
  if (await copyToClipboard(text)) {
    eventBus.emit('toast:success', { message: translate('kivoPages.copied') });
  } else eventBus.emit('toast:error', { message: translate('ui.copyFailed') });
}

function complain(failure: string, values?: Record<string, string>): void {
  eventBus.emit('toast:error', { message: translate(`kivoPages.${failure}`, values) });
}
