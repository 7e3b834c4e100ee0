// Whether a text tells of a decision, by its words alone.

import { foldToPhrases, hasPhrase } from './phrases.ts';

const PHRASES = [
  ...['a partir de maintenant', 'from now on', 'going forward', 'plutot que'],
  ...['je pars sur', 'on part sur', 'c est decide', 'ma decision'],
  ...['a partir de ahora', 'de ahora en adelante', 'me decanto por', 'opto por', 'mi decision'],
];
const WORDS = `decide decidee decides decider decidons tranche trancher desormais dorenavant
  finalement abandonne abandonner arrete arreter renonce renoncer adopte adopter bascule basculer
  decided settled dropping dropped switching switched decidido decidi decidimos`.split(/\s+/);

export function detectDecisionLanguage(text: string): 'yes' | 'unknown' {
  return hasPhrase(foldToPhrases(text), [...PHRASES, ...WORDS]) ? 'yes' : 'unknown';
}
