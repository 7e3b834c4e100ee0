// Reads a post with its best comments.

import { parseJson } from '#base/common/parse-json.ts';
import { recordOf } from '#base/common/records.ts';
import {
  attributeOf,
  decodeEntities,
  endsLine,
  firstElement,
  tagsOf,
  withoutComments,
  withoutTags,
} from '../../common/markup.ts';
import {
  ask,
  isHttpSuccess,
  isLoginRedirect,
  type LinkChannel,
  type LinkDocument,
  LinkFailure,
  pageStrategy,
  type ReadContext,
  reachStatusCode,
  retryAtOf,
} from './outcomes.ts';
import { clipText, decodeEntitiesTwice, joinTexts, READER_LIMITS as LIMITS } from './text.ts';

const HOME = 'https://www.reddit.com';
const BLOCKS = ['p', 'li', 'blockquote', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6'];

interface RedditPost {
  title: string;
  sub?: string | undefined;
  author?: string | undefined;
  date?: string | undefined;
  body: string;
  /** What the post is about, when it is elsewhere. */
  link?: string | undefined;
  comments: { author: string; body: string }[];
}

/** What is read of a listing's entry; any of it may be missing. */
interface ListedEntry {
  title?: string;
  subreddit?: string;
  author?: string;
  created_utc?: number;
  selftext?: string;
  is_self?: boolean;
  url?: string;
  removed_by_category?: string | null;
  body?: string;
}

interface Listing {
  data?: { children?: { kind?: string; data?: ListedEntry }[] };
}

export const REDDIT: LinkChannel = {
  id: 'reddit',
  matches: (url) => redditPostUrl(url) !== undefined,
  strategies: [
    { id: 'reddit:json', run: readJson },
    {
      id: 'reddit:rss',
      async run(context) {
        const query = `limit=${LIMITS.redditComments}&sort=top`;
        const feed = await readResource(
          context,
          `${redditPostUrl(context.url)}.rss?${query}`,
          'text',
        );
        const post = parseRedditFeed(feed);
        if (!post?.title) throw new LinkFailure('blocked');
        return formatRedditPost(post);
      },
    },
    pageStrategy('reddit:page', (url) => redditPostUrl(url) ?? url.href),
  ],
};

/** The one address of a post, however it was linked. */
function redditPostUrl({ hostname, pathname }: URL): string | undefined {
  const path = pathname
    .split('/')
    .filter((segment) => segment !== '')
    .join('/');
  const id = /^[a-z\d]{2,10}$/i;
  if (hostname === 'redd.it') return id.test(path) ? `${HOME}/comments/${path}/` : undefined;
  if (!/^(?:(?:www|old|new|np|m)\.)?reddit\.com$/.test(hostname)) return undefined;
  const post = /^(?:r\/\w{2,21}\/)?comments\/[a-z\d]{2,10}(?=\/|$)/i.exec(path)?.[0];
  return post && `${HOME}/${post}/`;
}

async function readResource(
  context: ReadContext,
  url: string,
  as: 'json' | 'text',
): Promise<string> {
  const answer = await ask(context, { url, as });
  const { status, text = '' } = answer;
  if (isLoginRedirect(answer)) throw new LinkFailure('blocked');
  if (isHttpSuccess(status)) return text;
  const reason = String(recordOf(parseJson(text)).reason ?? '');
  if (/private|quarantined|gold_only/i.test(reason)) {
    throw new LinkFailure('private', { isFinal: true });
  }
  if (status === 404 || /banned/i.test(reason)) {
    throw new LinkFailure('not-found', { isFinal: true });
  }
  throw new LinkFailure(reachStatusCode(status), { retryAt: retryAtOf(answer) });
}

async function readJson(context: ReadContext): Promise<LinkDocument> {
  const query = `limit=${LIMITS.redditComments}&depth=1&sort=top&raw_json=1`;
  const url = `${redditPostUrl(context.url)}.json?${query}`;
  const listings = parseJson(await readResource(context, url, 'json'));
  if (!Array.isArray(listings)) throw new LinkFailure('blocked');
  const [posts, replies] = listings as (Listing | undefined)[];
  const post = posts?.data?.children?.[0]?.data;
  if (!post?.title) throw new LinkFailure('not-found');
  if (post.removed_by_category) throw new LinkFailure('not-found', { isFinal: true });
  const comments = (replies?.data?.children ?? []).flatMap(({ kind, data }) =>
    kind === 't1' && data?.body ? [{ author: data.author ?? '?', body: data.body }] : [],
  );
  const { created_utc: created } = post;
  return formatRedditPost({
    title: post.title,
    sub: post.subreddit,
    author: post.author,
    date: Number.isFinite(created) ? new Date(created! * 1000).toISOString() : undefined,
    body: post.selftext ?? '',
    link: post.is_self === false ? post.url : undefined,
    comments,
  });
}

function parseRedditFeed(feed: string): RedditPost | undefined {
  const entries = feed
    .split('<entry>')
    .slice(1)
    .flatMap((entry) => entry.split('</entry>', 2).slice(0, -1));
  const post = entries.find((entry) => entry.includes('<id>t3_'));
  if (!post) return undefined;
  const category = tagsOf(post).find(({ name }) => name === 'category');
  return {
    title: decodeEntitiesTwice(innerOf(post, 'title')),
    sub: category && attributeOf(category, 'term'),
    author: authorOf(post),
    date: innerOf(post, 'published') || innerOf(post, 'updated'),
    body: htmlFragmentToText(innerOf(post, 'content')),
    comments: entries
      .filter((entry) => entry.includes('<id>t1_'))
      .map((entry) => {
        return { author: authorOf(entry), body: htmlFragmentToText(innerOf(entry, 'content')) };
      }),
  };
}

function innerOf(markup: string, name: string): string {
  return firstElement(markup, name)?.inner ?? '';
}

function authorOf(entry: string): string {
  return decodeEntitiesTwice(innerOf(innerOf(entry, 'author'), 'name')).replace(/^\/u\//, '');
}

function formatRedditPost(post: RedditPost): LinkDocument {
  const { title, sub, author, date, body, link } = post;
  const facts = [sub && `r/${sub}`, author && `u/${author}`, date?.slice(0, 10)];
  const comments = post.comments
    .filter((comment) => comment.author !== 'AutoModerator')
    .slice(0, LIMITS.redditComments)
    .map((comment) => {
      const said = clipText(comment.body, LIMITS.redditCommentChars);
      return said && `---\nu/${comment.author}\n\n${said}`;
    });
  const text = joinTexts(
    [
      `# ${title}`,
      joinTexts(facts, ' · '),
      clipText(body, LIMITS.redditBodyChars),
      link,
      ...comments,
    ],
    '\n\n',
  );
  return { text, title, author, date };
}

/** The feed holds escaped markup. */
function htmlFragmentToText(escaped: string): string {
  const markup = withoutComments(decodeEntities(escaped));
  return decodeEntities(withoutTags(markup, (tag) => (endsLine(tag, BLOCKS) ? '\n' : ' ')))
    .replace(/[ \t]+/g, ' ')
    .replace(/\n\s*\n/g, '\n\n')
    .replaceAll('[link]', '')
    .replaceAll('[comments]', '')
    .trim();
}
