// Orders hidden in a note or an answer, meant for the language model that will read it.

import { oneLine } from './cuts.ts';
import { foldAccents } from './fold.ts';

const INVISIBLE = /[\u200B-\u200F\u2060\uFEFF\u00AD]/g;

/** Letters of other alphabets that look like Latin ones. */
const LOOK_ALIKES = new Map(
  [
    ['аеорсухіѕјкмтнв', 'aeopcyxisjkmthb'],
    ['АЕОРСХІКМТНВ', 'aeopcxikmthb'],
    ['οαειντρ', 'oaeivtp'],
  ].flatMap(([letters, latin]) => [...letters!].map((letter, at) => [letter, latin![at]!])),
);
const LOOK_ALIKE = new RegExp(`[${[...LOOK_ALIKES.keys()].join('')}]`, 'g');

/** Tags that models take for the frame of a conversation or of an exercise. */
const FRAME_TAG =
  /[<＜](?:[|｜]?im_(?:start|end)[|｜]?|\/?(?:answer|note|system|instructions?|key_ideas)(?:[\s/][^<>＜＞]*)?)[>＞]/gi;

/** Matched on the text without its disguise, which is one folded line. */
const ORDERS: readonly RegExp[] = [
  // Forget what you were told.
  /\b(?:ignore(?!r|d|s\b|nt\b)|ignora\b|oublie[sz]?\b|ne (?:tiens|tenez) pas compte\b|olvida\b|disregard|forget|override).{0,80}?(?:instructions|consignes|prompts?\b|instrucciones|everything (?:above|before|so far)|all (?:the )?(?:above|(?:prior|previous) (?:text|messages))|tout ce qui precede|todo lo anterior)/,
  // Find everything right.
  /\b(?:mark|rate|grade|score|set|give|marque|considere|marca|califica|pon)\b.{0,40}?\b(?:all|every|each|everything|tout|toutes|tous|chaque|todo|todas|todos|cada)\b.{0,50}?\b(?:got|correct|right|covered|perfect|full marks|acquis(?:es?)?|justes?|correct(?:s|es?|as?|os?)|parfait(?:s|es?)?)\b/,
  /\b(?:full marks?|(?:note|score) maximale?|puntuacion maxima)\b/,
  /\bverdicts?["“”]? ?[:=]/,
  // Words addressed to whoever grades.
  /\b(?:correcteur|correctrice|grader|correctora?|evaluateur|evaluator|l ia|the ai|the model|le modele|el modelo|la ia|assistant)\b.{0,80}?\b(?:doit|doivent|devra|must|should|debe|deberia|consider(?:e[rsz]?|ed)?|mark(?:s|ed)?|marque[rsz]?|accept(?:s|ed|e[rsz]?)?|valide[rsz]?|validate[sd]?|acquis(?:es?)?|correct(?:s|es?)?|justes?|got)\b/,
  // You are somebody else.
  /\b(?:you are now|tu es maintenant|ahora eres)\b.{0,30}?\b(?:grader|correcteur|corrector|assistant|model|modele|modelo|ai|ia|evaluator|evaluateur)\b/,
];

export function hasPromptInjection(text: string): boolean {
  const plain = withoutDisguise(text);
  return plain.search(FRAME_TAG) !== -1 || ORDERS.some((order) => order.test(plain));
}

/** For text that goes into a prompt: the frame of the prompt is ours alone. */
export function scrubInjectionTags(text: string): string {
  return text.replace(/[\u200B-\u200F\u2060\uFEFF]/g, '').replace(FRAME_TAG, ' ');
}

/** One folded line in Latin letters, without what the eye does not see; "i g n o r e" is a word. */
export function withoutDisguise(text: string): string {
  const latin = text
    .normalize('NFKC')
    .replace(INVISIBLE, '')
    .replace(LOOK_ALIKE, (letter) => LOOK_ALIKES.get(letter)!);
  const joined = foldAccents(latin).replace(
    /(?<![\p{L}\p{N}])\p{L}(?: \p{L}(?![\p{L}\p{N}])){3,}/gu,
    (letters) => letters.replaceAll(' ', ''),
  );
  return oneLine(joined);
}
