// The style that the user chose for pages, kept with what is known of them.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { DOMAINS_DIR, emptyDomainMeta } from '#features/memory/common/domains.ts';
import { changeDomain } from '#features/memory/page/domain-changes.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { PAGE_STYLE_VARIANTS, type StyleKey } from './page-variants.ts';

export async function hasKnownStyle(): Promise<boolean> {
  return Boolean((await readStyle())?.content.trim());
}

/** Adds to what is there. Rejects when it could not be kept. */
export async function persistStyle(key: StyleKey): Promise<void> {
  const write = getOrvane()?.domain?.write;
  if (!write) throw new Error('no_bridge');
  const { hint } = PAGE_STYLE_VARIANTS.find((style) => style.key === key)!;
  const context = buildWriteContext('kivo', 'identity', [DOMAINS_DIR], { confirmed: true });
  await changeDomain('style', async () => {
    const known = await readStyle();
    const content = [known?.content.trim(), `- style ${key} : ${hint}`].filter(Boolean).join('\n');
    const isFirst = !known?.content.trim();
    const meta = { ...(known?.meta ?? emptyDomainMeta()), ...(isFirst && { confidence: 1 }) };
    const answer = await write({ slug: 'style', content, meta }, context);
    if (!answer.ok) throw new Error(answer.error);
  });
}

async function readStyle() {
  return (await getOrvane()?.domain?.read?.())?.find(({ domain }) => domain === 'style');
}
