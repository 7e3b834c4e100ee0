// What Kivo may remember of its user: one fact at a time, after a yes, and never again after a no.

import { oneLine } from '#base/common/prose/cuts.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { TOOL_LIMITS } from '#features/commands/common/tools.ts';
import {
  clampDomainContent,
  DEFAULT_DOMAINS,
  type DomainFile,
  domainTitle,
  isDomainSlug,
} from '#features/memory/common/domains.ts';
import {
  applyProfileLineChanges,
  diffProfileLines,
  dropRejectedLines,
  pushDomainRejected,
} from '#features/memory/common/profile-lines.ts';
import { changeDomain } from '#features/memory/page/domain-changes.ts';
import { proposed, refuse, type ToolAnswer, type ToolRun, textOf } from './answers.ts';
import type { ApprovalResult, Refusal } from './approval-result.ts';
import type { Profile } from './tool-set.ts';

type IdentityTarget = Extract<ToolProposal['target'], { kind: 'identity' }>;

export async function proposeIdentity({ values, tools, id }: ToolRun): Promise<ToolAnswer> {
  const domain = textOf(values, 'domain');
  if (!isDomainSlug(domain)) {
    const known = DEFAULT_DOMAINS.map(({ slug }) => slug).join(', ');
    refuse(
      `invalid_params:propose_identity — « ${domain.slice(0, 40)} » inconnu ; valeurs : ${known}`,
    );
  }
  const line = oneLine(textOf(values, 'line')).replace(/^[-*•]\s*/, '');
  if (!line || line.length > TOOL_LIMITS.identityLineChars) {
    refuse(
      'invalid_params:propose_identity — « line » vide ou > 200 c. : reformule en une phrase courte',
    );
  }
  const content = contentWith(await tools.profile!.read(domain), line);
  if (!content.ok) refuse(`${domain}:${content.error}`);
  const title = domainTitle(domain);
  return proposed(`retenir « ${line} » (${title})`, {
    id,
    kind: 'identity',
    title,
    summary: line,
    target: { kind: 'identity', domain, line },
    preview: content.text,
    content: content.text,
  });
}

export async function rememberLine(
  { domain, line }: IdentityTarget,
  { read, write }: Profile,
): Promise<ApprovalResult> {
  if (!isDomainSlug(domain)) return { ok: false, error: 'invalid_domain' };
  return changeDomain(domain, async () => {
    const file = await read(domain);
    const content = contentWith(file, line);
    if (!content.ok) return content;
    const confidence = Math.min(1, file.meta.confidence + 0.1);
    await write({ slug: domain, content: content.text, meta: { ...file.meta, confidence } });
    return { ok: true, written: domainTitle(domain) };
  });
}

/** So that the same fact is not proposed again. */
export async function rememberRefusal(
  { domain, line }: IdentityTarget,
  { read, write }: Profile,
): Promise<{ ok: true } | Refusal> {
  if (!isDomainSlug(domain)) return { ok: false, error: 'invalid_domain' };
  return changeDomain(domain, async () => {
    const { content, meta } = await read(domain);
    const rejected = pushDomainRejected(meta.rejected, [line]);
    await write({ slug: domain, content, meta: { ...meta, rejected } });
    return { ok: true };
  });
}

function contentWith(
  { content, meta }: DomainFile,
  line: string,
): { ok: true; text: string } | Refusal {
  const fail = (error: string): Refusal => ({ ok: false, error });
  if (diffProfileLines(content, [line]).added.length === 0) {
    return fail('already_known — ce fait est déjà dans son profil');
  }
  if (dropRejectedLines([line], meta.rejected).length === 0) {
    return fail("rejected — l'utilisateur a déjà refusé ce fait : ne le repropose pas");
  }
  const text = applyProfileLineChanges(content, [line]);
  return clampDomainContent(text).truncated
    ? fail('domain_full — ce domaine du profil est plein')
    : { ok: true, text };
}
