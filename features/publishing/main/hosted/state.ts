// The sites that this computer remembers, vault by vault: `publish-hosted.json` in the user data folder. It
// holds no credential and no vault's path. What the service says counts more.

import { createHash } from 'node:crypto';
import { compareIds } from '#base/common/compare-ids.ts';
import { isRecord, recordOf } from '#base/common/records.ts';
import { createStateFile } from '#base/main/state-file.ts';
import type {
  HostedPublishReport,
  HostedSite,
  HostedSiteStatus,
} from '#contract/channels/hosted-sites.ts';
import type { PublishTarget } from '#contract/channels/publish.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';
import { formerForms } from '#vault/main/private-place.ts';
import { physicalForm } from '#vault/main/universe/paths.ts';
import { isValidSlug } from '../../common/site-slug.ts';
import { isCount } from './api.ts';

export interface HostedVaultState {
  /** The one recorded last comes last. */
  sites: HostedSite[];
  lastReport: HostedPublishReport | null;
}

type Vaults = Record<string, HostedVaultState>;

const file = createStateFile('publish-hosted.json', (stored): Vaults | undefined => {
  const { version, vaults } = recordOf(stored);
  if (version !== 1 || !isRecord(vaults)) return undefined;
  const known = Object.entries(vaults).filter(
    ([key, vault]) => /^[0-9a-f]{64}$/.test(key) && isRecord(vault),
  );
  return Object.fromEntries(known.map(([key, vault]) => [key, readVault(recordOf(vault))]));
});

/** The same for every way of writing the folder's path, which it does not tell. */
export function vaultKey(root: string): string {
  return digestOf(physicalForm(root));
}

function digestOf(path: string): string {
  return createHash('sha256').update(path).digest('hex');
}

export function readHostedState(vault: string): HostedVaultState {
  return file.read()?.[vault] ?? { sites: [], lastReport: null };
}

export function findSiteForTarget(
  { sites }: HostedVaultState,
  target: PublishTarget,
): HostedSite | undefined {
  return sites.find((site) => isSameTarget(site.target, target));
}

export function findSiteBySlug({ sites }: HostedVaultState, slug: string): HostedSite | undefined {
  return sites.find((site) => site.slug === slug);
}

/** For any vault of this computer. */
export function isSlugKnownLocally(slug: string): boolean {
  return Object.values(file.read() ?? {}).some((vault) => findSiteBySlug(vault, slug));
}

/** The sites of a vault whose folder was moved are still its own. */
export function followVault(root: string): void {
  const vaults = file.read() ?? {};
  const key = vaultKey(root);
  const former = formerForms(root)
    .map(digestOf)
    .find((form) => vaults[form]);
  if (former === undefined || vaults[key]) return;
  const { [former]: known, ...others } = vaults;
  write({ ...others, [key]: known! });
}

/** The service has taken the site: what stood under its address before is gone. */
export function recordPublication(
  vault: string,
  site: HostedSite,
  lastReport: HostedPublishReport,
): void {
  const vaults = withoutSlug(file.read() ?? {}, site.slug);
  const others = (vaults[vault]?.sites ?? []).filter(
    ({ target }) => !isSameTarget(target, site.target),
  );
  write({ ...vaults, [vault]: { sites: [...others, site], lastReport } });
}

/** A note or folder of the vault has another path: its sites are still its own. */
export function followMove(vault: string, from: string, to: string): void {
  const vaults = file.read() ?? {};
  const known = vaults[vault];
  const follow = (path: string) => rebasePath(path, from.normalize('NFC'), to.normalize('NFC'));
  const isMoved = ({ target }: HostedSite) =>
    ('paths' in target ? target.paths : [target.path]).some((path) => follow(path) !== undefined);
  if (!known?.sites.some(isMoved)) return;
  const moved = ({ target }: HostedSite): PublishTarget =>
    'paths' in target
      ? { ...target, paths: target.paths.map((path) => follow(path) ?? path) }
      : { ...target, path: follow(target.path) ?? target.path };
  const sites = known.sites.map((site) => ({ ...site, target: moved(site) }));
  write({ ...vaults, [vault]: { ...known, sites } });
}

