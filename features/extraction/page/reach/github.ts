// Reads a repository as its README, and an issue or pull request with its first comments.

import { parseJson } from '#base/common/parse-json.ts';
import {
  ask,
  isHttpSuccess,
  type LinkChannel,
  type LinkDocument,
  LinkFailure,
  pageStrategy,
  type ReadContext,
  reachStatusCode,
  retryAtOf,
} from './outcomes.ts';
import { clipText, joinTexts, READER_LIMITS as LIMITS } from './text.ts';

const API_BASE = 'https://api.github.com';

/** First segments that are no owners. */
const RESERVED_PATHS = new Set([
  ...['about', 'apps', 'collections', 'contact', 'customer-stories', 'enterprise', 'explore'],
  ...['features', 'issues', 'login', 'marketplace', 'new', 'notifications', 'orgs'],
  ...['organizations', 'pricing', 'pulls', 'search', 'settings', 'signup', 'sponsors', 'topics'],
  'trending',
]);

interface GithubLink {
  owner: string;
  repo: string;
  /** Of an issue or a pull request. */
  number?: string;
}

interface Comment {
  user?: { login?: string } | null;
  created_at?: string;
  body?: string | null;
}

interface Issue extends Comment {
  title?: string;
  number?: number;
  state?: string;
  comments?: number;
}

export const GITHUB: LinkChannel = {
  id: 'github',
  matches: (url) => parseGithubUrl(url) !== undefined,
  strategies: [
    {
      id: 'github:api',
      async run(context) {
        const link = parseGithubUrl(context.url)!;
        return link.number ? readIssue(context, link) : readReadme(context, link);
      },
    },
    pageStrategy('github:page'),
  ],
};

function parseGithubUrl({ hostname, pathname }: URL): GithubLink | undefined {
  if (!/^(?:www\.)?github\.com$/.test(hostname)) return undefined;
  const segments = pathname.split('/').filter((segment) => segment !== '');
  const [owner = '', name = '', kind, number = ''] = segments;
  const repo = name.replace(/\.git$/, '');
  if (RESERVED_PATHS.has(owner.toLowerCase())) return undefined;
  if (![owner, repo].every((part) => /^[\w.-]+$/.test(part))) return undefined;
  if (kind === undefined || kind === 'tree') return { owner, repo };
  const isIssue = (kind === 'issues' || kind === 'pull') && /^\d+$/.test(number);
  return isIssue ? { owner, repo, number } : undefined;
}

async function askApi(context: ReadContext, path: string): Promise<unknown> {
  const answer = await ask(context, { url: API_BASE + path, as: 'json' });
  const { status, text } = answer;
  if (!isHttpSuccess(status)) {
    const code = reachStatusCode(status);
    const retryAt = status === 403 || status === 429 ? retryAtOf(answer) : undefined;
    throw new LinkFailure(code, { isFinal: code === 'not-found', retryAt });
  }
  const value = parseJson(text);
  if (value === undefined || value === null) throw new LinkFailure('blocked');
  return value;
}

async function readReadme(
  context: ReadContext,
  { owner, repo }: GithubLink,
): Promise<LinkDocument> {
  const answer = await askApi(context, `/repos/${owner}/${repo}/readme`);
  const { encoding, content } = answer as { encoding?: string; content?: string };
  if (encoding !== 'base64' || !content) throw new LinkFailure('not-found');
  const bytes = Uint8Array.from(atob(content.replace(/\s/g, '')), (byte) => byte.charCodeAt(0));
  return { text: new TextDecoder().decode(bytes), title: `${owner}/${repo}`, author: owner };
}

async function readIssue(context: ReadContext, link: GithubLink): Promise<LinkDocument> {
  const { owner, repo, number } = link;
  const path = `/repos/${owner}/${repo}/issues/${number}`;
  const issue = (await askApi(context, path)) as Issue;
  if (!issue.title) throw new LinkFailure('blocked'); // an answer, but none of theirs
  const login = issue.user?.login;
  const facts = [
    `${owner}/${repo}#${issue.number}`,
    issue.state,
    login && `@${login}`,
    issue.created_at?.slice(0, 10),
  ];
  const text = joinTexts(
    [
      `# ${issue.title}`,
      joinTexts(facts, ' · '),
      clipText(issue.body, LIMITS.githubBodyChars),
      ...((issue.comments ?? 0) > 0 ? await readComments(context, path) : []),
    ],
    '\n\n',
  );
  return { text, title: issue.title ?? '', author: login, date: issue.created_at };
}

/** None when they cannot be had: the issue is worth reading without them. */
async function readComments(context: ReadContext, path: string): Promise<string[]> {
  const url = `${path}/comments?per_page=${LIMITS.githubComments}`;
  const comments = await askApi(context, url).catch(() => []);
  if (!Array.isArray(comments)) return [];
  return comments.slice(0, LIMITS.githubComments).map((comment: Comment) => {
    const body = clipText(comment.body, LIMITS.githubCommentChars);
    const facts = [`@${comment.user?.login ?? '?'}`, comment.created_at?.slice(0, 10)];
    return body && `---\n${joinTexts(facts, ' · ')}\n\n${body}`;
  });
}
