// Words that say nothing of what a text is about, in French, English and Spanish, folded.

const WORDS = `
  les des une est sont etre avoir aux dans sur pour par avec sans cet cette ces mon mes ton tes son
  ses notre nos votre vos leur leurs ils elles nous vous que qui quoi dont mais donc car pas plus
  moins tres tout tous toute toutes aussi comme alors cela ceci ici bien fait faire peut ont
  the and but for with without are was were been its this that these those you she they our their
  not than then there here what which who whom why how when from have has had will would can could
  should into onto
  los las del con sin por para pero muy mas ese esta este eso son ser hay sus una uno
  reponse answer respuesta idee idees idea ideas note nota`;

export const STOP_WORDS: ReadonlySet<string> = new Set(WORDS.trim().split(/\s+/));
