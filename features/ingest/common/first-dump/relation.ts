// What a first text has to do with the notes that were there, or its notes with each other.

import { frontmatterBody, frontmatterYaml } from '#vault/common/header/frontmatter.ts';
import { buildWikilinkIndex, findWikilinks } from '#vault/common/links/wikilinks.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import type { TensionRecord } from '#vault/common/tensions.ts';
import type { CreatedNote } from '../progress.ts';

export type DumpRelation = { a: CreatedNote; b: CreatedNote } & (
  | { kind: 'tension'; reason: string }
  | { kind: 'link'; via: 'connects' | 'wikilink' | 'similarity' | 'internal' }
);

export interface FreshNote extends CreatedNote {
  content: string;
}

export interface RelationFacts {
  fresh: readonly FreshNote[];
  /** Path and title of every note that was there before. */
  earlier: ReadonlyMap<string, string>;
  tensions: readonly TensionRecord[];
  /** Likeness is asked for only when no link is found. */
  neighborsOf?: ((path: string) => Promise<readonly { path: string; score: number }[]>) | undefined;
}

interface LinkTargets {
  connects: string[];
  body: string[];
}

/** The most telling one: a tension, then a link to a note that was there, then likeness. */
export async function pickDumpRelation(facts: RelationFacts): Promise<DumpRelation | undefined> {
  const { fresh, earlier, tensions } = facts;
  const titles = new Map([...earlier, ...fresh.map(({ path, title }) => [path, title] as const)]);
  const note = (path: string) => ({ path, title: titles.get(path) || noteBaseName(path) });
  const isFresh = new Set(fresh.map(({ path }) => path));

  const [tension] = tensions
    .filter(({ a, b, resolved }) => !resolved && (isFresh.has(a) || isFresh.has(b)))
    .sort((one, other) => other.detectedAt - one.detectedAt);
  if (tension) {
    const { reason } = tension;
    const [a, b] = isFresh.has(tension.a) ? [tension.a, tension.b] : [tension.b, tension.a];
    return { kind: 'tension', reason, a: note(a), b: note(b) };
  }

  const index = buildWikilinkIndex(titles.keys());
  const links = fresh.map(({ path, content }) => {
    const targets = noteLinkTargets(content);
    const paths = (names: string[]) =>
      names.map((name) => index.resolveUnique(name)).filter((found) => found && found !== path);
    return { path, connects: paths(targets.connects), body: paths(targets.body) } as {
      path: string;
    } & LinkTargets;
  });
  for (const [kind, via] of [['connects', 'connects'] as const, ['body', 'wikilink'] as const]) {
    for (const { path, [kind]: targets } of links) {
      const known = targets.find((target) => !isFresh.has(target));
      if (known) return { kind: 'link', via, a: note(path), b: note(known) };
    }
  }

  const near = await nearest(facts, isFresh);
  if (near) return { kind: 'link', via: 'similarity', a: note(near.from), b: note(near.path) };
  const inner = strongestPair(links, isFresh);
  return inner && { kind: 'link', via: 'internal', a: note(inner[0]), b: note(inner[1]) };
}

/** The names that a note links, each once. */
export function noteLinkTargets(content: string): LinkTargets {
  const header = frontmatterYaml(content) ?? '';
  const connected = header.match(/^connects_to[ \t]*:.*(?:\r?\n[ \t]*-.*)*/gm) ?? [];
  return {
    connects: [...new Set(findWikilinks(connected.join('\n')))],
    body: [...new Set(findWikilinks(frontmatterBody(content)))],
  };
}

async function nearest(
  { fresh, earlier, neighborsOf }: RelationFacts,
  isFresh: ReadonlySet<string>,
): Promise<{ from: string; path: string } | undefined> {
  let best: { from: string; path: string; score: number } | undefined;
  for (const { path: from } of neighborsOf ? fresh : []) {
    for (const { path, score } of await neighborsOf!(from).catch(() => [])) {
      const isKnown = earlier.has(path) && !isFresh.has(path);
      if (isKnown && score > (best?.score ?? -Infinity)) best = { from, path, score };
    }
  }
  return best;
}

/** A link in the header says more than one in the text. */
function strongestPair(
  links: readonly ({ path: string } & LinkTargets)[],
  isFresh: ReadonlySet<string>,
): [string, string] | undefined {
  const order = links.map(({ path }) => path);
  const pairs = new Map<string, { pair: [string, string]; worth: number }>();
  for (const { path, connects, body } of links) {
    for (const target of new Set([...connects, ...body].filter((target) => isFresh.has(target)))) {
      const pair = [path, target].sort((a, b) => order.indexOf(a) - order.indexOf(b));
      const known = pairs.get(pair.join('\n'))?.worth ?? 0;
      const worth = known + (connects.includes(target) ? 2 : 1);
      pairs.set(pair.join('\n'), { pair: pair as [string, string], worth });
    }
  }
  const place = ({ pair: [a, b] }: { pair: [string, string] }) =>
    order.indexOf(a) * order.length + order.indexOf(b);
  return [...pairs.values()].sort((a, b) => b.worth - a.worth || place(a) - place(b))[0]?.pair;
}
