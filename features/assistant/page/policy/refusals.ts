// Answers that say "it is not in your vault".

import { foldForMatch } from '#base/common/prose/fold.ts';

const REFUSAL = new RegExp(
  `\\b(?:${[
    'pas dans (?:ton|votre|le) (?:vault|coffre|univers)',
    '(?:ton|votre) (?:vault|coffre|univers) ne (?:contient|mentionne|parle)',
    '(?:tes|vos|les) notes ne (?:contiennent|mentionnent|parlent|disent|couvrent)',
    'aucune (?:de (?:tes|vos) )?notes? (?:ne|sur|matchant|correspond)',
    'rien (?:dans|sur) (?:ton|votre) (?:vault|coffre|univers)',
    'extraits (?:fournis )?ne (?:contiennent|mentionnent)',
    'aucune note ne (?:dit|tranche|repond|decide)',
    'ce que je ne (?:peux|sais) pas te (?:donner|dire)',
    'not in your (?:vault|notes)',
    "your (?:vault|notes) (?:do not|don't|does not|doesn't) (?:contain|mention|cover|say)",
    'no notes? (?:about|on|matching|in your)',
    'nothing in your vault',
    "excerpts (?:do not|don't) (?:contain|mention)",
    'your universe has no notes',
    'no (?:cited )?note (?:says|makes|decides|answers|tells)',
    "what i (?:can't|cant|cannot) give you",
    'no (?:esta|aparece|figura) en tu (?:vault|boveda)',
    'no (?:esta|aparece|figura) en tus notas',
    'tus notas no (?:contienen|mencionan|hablan)',
    'ninguna (?:de tus )?notas? (?:sobre|que|coincide)',
    'nada en tu (?:vault|boveda)',
    'extractos no (?:contienen|mencionan)',
    'ninguna nota (?:dice|decide|responde)',
    'lo que no puedo (?:darte|decirte)',
  ].join('|')})\\b`,
);

export function isVaultRefusal(text: string): boolean {
  return REFUSAL.test(foldForMatch(text));
}
