// Says that an import was cut off with the application, and has it completed.

import { eventBus } from '#base/page/event-bus.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';

const NOTICE = { key: 'cut-import', duration: 0 };

/** Never rejects. */
export async function finishCutImport(): Promise<void> {
  const { finishImport, leaveImport, onImportProgress } = getOrvane()?.universe ?? {};
  if (!finishImport) return;
  const context = buildWriteContext('user', 'onboarding-interview', ['.']);
  const message = translate('cutImport.title');
  const stopListening = onImportProgress?.((progress) => {
    const [done, total] = [progress.done, progress.total].map((n) =>
      n.toLocaleString(currentLocale()),
    );
    const sub = translate('cutImport.running', { done: done!, total: total! });
    eventBus.emit('toast:info', { ...NOTICE, message, sub });
  });
  try {
    const found = await finishImport(context);
    if (!found) return;
    const { source } = found;
    if (!found.ok && found.code === 'disk-full') {
      const label = translate('cutImport.goOn');
      const onClick = () => void finishCutImport();
      const sub = translate('cutImport.full', { source });
      eventBus.emit('toast:warn', { ...NOTICE, message, sub, action: { label, onClick } });
    } else if (!found.ok) {
      const label = translate('cutImport.leave');
      const onClick = () => void leaveImport?.(context);
      const sub = translate('cutImport.lost', { source });
      eventBus.emit('toast:warn', { ...NOTICE, message, sub, action: { label, onClick } });
    } else if (found.importErrors > 0) {
      const sub = translate('interview.welcome.reportErrors', { n: found.importErrors });
      eventBus.emit('toast:warn', { ...NOTICE, message, sub });
    } else {
      const sub = translatePlural('cutImport.done.sub', found.imported, { source });
      eventBus.emit('toast:success', { ...NOTICE, message: translate('cutImport.done'), sub });
    }
  } catch (error) {
    eventBus.emit('toast:error', { ...NOTICE, message, sub: ipcErrorMessage(error) });
  } finally {
    stopListening?.();
  }
}
