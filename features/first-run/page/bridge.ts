// The interview joined to the main process: what the bridge has no member for, it does not offer.

import { currentLanguage } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { checkUniverseName } from '#features/universes/page/switch.ts';
import { InterviewError } from './answers.ts';
import {
  createUniverseFromInterview,
  findFreeName,
  finishOnboardingHandoff,
  type Refused,
} from './build.ts';
import { openFirstRunDemo } from './first-run-demo.ts';
import type { InterviewOptions } from './interview/options.ts';
import { createOnboardingInterview } from './interview/shell.ts';
import { suggestionClient, suggestPlanAdditions } from './plan/suggestion.ts';

export function createBridgedInterview(
  more: Pick<InterviewOptions, 'universesDir' | 'onCancel' | 'beginAt'>,
) {
  const { universe, vault, hostedAi } = getOrvane() ?? {};
  const { openDemo, pickImportFolder, inspectImportFolder, onImportProgress } = universe ?? {};
  const { getState, setConsent } = hostedAi ?? {};
  return createOnboardingInterview({
    ...more,
    language: currentLanguage(),
    onCreate: async (plan, answers) => accepted(await createUniverseFromInterview(plan, answers)),
    onOpen: async (root) => void accepted(await finishOnboardingHandoff(root)),
    suggest: (text, plan, answers) =>
      suggestPlanAdditions(text, plan, answers.language, suggestionClient(answers)),
    ...(openDemo && {
      onExploreDemo: async (language) => void accepted(await openFirstRunDemo(language)),
    }),
    ...(vault?.universeCandidate && {
      checkName: checkUniverseName,
      async freeName(wanted) {
        const candidate = await findFreeName(wanted);
        return candidate?.ok ? candidate.name : wanted;
      },
    }),
    ...(pickImportFolder && {
      pickImportFolder: (lang) => pickImportFolder({ lang }),
    }),
    ...(inspectImportFolder && { inspectImportFolder }),
    ...(onImportProgress && {
      onCopied: (listen) => onImportProgress(({ done, total }) => listen(done / total)),
    }),
    ...(getState && { readHostedAi: async () => (await getState()).consent }),
    ...(setConsent && { setHostedAi: async (consent) => void (await setConsent(consent)) }),
  });
}

function accepted<Answer extends { ok: true }>(answer: Answer | Refused): Answer {
  if (!answer.ok) throw new InterviewError(answer.code);
  return answer;
}
