// What a right-click offers for text: spelling, then cut, copy and paste.

import { isRecord } from '#base/common/records.ts';
import type { EditMenuPayload } from '#contract/channels/desktop.ts';
import type { EditCommand, MenuItem, TextTarget } from '#shell/types.ts';

/** More would be a list to search through. */
const MAX_SUGGESTIONS = 5;

/** Without `spelling`, which a page may leave out. */
const LABELS = ['cut', 'copy', 'paste', 'addToDictionary', 'noSuggestions'] as const;

export function isValidEditMenuPayload(value: unknown): value is EditMenuPayload {
  if (!isRecord(value) || !isRecord(value.labels)) return false;
  const { lang, labels } = value;
  return [lang, ...LABELS.map((name) => labels[name])].every(
    (text) => typeof text === 'string' && text.trim() !== '',
  );
}

/** None when there is nothing to offer. */
export function editMenuRows(target: TextTarget, labels: EditMenuPayload['labels']): MenuItem[] {
  const {
    isEditable,
    isSpellChecked,
    selectionText,
    misspelledWord = '',
    suggestions = [],
    can,
  } = target;
  const item = (id: EditCommand) => ({ id, label: labels[id], enabled: can[id] });
  const spelling: MenuItem[] = suggestions
    .slice(0, MAX_SUGGESTIONS)
    .map((word) => ({ id: `suggestion:${word}`, label: word }));
  if (spelling.length === 0) {
    spelling.push({ id: 'noSuggestions', label: labels.noSuggestions, enabled: false });
  }
  const groups: MenuItem[][] = [];
  if (isSpellChecked && labels.spelling) groups.push([{ id: 'spelling', label: labels.spelling }]);
  if (isEditable && misspelledWord.trim() !== '') {
    groups.push(spelling, [{ id: 'addToDictionary', label: labels.addToDictionary }]);
  }
  if (isEditable) groups.push([item('cut'), item('copy'), item('paste')]);
  else if (selectionText.trim() !== '') groups.push([item('copy')]);
  return groups.flatMap((group, at) =>
    at === 0 ? group : [{ id: 'separator', kind: 'separator' }, ...group],
  );
}
