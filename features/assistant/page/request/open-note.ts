// Whether a request is about the note that the conversation is held on, and whether it asks to
// change a note.

import { oneLine } from '#base/common/prose/cuts.ts';
import { foldForMatch, includesCue } from '#base/common/prose/fold.ts';
import { phraseList } from '#base/common/prose/word-lists.ts';
import { linkedNames } from '#vault/common/links/wikilinks.ts';
import type { ChatRoute } from './chat-route.ts';
import { startsInterrogative } from './lexicon.ts';
import { maskQuotedSpans } from './masking.ts';
import { phrases } from './phrases.ts';
import { isSmallTalk } from './wants.ts';

export interface NoteScopeVerdict {
  /** `background`: the answer may lie anywhere in the vault. */
  scope: 'focus' | 'background';
  rule:
    | 'other-target'
    | 'deictic'
    | 'note-part'
    | 'edit-verb'
    | 'read-verb'
    | 'follow-up'
    | 'default';
  editIntent: boolean;
}

export interface OpenNoteRoute extends Pick<ChatRoute, 'route' | 'vaultBridge'> {
  /** Changes of notes are offered. */
  noteEdit: boolean;
  /** The request is about the open note alone. */
  noteFocus: boolean;
}

const OTHER_TARGET = phraseList(`
  mes notes, mes autres notes, autres notes, d'autres notes, une autre note, mon vault, mon coffre,
  mes idees, ailleurs, dans le vault, dans le coffre, tout le vault, toutes mes, quelles notes,
  quelle note, des notes qui, les notes qui, relie, relier, cherche dans, cherche sur, cherche des,
  recherche, trouve des notes, trouve les notes, trouve-moi des, internet, en ligne, my notes,
  my other notes, other notes, another note, my vault, elsewhere, in the vault, which notes,
  what notes, any notes, notes that, notes about, find notes, find other, find related,
  find me notes, search, look up, online, on the web, mis notas, mis otras notas, otras notas,
  otra nota, mi boveda, mi vault, en otro lugar, que notas, cuales notas, busca, buscar, enlaza,
  en la web, en linea, mes decisions, j'ai prises, j'ai pris, j'ai decide, j'ai ecrit, j'ai note,
  i decided, i wrote, my decisions, mis decisiones, web`);
const COMPARED_WITH =
  /\b(?:compare|comparer|comparaison|comparison|comparar|compara|versus|vs)\b.* (?:avec|to|with|con) /;

const DEICTIC = phraseList(`
  cette note, cette fiche, ce passage, ce paragraphe, cette section, cette partie, cette phrase,
  ce texte, ce document, ce brouillon, cette intro, cette introduction, cette conclusion, celle-ci,
  ici, dedans, la-dedans, this note, this passage, this paragraph, this section, this part,
  this sentence, this text, this draft, this document, here, in it, esta nota, este pasaje,
  este parrafo, esta seccion, esta parte, esta frase, este texto, este documento, aqui`);

const EDIT_VERBS = phraseList(`
  coche, cocher, decoche, decocher, tick, untick,
  modifie, modifier, modifies, reformule, reformuler, reecris, reecrire, corrige, corriger,
  raccourcis, raccourcir, allonge, allonger, developpe, developper, complete, completer, ajoute,
  ajouter, insere, inserer, remplace, remplacer, supprime, supprimer, enleve, enlever, retire,
  retirer, simplifie, simplifier, clarifie, clarifier, ameliore, ameliorer, traduis, traduire,
  restructure, restructurer, reorganise, reorganiser, condense, condenser, resserre, edite, editer,
  change, changer, mets, rends, transforme, edit, rewrite, rephrase, reword, fix, correct, shorten,
  lengthen, expand, extend, add, append, insert, replace, remove, delete, simplify, clarify, improve,
  polish, translate, reorganize, tighten, update, modifica, modificar, reescribe, reescribir,
  reformula, reformular, corregir, acorta, acortar, amplia, ampliar, alarga, anade, anadir, agrega,
  agregar, inserta, insertar, reemplaza, reemplazar, sustituye, elimina, eliminar, quita, quitar,
  borra, borrar, simplifica, simplificar, aclara, mejora, mejorar, traduce, traducir, reestructura,
  reorganiza, cambia, cambiar, edita, editar, actualiza`);
