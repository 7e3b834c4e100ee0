// The words by which a page or a piece of code is asked for, folded.

import { wordSet } from '#base/common/prose/word-lists.ts';

export type Words = ReadonlySet<string>;

/** Forms that tell what somebody does or did, instead of asking for it. */
const TOLD = wordSet(`
  creates created creating builds built makes made generates generated crafts crafted designs
  designed writes writing develops automates automated scrapes parses`);

export const VOLITION_VERBS = wordSet(
  'veux veut voudrais voudrait aimerais aimerait aimerai want wants quiero quisiera querria',
);

const CREATING = wordSet(`
  create creates created creating build builds built make makes made generate generates generated
  craft crafts crafted design designs designed cree crees creer creons construire construis construit
  generer genere generes fabriquer fabrique fabriques faire fais fait faites concevoir concois concu
  realiser realise realises produire produis produit dessiner dessine dessines donner donne donnes
  donnez crea creame crear haz hazme hacer genera generame disena disename disenar construye
  construyeme construir`);
const WRITING = wordSet(`
  code coder write writes writing ecris ecrire ecrit redige rediger developpe developpes develop
  develops escribe escribeme escribir`);
const AUTOMATING = wordSet(`
  automate automates automated automatise automatises automatiser automatiza automatizar scrape
  scrapes scraper parse parses parser`);

const asked = (verbs: Words, subjunctives = ''): Words =>
  wordSet(subjunctives).union(verbs).difference(TOLD);

export const CREATION_VERBS = asked(
  CREATING,
  'fasses fasse generes construises construise produises produise',
);
export const WRITING_VERBS = asked(WRITING, 'ecrives ecrive rediges codes');
export const AUTOMATION_VERBS = asked(AUTOMATING);

/** With one of these in front, a noun is no request by itself: there is a sentence. */
export const SENTENCE_VERBS: Words = CREATING.union(WRITING)
  .union(AUTOMATING)
  .union(VOLITION_VERBS)
  .union(wordSet('resume summarize summarise'));

/** "Donne-moi le code du portail", "I want the report": it exists, and is only to be found. */
export const GIVING: Words = wordSet('donner donne donnes donnez');
export const ARTICLES_OF_KNOWN: Words = wordSet('le la les l the el los las');
export const OWNERS: Words = wordSet('mon ma mes notre nos my our mi mis');

/** "Ouvre la fiche café", "merci pour la page", "call it Guide": it is there already. */
export const KNOWN_THING: Words = wordSet(`
  le la les l the el los las ce cet cette ces this that these those este esta ese esa
  ouvre ouvrir montre affiche trouve cherche lis lire traduis open show find search read translate abre
  muestra busca lee traduce merci thanks gracias call name rename appelle nomme renomme intitule llama
  llamala llamalo renombra`);

/** Alone before a noun they praise it. */
export const PRAISE: Words = wordSet(`
  super bon bonne beau belle joli jolie chouette top parfait parfaite nice great good cool lovely buena
  bonita linda genial`);

const nouns = (list: string) => new RegExp(`\\b(?:${list.trim().split(/,\s+/).join('|')})\\b`);

/** "Make a resume", but not "fais un bon résumé". */
export const PAGE_NOUNS = nouns(`
  page, site, website, webpage, homepage, accueil, dashboard, landing, (?<!\\b(?:un|le)(?: [a-z]+)? )resume, cv,
  guide, map, chart, visual, artifact, doc, cheat sheet, carte, fiche, visuel, artefact,
  document, one[- ]pager, onepager, comparatif, comparison, deck, slides, diaporama, infographie,
  infographic, moodboard, maquette, mockup, wireframe, portfolio, brochure, affiche, poster, flyer,
  newsletter, pagina, sitio, tablero, guia, infografia, folleto, cartel`);
/** No page by themselves, but a page may be one. */
export const SUMMARY_NOUNS = nouns('resume, summary, overview, synthese');
export const CODE_NOUNS = nouns(`
  python, py, javascript, js, typescript, ts, bash, shell, sh, sql, json, yaml, yml, script, fonction,
  function, outil, tool, api, automate, scraper, command, commande, query, requete, code, codigo,
  funcion`);

export const FILLERS = wordSet(`
  hey hi hello yo salut coucou bonjour kivo ok okay alors bon so well now maintenant please pls plz stp
  svp allez et and puis then also aussi juste just vite quickly enfin bref hola y ahora entonces
  tambien`);
export const FILLER_SEQUENCES = [
  ['du', 'coup'],
  ['s', 'il', 'te', 'plait'],
  ['s', 'il', 'vous', 'plait'],
  ['est', 'ce', 'que'],
  ['go', 'ahead', 'and'],
  ['por', 'favor'],
] as const;

export const OBJECT_PRONOUNS = wordSet('me m moi nous lui leur te t toi y en us');
export const ADVERBS = wordSet(`
  bien aussi vraiment juste just really also simplement rapidement encore again please stp svp`);
export const FIRST_PERSON = wordSet('je j i on nous we moi');
export const SECOND_PERSON = wordSet('tu vous you u');
export const MODALS = wordSet(
  'peux pourrais pouvez pourriez veux voudrais can could would will puedes podrias',
);
export const HELPING_VERBS = wordSet('aide aidez aider help ayudame');
export const DETERMINERS = wordSet(`
  un une des du de d le la les l ce cet cette ces mon ma mes notre nos quelques nouveau nouvelle petit
  petite a an the some another new my our this that una unos unas el los las mi mis este esta`);
export const CLAUSE_NEGATIONS = wordSet('pas jamais plus rien not never');

/** For requests that are only a noun, such as "dashboard ventes 2026". */
export const SENTENCE_WORDS = wordSet(`
  qui que quoi quel quelle quels quelles comment pourquoi quand combien lequel laquelle what which how
  why where when whose quien cual cuales como cuando donde cuanto mon ma mes notre nos my our mi mis
  je j tu il elle on nous vous ils elles i you he she we they`);
export const WORD_NEGATIONS = wordSet('no not don dont ne pas jamais never');
