// A further thread for a first look at a vault. It loads in half the time of the vault's worker.

import { answerWith } from '#base/main/thread.ts';
import { linkNotes } from '#features/graph/main/link.ts';
import { readFacts } from '../catalogue/read-facts.ts';

const TASKS = { readFacts, linkNotes };

export type HelperTasks = typeof TASKS;

answerWith(TASKS);
