// Begins a note of the kind that a card shows, to be written at once.

import { localDateIso } from '#base/common/local-date.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildDecisionNote, decisionsFolderName } from '#vault/common/decision-notes.ts';
import type { NoteKind } from '#vault/common/header/kinds.ts';
import type { FolderRole } from '#vault/common/structure/roles.ts';
import { getVaultStructure, inboxFolder } from '#vault/page/structure.ts';
import { placeOfNewNote, textFromModel } from '../../../common/modules/new-note.ts';
import type { HubOptions } from '../../options.ts';
import { ctaButton } from '../kit/markup.ts';

const KINDS = {
  decisions: 'decision',
  projects: 'project',
  ideas: 'idea',
  drafts: 'draft',
  questions: 'question',
  theses: 'thesis',
  journal: 'journal',
} as const satisfies Partial<Record<FolderRole, NoteKind>>;

export type BegunModule = keyof typeof KINDS;

/** Nothing for the cards of notes that nobody begins by hand. */
export function beginButton(module: string, { beginNote }: HubOptions): string {
  if (!Object.hasOwn(KINDS, module)) return '';
  return ctaButton(translate(`dashmod.${module}.new`), 'new', beginNote);
}

let isBeginning = false;

/** A second click on the way makes no second note. */
export async function beginNote(module: BegunModule, host: HubOptions): Promise<void> {
  if (isBeginning) return;
  isBeginning = true;
  try {
    const { vault } = getOrvane() ?? {};
    const folders = (await vault?.folders?.().catch(() => [])) ?? [];
    const notes = host.nodes.map(({ id }) => id);
    const { folder, model } = placeOfNewNote(module, folders, notes);
    const now = new Date();
    const title =
      module === 'journal' ? localDateIso(now) : translate(`dashmod.${module}.untitled`);
    if (module === 'decisions') {
      const lang = currentLanguage();
      const text = buildDecisionNote({ now, lang });
      await host.beginNote?.({ title, folder: folder ?? decisionsFolderName(lang), text });
      return;
    }
    const copied = model && (await vault?.readSafe?.(model).catch(() => null));
    await host.beginNote?.({
      title,
      folder: folder ?? inboxFolder(await getVaultStructure()),
      text: copied ? textFromModel(copied) : `---\ntype: ${KINDS[module]}\n---\n`,
    });
  } finally {
    isBeginning = false;
  }
}
