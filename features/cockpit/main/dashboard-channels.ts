// What the user wrote down on one day.

import { utcDateIso } from '#base/common/local-date.ts';
import { recordOf } from '#base/common/records.ts';
import { toIpcError } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { readText } from '#features/memory/main/files.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import {
  dashboardPath,
  isDashboardSectionId,
  parseDashboard,
  withDashboardSection,
} from '../common/dashboard-note.ts';
import { isValidDateKey } from '../common/metrics/days.ts';
import { changeNote } from './section-file.ts';

const INVALID_DATE = 'invalid date';

export function registerDashboardHandlers(vaultRoot: string): void {
  handleTyped('dashboard:read', async (_event, options) => {
    const date = recordOf(options).date ?? utcDateIso();
    if (!isValidDateKey(date)) return { date: String(date), sections: [], error: INVALID_DATE };
    try {
      const text = await readText(vaultRoot, dashboardPath(date));
      return { date, sections: parseDashboard(text ?? '') };
    } catch (error) {
      return { date, sections: [], error: toIpcError(error, 'dashboard').code };
    }
  });
  handleRegisteredWrite('dashboard:write', async (_event, options) => {
    const { id, content, date = utcDateIso() } = recordOf(options);
    if (typeof id !== 'string' || typeof content !== 'string') {
      return { ok: false, reason: 'invalid args' };
    }
    if (!isDashboardSectionId(id)) return { ok: false, reason: `unknown widget id: ${id}` };
    if (!isValidDateKey(date)) return { ok: false, reason: INVALID_DATE };
    const path = dashboardPath(date);
    const changed = await changeNote(vaultRoot, path, (text) =>
      withDashboardSection(text, date, { id, content }),
    );
    return changed.ok ? { ok: true, date, path } : changed;
  });
}
