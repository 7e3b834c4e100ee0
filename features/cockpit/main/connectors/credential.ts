// Services that know the user by one key, which is kept only once the service has taken it.

import { textOf } from '#base/common/records.ts';
import { SECRET_PRESENT } from '#base/common/storage/secrets.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import type { Connectors } from '#contract/channels/settings.ts';
import { changeConnectors } from './settings.ts';

type Answer = { ok: boolean };

interface Service<Missing extends string, Account extends Answer, Figures extends Answer> {
  missing: Missing;
  read(connectors: Connectors): { credential: string; enabled: boolean };
  with(connectors: Connectors, credential: string): Connectors;
  /** Asks the service whose it is. */
  check(credential: string): Promise<Account>;
  refresh(credential: string): Promise<Figures>;
}

export function createCredentialConnector<
  const Missing extends string,
  Account extends Answer,
  Figures extends Answer,
>(service: Service<Missing, Account, Figures>) {
  const stored = async () => service.read((await loadSettings()).connectors);
  return {
    /** The marker that pages see of a stored key stands for that key. */
    async connect(_event: unknown, sent: unknown) {
      const credential =
        sent === SECRET_PRESENT ? (await stored()).credential : textOf(sent).trim();
      if (credential === '') return refusal(service.missing);
      const account = await service.check(credential);
      if (account.ok) await changeConnectors((connectors) => service.with(connectors, credential));
      return account;
    },
    async status() {
      return { connected: (await stored()).credential !== '' };
    },
    async disconnect() {
      await changeConnectors((connectors) => service.with(connectors, ''));
      return { ok: true as const };
    },
    async refresh() {
      const { credential, enabled } = await stored();
      if (enabled !== true) return refusal('disabled');
      return credential === '' ? refusal('not_connected') : service.refresh(credential);
    },
  };
}
