// A web research as notes: one for each proof that a page gave, or for each passage kept of it.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { quoteYamlScalar } from '#vault/common/header/fields.ts';
import { ingestNoteFileName } from './file-name.ts';

export interface Research {
  researchId: string;
  question: string;
  sources: readonly ReadSource[];
  queries: readonly { id: string; query: string }[];
}

interface ReadSource {
  id: string;
  status: string;
  url: string;
  title: string;
  /** How much of the question it holds, from 0 to 1. */
  score?: number;
  queryIds: readonly string[];
  chunks: readonly { text: string }[];
  claims: readonly { claim: string; quote: string; numbers?: readonly string[] }[];
}

export interface ResearchNote {
  path: string;
  title: string;
  content: string;
}

const ROOT = 'Recherche';
const HEADING_CHARS = 96;

/** Without addresses; never empty. */
export function researchFolderName(question: string): string {
  const words = oneLine(question.replace(/https?:\/\/\S+/g, ''));
  return (words && ingestNoteFileName(words).replace(/[\s,;:.!?…—-]+$/, '')) || ROOT;
}

export function buildResearchNotes(
  { question, sources, queries }: Research,
  { date, say }: { date: string; say(label: 'extract' | 'source' | 'query' | 'score'): string },
): ResearchNote[] {
  const folder = `${ROOT}/${researchFolderName(question)}`;
  const taken = new Set<string>();

  function freeName(title: string): string {
    const name = ingestNoteFileName(title);
    let free = name;
    for (let n = 2; taken.has(free.toLowerCase()); n++) free = `${name} ${n}`;
    taken.add(free.toLowerCase());
    return free;
  }

  function itemsOf({ claims, chunks }: ReadSource, label: string) {
    if (claims.length > 0) {
      return claims.map(({ claim, quote, numbers = [] }) => {
        const figures = numbers.length > 0 ? `\n\n${numbers.join(' · ')}` : '';
        return { title: claim, text: `> « ${oneLine(quote)} »${figures}` };
      });
    }
    const isOne = chunks.length === 1;
    return chunks.map(({ text }, at) => ({
      title: isOne ? label : `${label} — ${say('extract')} ${at + 1}`,
      text,
    }));
  }

  return sources
    .filter(({ status }) => status === 'read')
    .flatMap((source) => {
      const { url, title, score, queryIds } = source;
      const name = title || (URL.parse(url)?.hostname.replace(/^www\./, '') ?? url);
      const query = queries.find(({ id }) => queryIds.includes(id))?.query;
      const origin = [
        `> ${say('source')} : [${oneLine(name.replace(/[[\]]/g, ' '))}](${url})`,
        ...(query ? [`> ${say('query')} : « ${oneLine(query)} »`] : []),
        ...(score === undefined ? [] : [`> ${say('score')} : ${score.toFixed(2)}`]),
      ];
      return itemsOf(source, ingestNoteFileName(name)).map((item) => {
        const heading = cutText(oneLine(item.title), HEADING_CHARS).trim();
        const content = [
          ...['---', `title: ${quoteYamlScalar(heading)}`, 'tags: [recherche-web]'],
          ...[`source: ${quoteYamlScalar(url)}`, `created: ${date}`, '---', ''],
          ...[`# ${heading}`, '', ...origin, '', item.text.trim(), ''],
        ].join('\n');
        return { path: `${folder}/${freeName(heading)}.md`, title: heading, content };
      });
    });
}