export function forgetSite(slug: string): void {
  write(withoutSlug(file.read() ?? {}, slug));
}

/** The closest site that shows each path: one of the note itself before one of its folder. */
export function statusForPaths(
  { sites }: HostedVaultState,
  paths: readonly string[],
): Record<string, HostedSiteStatus | null> {
  const newestFirst = sites.toSorted((a, b) => compareIds(b.publishedAt, a.publishedAt));
  const known = newestFirst.map((site) => ({ site, closeness: closenessTo(site.target) }));
  const statusOf = (path: string): HostedSiteStatus | null => {
    const key = pathKey(path);
    let closest = 0;
    let status: HostedSiteStatus | null = null;
    for (const { site, closeness } of known) {
      if (closeness(key) <= closest) continue;
      closest = closeness(key);
      status = { slug: site.slug, url: site.url, kind: site.target.kind };
    }
    return status;
  };
  return Object.fromEntries(paths.map((path) => [path, statusOf(path)]));
}

function closenessTo(target: PublishTarget): (key: string) => number {
  if (target.kind === 'selection') {
    const keys = new Set(target.paths.map(pathKey));
    return (key) => (keys.has(key) ? 2_000_000 : 0);
  }
  const own = pathKey(target.path);
  if (target.kind === 'note') return (key) => (key === own ? 3_000_000 : 0);
  const depth = own.split('/').length;
  return (key) => (`${key}/`.startsWith(`${own}/`) ? 1000 + depth : 0);
}

function isSameTarget(one: PublishTarget, other: PublishTarget): boolean {
  if ('paths' in one || 'paths' in other) {
    if (!('paths' in one && 'paths' in other)) return false;
    const [keys, others] = [one, other].map(({ paths }) => new Set(paths.map(pathKey)));
    return keys!.symmetricDifference(others!).size === 0;
  }
  return one.kind === other.kind && pathKey(one.path) === pathKey(other.path);
}

function pathKey(path: string): string {
  return path
    .normalize('NFC')
    .replace(/[\\/]+/g, '/')
    .replace(/^\/|\/$/g, '')
    .toLowerCase();
}

function withoutSlug(vaults: Vaults, slug: string): Vaults {
  const entries = Object.entries(vaults).map(([key, vault]) => [
    key,
    { ...vault, sites: vault.sites.filter((site) => site.slug !== slug) },
  ]);
  return Object.fromEntries(entries);
}

function write(vaults: Vaults): void {
  file.write({ version: 1, vaults }, 2, '\n');
}

function readVault({ sites, lastReport }: Record<string, unknown>): HostedVaultState {
  return {
    sites: Array.isArray(sites) ? sites.filter(isSite) : [],
    lastReport: isReport(lastReport) ? lastReport : null,
  };
}

function isSite(value: unknown): value is HostedSite {
  const { slug, url, title, publishedAt, notes, excluded, target } = recordOf(value);
  return (
    isValidSlug(slug) &&
    [url, title, publishedAt].every(isText) &&
    [notes, excluded].every(isCount) &&
    isTarget(recordOf(target))
  );
}

function isTarget({ kind, path, paths }: Record<string, unknown>): boolean {
  if (kind === 'selection') return Array.isArray(paths) && paths.length > 0 && paths.every(isText);
  return (kind === 'note' || kind === 'folder') && isText(path) && path !== '';
}

function isReport(value: unknown): value is HostedPublishReport {
  const { slug, url, at, published, excluded, privateLinksRemoved } = recordOf(value);
  const holds = (list: unknown, name: string) =>
    Array.isArray(list) &&
    list.map(recordOf).every((entry) => isText(entry.path) && isText(entry[name]));
  return (
    isValidSlug(slug) &&
    (url === null || isText(url)) &&
    isText(at) &&
    isCount(privateLinksRemoved) &&
    holds(published, 'url') &&
    holds(excluded, 'reason')
  );
}

function isText(value: unknown): boolean {
  return typeof value === 'string';
}
