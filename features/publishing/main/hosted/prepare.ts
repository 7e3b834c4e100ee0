// Makes the site that is to go online, and refuses one that may not.

import type { HostedExclusion, HostedPublishRequest } from '../../common/hosted-contract.ts';
import { isBlockingLevel } from '../../common/leaks.ts';
import { targetName } from '../../common/site-slug.ts';
import type { BuildOptions, PublishBuild } from '../build/build.ts';
import { buildSiteArchive } from './archive.ts';
import { exclusionOf, motives } from './confirmation.ts';
import { PublishError } from './publish-error.ts';

export interface PreparedSite {
  report: PublishBuild['report'];
  excluded: HostedExclusion[];
  archive: ReturnType<typeof buildSiteArchive>;
}

/** Never the title of a note that stays private: it would be the address of the site, too. */
export function siteTitle(
  target: HostedPublishRequest['target'],
  publicTitle: (path: string) => string | undefined,
): string {
  return targetName(target, (first) => {
    for (const path of 'paths' in target ? target.paths : [first]) {
      const title = publicTitle(path);
      if (title !== undefined) return title;
    }
    return '';
  });
}

/** `baseUrl` is written into the site. */
export async function prepareSite(
  { target, lang }: HostedPublishRequest,
  build: (options: BuildOptions) => Promise<PublishBuild>,
  names: { siteTitle: string; baseUrl: string },
): Promise<PreparedSite> {
  const site = await build({ ...choiceOf(target), ...names, lang, maximal: true });
  const { report, files, folderNotes, unattributed, privateFindings } = site;
  const excluded = [
    ...site.excluded.map((step) => exclusionOf(step, lang)),
    ...(report.stayPrivate ?? []),
  ];
  if (folderNotes === 0) throw new PublishError('empty-folder');
  if (report.published.length === 0) throw new PublishError('nothing-to-publish', '', excluded);
  if (!report.scan.passed) {
    const blocking = privateFindings.filter(({ level }) => isBlockingLevel(level));
    const causes = (unattributed.length > 0 ? unattributed : blocking).map(
      ({ notePath: privateNote, rule, level }) => ({ privateNote, rule, level }),
    );
    throw new PublishError('blocked', motives(causes, lang), excluded);
  }
  try {
    return { report, excluded, archive: buildSiteArchive(files) };
  } catch (error) {
    throw withExcluded(error, excluded);
  }
}

/** What goes wrong once notes were left out tells of them too. */
export function withExcluded(error: unknown, excluded: HostedExclusion[]): unknown {
  if (!(error instanceof PublishError)) return error;
  return new PublishError(error.reason, error.detail, excluded);
}

function choiceOf(target: HostedPublishRequest['target']): BuildOptions {
  if ('paths' in target) return { paths: target.paths };
  return target.kind === 'folder' ? { folder: target.path, paths: [] } : { paths: [target.path] };
}
