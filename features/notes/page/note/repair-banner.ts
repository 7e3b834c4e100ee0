// Says that a note's header is damaged, repairs it, and takes the repair back.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import type { WrittenNote } from '#contract/channels/vault.ts';
import { isFrontmatterDamaged, repairFrontmatter } from '#vault/common/header/frontmatter.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import {
  buildWriteContext,
  REPAIR_FRONTMATTER_REASON,
} from '#vault/common/registry/write-context.ts';

type VaultIo = NonNullable<PageBridge['vault']>;

export interface RepairBannerHost {
  io(): VaultIo | null | undefined;
  /** Writes what was typed. */
  flush(): Promise<unknown>;
  /** Reads the note again if it is still shown. */
  reload(path: string): Promise<unknown>;
  onError?(message: string): void;
}

type BannerState =
  | { kind: 'hidden' }
  | { kind: 'damaged'; path: string }
  | { kind: 'repaired'; path: string; actionId: string | undefined; onSave: boolean };

const BACKUP_FOLDER = '.orvane/backups';
const REPAIR_TOOL = 'frontmatter-repair';

export function createFrontmatterRepairBanner(host: RepairBannerHost) {
  const dom = createElement(
    '<div class="fm-repair" role="status" data-state="hidden" hidden></div>',
  );
  let state: BannerState = { kind: 'hidden' };
  let isBusy = false;

  dom.addEventListener('click', (event) => {
    event.stopPropagation();
    if ((event.target as Element).closest('.fm-repair-btn')) void act();
  });

  return {
    /** Looks at the note that is shown now, and takes its place in `container`. */
    attach(
      container: HTMLElement,
      path: string | null,
      markdown: string,
      before: Element | null = null,
    ): void {
      if (path && isFrontmatterDamaged(markdown)) show({ kind: 'damaged', path });
      else if (state.kind !== 'repaired' || state.path !== path) show({ kind: 'hidden' });
      if (state.kind === 'hidden') return;
      container.insertBefore(dom, before?.parentNode === container ? before : container.firstChild);
    },
    /** A save has mended the header on its way. */
    showRepairedOnSave(path: string, actionId: string | undefined): void {
      show({ kind: 'repaired', path, actionId, onSave: true });
    },
    noteSaved(path: string): void {
      if (state.kind === 'repaired' && state.path === path) show({ kind: 'hidden' });
    },
    destroy: () => dom.remove(),
  };

  async function act(): Promise<void> {
    const io = host.io();
    if (isBusy || !io || state.kind === 'hidden') return;
    const { path } = state;
    isBusy = true;
    dom.dataset.busy = '1';
    try {
      if (state.kind === 'damaged') {
        await host.flush();
        const repair = await repairNoteWithBackup(path, io);
        show(
          repair
            ? { kind: 'repaired', path, actionId: repair.actionId, onSave: false }
            : { kind: 'hidden' },
        );
      } else {
        const context = buildWriteContext('user', 'undo', [path], { confirmed: true });
        await io.undoWrite?.(state.actionId ?? '', context);
        show({ kind: 'hidden' });
      }
      await host.reload(path);
    } catch (error) {
      const message = ipcErrorMessage(error);
      host.onError?.(translate('editor.frontmatter.repairFailed', { message }));
    } finally {
      isBusy = false;
      delete dom.dataset.busy;
    }
  }

  function show(next: BannerState): void {
    state = next;
    dom.dataset.state = state.kind;
    dom.hidden = state.kind === 'hidden';
    if (state.kind === 'hidden') {
      dom.replaceChildren();
      dom.remove();
    } else if (state.kind === 'damaged') {
      draw('editor.frontmatter.damaged', 'editor.frontmatter.repair');
    } else {
      const text = state.onSave ? 'repairedOnSave' : 'repaired';
      draw(`editor.frontmatter.${text}`, state.actionId && 'editor.frontmatter.undo');
    }
  }

  function draw(textKey: string, buttonKey: string | undefined): void {
    const text = createElement(`<span class="fm-repair-text" data-i18n="${textKey}"></span>`);
    dom.replaceChildren(text);
    if (!buttonKey) return;
    dom.append(
      createElement(
        `<button type="button" class="fm-repair-btn btn-secondary btn-sm" data-i18n="${buttonKey}"></button>`,
      ),
    );
  }
}

/** Null when there is nothing to repair any more. */
async function repairNoteWithBackup(path: string, vault: VaultIo, now = new Date()) {
  const { readNote, writeNote } = vault;
  if (!readNote || !writeNote) return null;
  const text = await readNote(path);
  const repaired = repairFrontmatter(text);
  if (!repaired) return null;
  const backup = `${BACKUP_FOLDER}/${stampOf(now)}-${baseName(path) || 'note.md'}`;
  await writeNote(backup, text, buildWriteContext('user', REPAIR_TOOL, [backup]));
  const context = buildWriteContext('user', REPAIR_TOOL, [path], {
    reason: REPAIR_FRONTMATTER_REASON,
  });
  const written: Partial<WrittenNote> = await writeNote(path, repaired.text, context, {
    expectedContent: text,
  });
  return { actionId: written.actionId, backup, content: written.content ?? repaired.text };
}

/** Such as "20260321-090507", in the user's time. */
function stampOf(time: Date): string {
  const digits = (...numbers: number[]) =>
    numbers.map((number) => String(number).padStart(2, '0')).join('');
  const date = digits(time.getFullYear(), time.getMonth() + 1, time.getDate());
  return `${date}-${digits(time.getHours(), time.getMinutes(), time.getSeconds())}`;
}
