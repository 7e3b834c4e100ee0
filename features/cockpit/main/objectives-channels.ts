// What the user wants to reach this week, month and quarter.

import { recordOf } from '#base/common/records.ts';
import { toIpcError } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { readText } from '#features/memory/main/files.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import {
  isObjectivesSectionId,
  isWritableFormat,
  OBJECTIVES_PATH,
  type ObjectivesFile,
  objectivesSections,
  parseObjectives,
  renderObjectives,
  withObjectivesSection,
} from '../common/objectives-file.ts';
import { withOthersLines } from '../common/sections.ts';
import { changeNote, NotChanged } from './section-file.ts';

/**
 * Both changing handlers go through the inner `change`, which is a function declaration and so can
 * be used above the place where it stands. Reading does not go through it and never creates the
 * note.
 */
export function registerObjectivesHandlers(vaultRoot: string): void {
  handleTyped('objectives:read', async () => {
    try {
      // A missing note is parsed as an empty text, so the page gets sections to show rather than
      // an error.
      const file = parseObjectives((await readText(vaultRoot, OBJECTIVES_PATH)) ?? '');
      const { format, title } = file;
      const writable = isWritableFormat(format);
      return { ok: true, format, writable, title, sections: objectivesSections(file) };
    } catch (error) {
      return { ok: false, reason: toIpcError(error, 'objectives').code };
    }
  });
  // `options` comes from the page unchecked: both texts and the section's name are tested before
  // the note is touched.
  handleRegisteredWrite('objectives:write', async (_event, options) => {
    const { section, content, before } = recordOf(options);
    if (typeof section !== 'string' || typeof content !== 'string') {
      return { ok: false, reason: 'invalid args' };
    }
    if (!isObjectivesSectionId(section)) {
      return { ok: false, reason: `unknown section: ${section}` };
    }
    return change((file) => {
      // Tested inside the callback, on the text about to be replaced, because the note may have
      // changed format since the page read it. The throw ends the update, and `changeNote` turns
      // its message into the reason.
      if (!isWritableFormat(file.format)) throw new NotChanged(`${file.format}-format`);
      // Only a caller that sends `before` has its text combined with the section as it now stands
      // in the note; without it, `content` goes in as it came.
      const typed =
        typeof before === 'string'
          ? withOthersLines(content, before, file.contents[section])
          : content;
      return withObjectivesSection(file, section, typed);
    });
  });
  handleRegisteredWrite('objectives:convert', () =>
    change((file) => {
      if (file.format !== 'legacy') throw new NotChanged(`not legacy (format: ${file.format})`);
      return renderObjectives(file);
    }),
  );

  // Parses the note's current text within the update, so `make` never works on an older reading. A
  // refusal or failure comes back as `changeNote` gave it; only success gains the path.
  async function change(make: (file: ObjectivesFile) => string) {
    const changed = await changeNote(vaultRoot, OBJECTIVES_PATH, (text) =>
      make(parseObjectives(text)),
    );
    return changed.ok ? { ok: true as const, path: OBJECTIVES_PATH } : changed;
  }
}
