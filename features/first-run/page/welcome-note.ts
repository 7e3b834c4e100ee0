// The first note of a new universe: it gives back what the interview heard.

import { translateIn } from '#base/page/i18n.ts';
import type { InterviewRequest } from '#contract/channels/universe.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { TextValues } from '#contract/texts/lookup.ts';
import type { InterviewPlan } from './plan/types.ts';

/** `name` as the universe got it. The main process puts the report of the import in its place. */
export function buildWelcomeNote(
  plan: InterviewPlan,
  name: string,
  language: Language,
): Required<NonNullable<InterviewRequest['welcome']>> {
  const say = (key: string, values?: TextValues) =>
    translateIn(language, `interview.welcome.${key}`, values);
  const { inbox, domains, freeText } = plan;
  const paragraphs = [
    `# ${say('title', { name })}`,
    say('intro', { inbox }),
    ...(domains.length > 0 ? [say('domains', { list: domains.join(', ') })] : []),
    ...(freeText ? [say('youWrote'), freeText.replace(/^/gm, '> ')] : []),
    ...(plan.import ? [`## ${say('importTitle')}`, '{{importReport}}'] : []),
    ...(plan.notes.length > 0 ? [say('models')] : []),
    ...(plan.starter ? [say('starter')] : []),
  ];
  return {
    path: `${inbox}/${say('file')}`,
    body: `${paragraphs.join('\n\n')}\n`,
    report: {
      files: say('reportFiles', { folder: plan.import?.folder }),
      others: say('reportOthers'),
      more: say('reportMore'),
      errors: say('reportErrors'),
      left: say('reportLeft'),
    },
  };
}
