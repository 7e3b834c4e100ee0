// Names that a plan gives by itself, and folders that it never makes.

import { sanitizeUniverseName } from '#base/common/universe-id.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { nameOnDisk } from '#vault/common/paths/entries.ts';
import { folderRoleOf } from '#vault/common/structure/roles.ts';
import type { InterviewAnswers, InterviewDomain, InterviewGoal } from '../answers.ts';
import { pickLanguage } from './families.ts';
import { stripNumber } from './numbering.ts';
import { DEFAULT_UNIVERSE_NAMES, DOMAIN_NAMES } from './tables.ts';

function defaultUniverseName(goal: InterviewGoal, language: string): string {
  return pickLanguage(DEFAULT_UNIVERSE_NAMES[goal], language);
}

/** What was typed, as a folder can bear it; the goal's own name when nothing usable was typed. */
export function universeNameInUse(
  { universeName, goal, language: own }: InterviewAnswers,
  language: string = own,
): string {
  const name = nameOnDisk(sanitizeUniverseName(universeName), getOrvane()?.app?.platform);
  return name || defaultUniverseName(goal, language);
}

/** The chosen domains that have a name of their own. */
export function realDomains(domains: readonly InterviewDomain[]): InterviewDomain[] {
  return domains.filter((domain) => domain !== 'other');
}

export function localizedDomainNames(
  domains: readonly InterviewDomain[],
  language: string,
): string[] {
  return realDomains(domains).map((domain) => pickLanguage(DOMAIN_NAMES[domain], language));
}

const MANAGED_ROLES = ['flashcards', 'revisions', 'templates', 'attachments', 'index'];
const MANAGED_NAMES =
  /^(?:daily|quotidien|diarios?|à-réviser|maîtrisé|to-review|mastered|por-revisar|dominado|flashcards?|tarjetas)$/i;

/** True for folders that other features make and look after. */
export function isExcludedFolder(name: string): boolean {
  return MANAGED_ROLES.includes(folderRoleOf(name) ?? '') || MANAGED_NAMES.test(stripNumber(name));
}
