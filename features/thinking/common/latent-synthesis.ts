// The one idea behind several notes, as a new note: what a model is asked, and where its answer goes.

import { plainSlug } from '#base/common/prose/letters.ts';
import type { Language } from '#contract/texts/languages.ts';
import { fenceVaultData, withoutFences } from '#features/models/common/fences.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import { frontmatterBody, hasFrontmatter } from '#vault/common/header/frontmatter.ts';
import { richNoteForm } from './rich-note.ts';

export interface SourceNote {
  path: string;
  title: string;
  /** Null when it cannot be read. */
  text: string | null;
}

const MOST_NOTE_CHARS = 4000;
const MOST_SLUG_CHARS = 60;

/** `folder` is where the new note goes. */
export function latentSynthesisPrompt(folder: string, language: Language): string {
  const form = richNoteForm({
    heading: 'FORMAT DE SORTIE OBLIGATOIRE — Template Note Riche :',
    cluster: folder,
    source: 'synthesis-{date}',
    links: 'Titre exact d’une note source',
    why: 'Pourquoi ce concept existe à travers les domaines des notes : au moins 150 mots.',
    how: 'Le mécanisme qui les unit. Cite les sources dans le texte, en [[liens]].',
    connections: [
      '- [[Note source 1]] : [la facette du motif qu’elle illustre]',
      '- [[Note source 2]] : [la facette du motif qu’elle illustre]',
      '- Note candidate : [un concept qui émerge et mériterait sa note]',
      '- [[Autre note du vault]] : [au moins 2 connexions vers des notes qui ne sont pas des sources]',
    ],
    limits: [
      '1. **[Titre de la limite]** — *La faille :* [explication]',
      '2. **[Titre de la limite]** — *La faille :* [explication]',
    ],
    rules: [
      'Toujours l’introduction narrative ; ne commence jamais par un titre de niveau 2.',
      'La section 3 cite chaque note source en [[lien]], avec son titre exact, sans `.md`.',
      'La section 4 contient de vraies contradictions, pas des nuances.',
      'Au moins 700 mots environ, en-tête non compris.',
      'Ne recopie jamais mot pour mot : compile, distille, reformule.',
    ],
  });
  return [
    "Tu es l'agent de synthèse du vault de l'utilisateur. On te donne de 2 à 5 notes existantes. Ta mission : trouver le concept latent qui les unit, le mécanisme qu'elles partagent et non le sujet qu'elles ont en commun en surface, et en faire une seule nouvelle note atomique.",
    'MÉTHODE :\n1. Lis les notes en entier.\n2. Identifie le concept-pont.\n3. Compile-le dans une nouvelle note, selon le modèle de note riche du vault.',
    form,
    outputLanguageDirective(language),
  ].join('\n\n');
}

export function latentSynthesisRequest(notes: readonly SourceNote[], angle: string): string {
  const wish = angle.trim() && `Angle de synthèse souhaité : ${angle.trim()}\n\n`;
  const blocks = notes.map(({ path, title, text }, at) => {
    const head = withoutFences(`==== [Note ${at + 1}] ${title}\n(path: ${path})`);
    const excerpt = text === null ? '(unreadable)' : fenceVaultData(text.slice(0, MOST_NOTE_CHARS));
    return `${head}\n\n${excerpt}\n`;
  });
  return `${wish}Notes à unir (${notes.length}) :\n\n${blocks.join('\n')}\n\nProduis la note de synthèse maintenant.`;
}

/** `date` is a day, as YYYY-MM-DD. */
export function synthesisFileName(answer: string, noteCount: number, date: string): string {
  const firstLine = hasFrontmatter(answer)
    ? (frontmatterBody(answer)
        .split('\n')
        .find((line) => line.trim()) ?? '')
    : `synthese-${noteCount}-notes`;
  return `${date}-${plainSlug(firstLine).slice(0, MOST_SLUG_CHARS) || 'synthese'}.md`;
}
