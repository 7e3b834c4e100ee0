// A further thread for a first look at a vault. It loads in half the time of the vault's worker.

import { linkNotes } from '../graph/link.ts';
import { answerWith } from '../thread.ts';
import { readFacts } from './read-facts.ts';

const TASKS = { readFacts, linkNotes };

export type HelperTasks = typeof TASKS;

answerWith(TASKS);
