// Sites that notes have online: made with one click, known to the hosted service and to this computer.

import type {
  HostedExclusion,
  HostedPublishErrorCode,
  HostedPublishRequest,
  UnpublishConfirmLabels,
} from '#features/publishing/common/hosted-contract.ts';
import type { PublishTarget } from './publish.ts';

export type HostedPublishResult =
  | {
      status: 'published';
      slug: string;
      url: string;
      /** The notes had a site already. */
      updated: boolean;
      /** How many notes. */
      published: number;
      excluded: HostedExclusion[];
    }
  | { status: 'cancelled' }
  /** The user wants another address than the one that was shown. */
  | { status: 'edit-slug'; proposedSlug: string; published: number; excluded: HostedExclusion[] }
  | HostedPublishFailure;

export interface HostedPublishFailure {
  status: 'error';
  error: HostedPublishErrorCode;
  detail?: string;
  excluded?: HostedExclusion[];
}

export type HostedUnpublishResult =
  | { status: 'unpublished' }
  | { status: 'cancelled' }
  | { status: 'error'; error: HostedPublishErrorCode };

/** A site as this computer remembers it. */
export interface HostedSite {
  slug: string;
  /** As the service confirmed it. */
  url: string;
  target: PublishTarget;
  title: string;
  /** ISO 8601, in UTC. */
  publishedAt: string;
  notes: number;
  excluded: number;
}

/** The site that shows a note or folder. */
export interface HostedSiteStatus {
  slug: string;
  url: string;
  kind: PublishTarget['kind'];
}

/** What became of the notes the last time. */
export interface HostedPublishReport {
  slug: string;
  url: string | null;
  at: string;
  published: { path: string; url: string }[];
  excluded: { path: string; reason: string }[];
  privateLinksRemoved: number;
}

/** Null stands for no limit. */
export interface HostedLimits {
  sites: number | null;
  deploysPerDay: number | null;
  maxBytes: number;
  maxFiles: number;
}

export interface HostedUsage {
  sites: number;
  deploysToday: number;
}

export interface HostedSiteList {
  /** Newest first. `missing`: the service does not know it; null: the service did not answer. */
  sites: (HostedSite & { status: 'live' | 'disabled' | 'missing' | null })[];
  reachable: boolean;
  limits?: HostedLimits;
  usage?: HostedUsage;
}

export interface HostedSiteChannels {
  'publish:oneClick': (request: HostedPublishRequest) => HostedPublishResult;
  'publish:hostedStatus': (paths: readonly string[]) => Record<string, HostedSiteStatus | null>;
  'publish:hostedList': () => HostedSiteList;
  'publish:unpublish': (slug: string, labels: UnpublishConfirmLabels) => HostedUnpublishResult;
  /** False when the site is not one of this vault. */
  'publish:copyLink': (slug: string) => boolean;
  'publish:openSite': (slug: string) => boolean;
  'publish:lastReport': () => HostedPublishReport | null;
}
