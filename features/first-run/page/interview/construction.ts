// Makes the universe while its folders are drawn one by one, and opens it; or opens the demo.

import { prefersStillness } from '#base/page/motion.ts';
import { INTERVIEW_ERROR_KEYS, InterviewError } from '../answers.ts';
import { treeLines } from '../screens/build.ts';
import { creationFailed } from './flow.ts';
import type { Interview } from './options.ts';
import { answersOf, planOf } from './state.ts';

const LINE_MS = 80;

export async function buildUniverse(interview: Interview): Promise<void> {
  const { options, signal, state } = interview;
  const plan = planOf(state);
  const start = { createError: null, openError: null, drawnLines: 0, copied: 0 };
  interview.update({ ...start, isBusy: true, phase: 'run' });
  const drawing = drawTree(interview);
  const unsubscribe = options.onCopied?.((copied) => interview.update({ copied }));
  try {
    if (!options.onCreate) throw new InterviewError('unavailable');
    const { root, loss = null } = await options.onCreate(plan, answersOf(state));
    await drawing;
    if (signal.aborted) return;
    interview.update({ isBusy: false, phase: 'done', createdRoot: root, loss });
  } catch (error) {
    if (signal.aborted) return;
    const code = codeOf(error);
    const reason = INTERVIEW_ERROR_KEYS.get(code) ?? 'interview.error.failed';
    interview.update(creationFailed(interview.state, code, reason));
  } finally {
    unsubscribe?.();
  }
}

export async function handOff(interview: Interview): Promise<void> {
  const { options, signal, state } = interview;
  interview.update({ isBusy: true, openError: null });
  try {
    if (!options.onOpen) throw new InterviewError('unavailable');
    await options.onOpen(state.createdRoot);
    if (!signal.aborted) interview.close();
  } catch (error) {
    if (signal.aborted) return;
    const openError = INTERVIEW_ERROR_KEYS.get(codeOf(error)) ?? 'interview.error.handoff';
    interview.update({ isBusy: false, openError });
  }
}

export async function exploreDemo(interview: Interview): Promise<void> {
  const { options, signal, state } = interview;
  if (state.isBusy || !options.onExploreDemo) return;
  interview.update({ isBusy: true, isDemoOpening: true, demoError: null });
  try {
    await options.onExploreDemo(state.answers.language);
    if (!signal.aborted) interview.close();
  } catch (error) {
    if (signal.aborted) return;
    const isLater = codeOf(error) === 'restart-required';
    const demoError = isLater ? 'vaultSwitch.restart' : 'onboarding.exploreDemoError';
    interview.update({ isBusy: false, isDemoOpening: false, demoError });
  }
}

async function drawTree(interview: Interview): Promise<void> {
  const { dom, signal } = interview;
  const count = treeLines(interview.state).length;
  for (let drawn = prefersStillness() ? count : 1; drawn <= count; drawn++) {
    if (signal.aborted || interview.state.phase !== 'run') return;
    interview.update({ drawnLines: drawn });
    const tree = dom.querySelector('[data-slot="build-tree"]')!;
    tree.scrollTop = tree.scrollHeight;
    if (drawn < count) await new Promise((resolve) => setTimeout(resolve, LINE_MS));
  }
}

function codeOf(error: unknown): string {
  return error instanceof InterviewError ? error.code : 'failed';
}
