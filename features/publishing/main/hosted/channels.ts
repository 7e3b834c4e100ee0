// Sites online, as the pages ask for them.

import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { HostedClient } from '#features/models/main/hosted.ts';
import { openInBrowser } from '#shell/index.ts';
import type { Shell } from '#shell/types.ts';
import { followOwnChanges } from '#vault/main/watcher.ts';
import { resolvePublishApi } from './endpoint.ts';
import { readPublicTitle } from './note-title.ts';
import { createHostedPublishService, type HostedPublishDeps } from './service.ts';

export interface HostedPublishOptions
  extends Pick<HostedPublishDeps, 'vaultRoot' | 'build' | 'recordStats'> {
  shell: Pick<Shell, 'showMessageBox' | 'copyText'>;
  /** Who asks: all of the maker's services know the user by one account. */
  auth: HostedClient['auth'];
}

export function registerHostedPublishHandlers(options: HostedPublishOptions): void {
  const { shell, auth, ...rest } = options;
  const service = createHostedPublishService({
    ...rest,
    api: () => resolvePublishApi(process.env),
    fetch,
    async credentials(force) {
      const { bearer: token, deviceId: device } = await auth(force);
      return force && token === '' ? null : { token, device }; // none can be had without an account
    },
    publicTitle: (path) => readPublicTitle(options.vaultRoot, path),
    confirm: shell.showMessageBox,
    copy: shell.copyText,
    openExternal: openInBrowser,
  });
  followOwnChanges(options.vaultRoot, ({ action, paths: [from, to] }) => {
    if (from === undefined || to === undefined) return; // only a move has two paths
    if (action === 'undo') service.followMove(to, from);
    else service.followMove(from, to);
  });
  handleTyped('publish:oneClick', ({ window }, request) => service.oneClick(request, window));
  handleTyped('publish:hostedStatus', (_event, paths) => service.hostedStatus(paths));
  handleTyped('publish:hostedList', service.hostedList);
  handleTyped('publish:unpublish', ({ window }, slug, labels) =>
    service.unpublish(slug, labels, window),
  );
  handleTyped('publish:copyLink', (_event, slug) => service.copyLink(slug));
  handleTyped('publish:openSite', (_event, slug) => service.openSite(slug));
  handleTyped('publish:lastReport', service.lastReport);
}
