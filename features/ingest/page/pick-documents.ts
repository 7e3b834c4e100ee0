// Asks the user for files to import.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';

/** The chosen files; none when the user cancels. Those that cannot be taken are told one by one. */
export async function pickDocuments({
  extensions = ['.pdf', '.md', '.txt'],
}: {
  extensions?: readonly string[];
} = {}): Promise<File[]> {
  const pick = getOrvane()?.app?.pickDocuments;
  if (!pick) return pickFilesWithInput({ accept: extensions.join(',') });
  const picked = await pick({
    extensions: extensions.map((extension) => extension.replace(/^\./, '')),
    title: translate('document.pick.title'),
    buttonLabel: translate('document.pick.button'),
    filterName: translate('document.pick.filter'),
  }).catch((error) => console.error('[file-pick] le sélecteur du main a échoué', error));
  if (!picked) {
    eventBus.emit('toast:error', { message: translate('document.pick.failed') });
    return [];
  }
  for (const { name, reason } of picked.skipped) {
    const key = reason === 'too-big' ? 'document.pick.tooBig' : 'document.pick.unreadable';
    eventBus.emit('toast:error', { message: translate(key, { name, max: picked.maxMb }) });
  }
  return picked.files.map(({ name, data }) => new File([data], name));
}

/** The browser's own picker, for pages that run outside the application. */
function pickFilesWithInput({
  accept,
  multiple = true,
}: {
  accept?: string;
  multiple?: boolean;
} = {}): Promise<File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.hidden = true;
  input.multiple = multiple;
  if (accept) input.accept = accept;
  document.body.append(input);
  return new Promise((resolve) => {
    const settle = (files: File[]) => {
      input.remove();
      resolve(files);
    };
    input.addEventListener('change', () => settle([...(input.files ?? [])]), { once: true });
    input.addEventListener('cancel', () => settle([]), { once: true });
    try {
      if (input.showPicker) input.showPicker();
      else input.click();
    } catch (error) {
      console.error('[file-pick] sélecteur refusé (activation utilisateur absente ?)', error);
      settle([]);
    }
  });
}