const CHANGE_OF_MIND =
  /\b(?:chang(?:er|es?|ed) (?:d'avis|(?:my|your) mind|of mind)|cambiar de (?:opinion|idea))\b/g;
const STYLE = new RegExp(
  `\\b(?:${[
    '(?:plus|moins) (?:courte?|long|longue|claire?|simple|directe?|concise?|formel|formelle)',
    'shorter|longer|clearer|simpler|tighter|more (?:concise|formal)',
    '(?:mas|menos) (?:cort[oa]|larg[oa]|clar[oa]|simple|direct[oa])',
  ].join('|')})\\b`,
);
const NEW_NOTE =
  /\b(?:(?:une(?: nouvelle)?|an?(?: new)?|una(?: nueva)?) (?:note|nota|fiche)|des fiches|flashcards|(?:un|a) quiz|un cuestionario)\b/;

const READ_VERBS = phraseList(`
  resume, resumer, resumes, explique, expliquer, explique-moi, analyse, analyser, critique, commente,
  synthetise, vulgarise, detaille, summarize, summarise, explain, analyze, review, tldr, resumir,
  explica, explicar, analiza, critica`);

const NOTE_PART = new RegExp(
  `\\b(?:${[
    '(?:premiere?|1ere?|1re|deuxieme|seconde?|troisieme|quatrieme|derniere?|\\d+e(?:me)?) (?:paragraphe|phrase|section|partie|point|liste|titre|ligne|puce)',
    "l'intro(?:duction)?|la conclusion|le (?:titre|chapeau)",
    '(?:first|second|third|fourth|last|\\d+(?:st|nd|rd|th)) (?:paragraph|sentence|section|part|bullet|line|heading|point)',
    'the (?:intro|introduction|conclusion|title|opening|ending)',
    '(?:primer[oa]?|segund[oa]|tercer[oa]?|ultim[oa]) (?:parrafo|frase|seccion|parte|linea|titulo|punto)',
    'la introduccion|el titulo',
  ].join('|')})\\b`,
);

const SHORT_FOLLOW_UP = 6;
const AGREES = /\b(?:ok|okay|d'accord|entendu|ca marche|vale)\b/;

/** Null without a note. `previous` is what the user said before. */
export function noteScopeVerdict(
  question: string,
  note: { title: string; previous?: string | undefined; hasOtherMentions: boolean } | null,
): NoteScopeVerdict | null {
  if (!note) return null;
  const verdict = noteScopeRule(question, note);
  const isFinal = verdict.scope === 'background' && verdict.rule !== 'default';
  const words = folded(question).split(' ').length;
  const asksOn = AGREES.test(folded(question)) || !isSmallTalk(question);
  const isFollowUp = words <= SHORT_FOLLOW_UP && asksOn;
  if (isFinal || !isFollowUp || !note.previous) return verdict;
  const before = noteScopeRule(note.previous, { ...note, hasOtherMentions: false });
  if (before.scope !== 'focus') return verdict;
  const isRead = includesCue(folded(question), READ_VERBS) || startsInterrogative(folded(question));
  // "Plus court", after a summary: the summary is meant.
  const isOfAnswer =
    !before.editIntent &&
    includesCue(folded(note.previous), READ_VERBS) &&
    !includesCue(folded(question), EDIT_VERBS);
  if (isOfAnswer) return { scope: 'focus', rule: 'follow-up', editIntent: false };
  return {
    scope: 'focus',
    rule: verdict.rule === 'default' ? 'follow-up' : verdict.rule,
    editIntent: verdict.editIntent || (!isRead && before.editIntent),
  };
}

/** Where the conversation's note leaves the request. */
export function routeWithOpenNote(
  { route, vaultBridge = false }: Pick<ChatRoute, 'route' | 'vaultBridge'>,
  verdict: NoteScopeVerdict | null,
  editIntent: boolean,
): OpenNoteRoute {
  const intoVault = { route: route === 'chat' ? 'vault' : route, vaultBridge: false } as const;
  if (!verdict) {
    return { route, vaultBridge, noteEdit: editIntent && route !== 'chat', noteFocus: false };
  }
  if (verdict.scope === 'background') {
    const reached = verdict.editIntent && route === 'chat' ? intoVault : { route, vaultBridge };
    return { ...reached, noteEdit: true, noteFocus: false };
  }
  if (verdict.editIntent) return { ...intoVault, noteEdit: true, noteFocus: true };
  if (route === 'create') return { route, vaultBridge, noteEdit: true, noteFocus: true };
  return { route: 'chat', vaultBridge: false, noteEdit: false, noteFocus: true };
}

/**
 * "Ajoute du lait à la liste de courses", "put this in my journal": there is such a note. An order begins
 * so, unlike "what did I write in my journal?"
 */
const INTO_LIST = new RegExp(
  `(?:^|[,.;:!] ?|^(?:${phrases(`
    kivo, hey kivo, ok, oui, non, et, puis, alors, aussi, maintenant, yes, no, and, now, then, also, please,
    si, y, ahora, can you, could you, would you`)})\\W+)(?:${phrases(`
    ajoute, mets, ecris, note, inscris, raye, add, put, write, anade, agrega, pon, escribe, apunta, anota`)})\\b.* (?:${phrases(`
    a, dans, sur, de, to, in, on, from, en`)}) (?:${phrases(`
    ma, mon, la, le, my, the, mi, el`)}) (?:[a-z]+ )?(?:${phrases(`
    liste, list, lista, journal, diary, diario, carnet, agenda`)})\\b`,
);

/** "Non, dans la note de la succession": where it was to be written, and not in a new note. */
const RATHER_INTO =
  /^(?:(?:non|no)\W+)(?:plutot |mets(?:-l[ea])? |put it |ponlo )?(?:dans|en|in|into|to) (?:ma|la|my|the|mi) (?:[a-z]+ )?(?:note|nota|liste|list|lista)\b[^.?!]{0,60}$/;

/** Without an open note: a change of a note that the request names. */
export function hasEditIntent(text: string, mentions: readonly string[]): boolean {
  const request = folded(maskQuotedSpans(text));
  if (NEW_NOTE.test(request)) return false;
  if (INTO_LIST.test(request) || RATHER_INTO.test(request)) return true;
  if (!asksForChange(request)) return false;
  return (
    mentions.length > 0 ||
    /§|\b(?:notes?|fiche|notas?|(?:ma|my|mi) (?:liste?|lista))\b/.test(request) ||
    /^(?:kivo,? )?(?:mets a jour|update|actualiza) (?:mon|ma|mes|my|mis?|(?:le|la|les|the|el|los|las) (?!app|page|theme|logiciel|software|orvane|kivo|coffre|vault|univers|index|reglages|parametres|settings|ajustes))\b/.test(
      request,
    )
  );
}

function noteScopeRule(
  question: string,
  { title, hasOtherMentions }: { title: string; hasOtherMentions: boolean },
): NoteScopeVerdict {
  const request = folded(question);
  const editIntent = asksForChange(request);
  const verdict = (scope: NoteScopeVerdict['scope'], rule: NoteScopeVerdict['rule']) => ({
    scope,
    rule,
    editIntent,
  });
  const isElsewhere =
    hasOtherMentions ||
    includesCue(request, OTHER_TARGET) ||
    COMPARED_WITH.test(request) ||
    linkedNames(request).some((target) => target !== folded(title));
  if (isElsewhere) return verdict('background', 'other-target');
  if (includesCue(request, DEICTIC)) return verdict('focus', 'deictic');
  if (NOTE_PART.test(request)) return verdict('focus', 'note-part');
  if (editIntent) return verdict('focus', 'edit-verb');
  const isShort = request.split(' ').length <= 4;
  if (isShort && includesCue(request, READ_VERBS)) return verdict('focus', 'read-verb');
  return verdict('background', 'default');
}

/** `request` is folded. */
export function asksForChange(request: string): boolean {
  const text = request.replace(CHANGE_OF_MIND, ' ');
  return (includesCue(text, EDIT_VERBS) || STYLE.test(text)) && !NEW_NOTE.test(text);
}

function folded(text: string): string {
  return oneLine(foldForMatch(text));
}
