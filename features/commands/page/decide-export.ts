// The decisions that Orvane took for its user, as a file that they can look at and pass on.

import { type DecisionRecord, decisionModes } from '#base/common/decisions.ts';
import { iconHtml } from '#base/common/icons.ts';
import { readDecisionJournal } from '#base/page/decision-journal.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import type { CommandProvider } from './providers.ts';

const EXPORTS = '.orvane/exports';

export function decideExportProvider(exportJournal = exportDecisionJournal): CommandProvider {
  async function run(): Promise<void> {
    const written = await exportJournal();
    if (!written) {
      eventBus.emit('toast:error', { message: translate('cmdk.decideExport.failed') });
      return;
    }
    const { count: n, path } = written;
    eventBus.emit('toast:success', { message: translate('cmdk.decideExport.done', { n, path }) });
  }

  return {
    id: 'decide-export',
    list: () => [
      {
        id: 'a:decide-export',
        title: translate('cmdk.decideExport.title'),
        category: 'Système',
        icon: iconHtml('chart'),
        keywords: 'export journal decisions decide rapport report automatisation fantome shadow',
        writes: true,
        run,
      },
    ],
  };
}

/** Where it is and what it holds; null when it could not be written. */
async function exportDecisionJournal(): Promise<{ path: string; count: number } | null> {
  const { vault, settings } = getOrvane() ?? {};
  if (!vault?.writeNote) return null;
  const exportedAt = new Date().toISOString();
  const path = `${EXPORTS}/decisions-${exportedAt.slice(0, 19).replace(/[T:]/g, '-')}.json`;
  const modes = decisionModes(await settings?.read?.().catch(() => null));
  const decisions = readDecisionJournal().map(withoutText);
  const file = { v: 1, kind: 'orvane-decisions', exportedAt, modes, decisions };
  const context = buildWriteContext('user', 'decide-export', [path], { confirmed: true });
  try {
    await vault.writeNote(path, JSON.stringify(file, null, 2), context);
  } catch (error) {
    console.warn('[decide] export du journal en échec', error);
    return null;
  }
  await vault.reveal?.(path).catch(() => {}); // the file is there all the same
  return { path, count: decisions.length };
}

/** What the user wrote stays in their vault. */
function withoutText(record: DecisionRecord): DecisionRecord {
  if (!record.meta || !('text' in record.meta)) return record;
  const { text, ...meta } = record.meta;
  return { ...record, meta };
}
