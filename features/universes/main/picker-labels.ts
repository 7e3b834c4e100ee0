// The words of native folder dialogs, in a language that a page may hint at.

import { recordOf } from '#base/common/records.ts';
import { appConsentLang } from '#base/main/consent/ask.ts';
import { COMMON_TEXTS } from '#base/texts/common.ts';
import { LANGUAGES, type Language } from '#contract/texts/languages.ts';
import { textIn } from '#contract/texts/lookup.ts';
import type { FilePicker } from '#shell/types.ts';
import { PICKER_TEXTS } from '../texts/pickers.ts';

export type PickerId = 'standalone' | 'parent' | 'secondary' | 'import';

/** Any other text that a page sends is passed over: a disguised dialog must not win a click. */
export function pickerLabels(
  id: PickerId,
  sent: unknown,
  fallback = appConsentLang(),
): Required<Pick<FilePicker, 'title' | 'buttonLabel' | 'cancelLabel' | 'message'>> {
  const language = pickerLangHint(sent) ?? fallback;
  return {
    title: textIn(language, PICKER_TEXTS, `picker.${id}.title`),
    buttonLabel: textIn(language, PICKER_TEXTS, `picker.${id}.button`),
    cancelLabel: textIn(language, COMMON_TEXTS, 'common.cancel'),
    message: textIn(language, PICKER_TEXTS, `picker.${id}.message`),
  };
}

function pickerLangHint(sent: unknown): Language | null {
  return LANGUAGES.find((language) => language === recordOf(sent).lang) ?? null;
}
