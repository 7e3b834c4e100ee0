// The first steps in a new universe, and how one tells that each is done.

import { recordOf } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { isSourceSheet } from '#vault/common/structure/library.ts';

export const SETUP_STEPS = ['vault', 'document', 'kivo', 'resurface'] as const;

export type SetupStep = (typeof SETUP_STEPS)[number];

export interface SetupProgress {
  done: Readonly<Record<SetupStep, boolean>>;
  count: number;
  /** The first that is left; undefined once all are done. */
  next: SetupStep | undefined;
}

/** What cannot be told is not done. `notes` are those that the page knows. */
export async function readSetupProgress(notes: readonly { id: string }[]): Promise<SetupProgress> {
  const signs: Record<SetupStep, () => Promise<boolean> | boolean> = {
    async vault() {
      if (readStoredString('ONBOARDING_COMPLETED') === '1') return true;
      const settings = await getOrvane()?.settings?.read?.();
      return Boolean(recordOf(recordOf(settings).data).vaultPath);
    },
    document: () => notes.some(({ id }) => isSourceSheet(id)),
    async kivo() {
      const answer = await getOrvane()?.kivoChats?.list?.();
      return answer?.ok === true && answer.chats.length > 0;
    },
    resurface: () => Number(readStoredString('RESURFACE_LAST_SHOWN', '0')) > 0,
  };
  const found = await Promise.all(
    SETUP_STEPS.map(async (step) => {
      try {
        return [step, await signs[step]()] as const;
      } catch {
        return [step, false] as const;
      }
    }),
  );
  const done = Object.fromEntries(found) as Record<SetupStep, boolean>;
  return {
    done,
    count: SETUP_STEPS.filter((step) => done[step]).length,
    next: SETUP_STEPS.find((step) => !done[step]),
  };
}
