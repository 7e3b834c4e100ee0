// Words of a request that name nothing, in French, English and Spanish, folded.

const WORDS = `
  le la un de du au en et ou ma ta sa ce se je tu il on ne
  les une des aux sur sous dans par pour avec sans mon mes ton tes son ses cet cette ces celui celle
  ceux celles que qui quoi dont est sont
  of in to an my is it or
  the for with about and your his her its our their this that these those are
  el al mi su lo es yo
  los las del por para con sobre mis tus sus
  dit disent say says said dice dicen
  note notes fiche fiches nota notas
  plait please svp stp merci`;

export const FUNCTION_WORDS: ReadonlySet<string> = new Set(WORDS.trim().split(/\s+/));
