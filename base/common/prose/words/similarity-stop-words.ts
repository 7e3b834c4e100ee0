// Words in French, English and Spanish that say nothing of what two notes have in common.

import { wordSet } from '../word-lists.ts';

export const SIMILARITY_STOP_WORDS = wordSet(`
  the and for are but not you your yours with this that these those from into onto have has had
  was were been being will would could should shall may might must can what when where which while
  who whom whose why how than then there their theirs they them its our ours out over under about
  above after before again also just only very such some most more much many other others each
  every both any all none nor too here does did doing done because until upon like even ever never
  make makes made one ones two own same isn aren wasn weren don doesn didn won wouldn les des une
  dans pour par sur avec sans sous entre vers chez mais donc car que qui quoi dont est sont ont
  avait avaient etre avoir fait faire font plus moins tres tout tous toute toutes cette ces ceci
  cela celui celle ceux celles leur leurs nous vous elle elles ils lui aux ainsi alors aussi comme
  comment quand quel quelle quels quelles meme memes peut peuvent doit doivent sera seront etait
  deja encore jamais toujours rien chaque autre autres son ses notre nos votre vos pas non oui los
  las del por para con sin sobre hacia pero porque como cuando donde quien cual cuales este esta
  estos estas ese esa esos esas aquel sus nuestro nuestra ser estar han hay fue era muy mas menos
  todo todos toda todas otro otra otros otras tambien solo cada uno una unos unas
`);
