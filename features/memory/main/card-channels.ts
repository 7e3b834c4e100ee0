// The routine cards, and the routines that are not to be proposed again.

import { recordOf, textOf } from '#base/common/records.ts';
import { answering, refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { createQueue } from '#base/main/queue.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import {
  CARD_REJECTED_FILENAME,
  CARD_SLUG_RE,
  CARDS_DIR,
  makeCardFile,
  parseCardFile,
} from '../common/cards.ts';
import { CARD_REJECTED_MAX, pushCardRejected } from '../common/profile-lines.ts';
import { textsOf } from '../common/stored-values.ts';
import { readFolder, readRejected, unlessDenied, writeJson } from './files.ts';
import { identityVaultRoot } from './identity.ts';

const REJECTED_PATH = `${CARDS_DIR}/${CARD_REJECTED_FILENAME}`;

export function registerCardHandlers(): void {
  handleTyped('card:read', async () => {
    const root = identityVaultRoot();
    if (root === undefined) return { cards: [], rejected: [] };
    const [cards, rejected] = await Promise.all([
      readFolder(root, CARDS_DIR, parseCardFile),
      readRejected(root, REJECTED_PATH, CARD_REJECTED_MAX).catch(unlessDenied([])),
    ]);
    return { cards: cards.sort((a, b) => a.card.localeCompare(b.card)), rejected };
  });
  handleRegisteredWrite('card:write', async (_event, payload) => {
    const root = identityVaultRoot();
    const content = recordOf(payload);
    const card = textOf(content.card);
    if (!CARD_SLUG_RE.test(card)) return refusal('invalid_slug');
    if (root === undefined) return refusal('no_vault_root');
    return answering('card', async () => {
      await writeJson(root, `${CARDS_DIR}/${card}.json`, makeCardFile(card, content));
      return { ok: true };
    });
  });
  /** Two routines may be refused at once. */
  const inTurn = createQueue();
  handleRegisteredWrite('card:reject', async (_event, slugs) => {
    const root = identityVaultRoot();
    const sent = textsOf(slugs);
    if (root === undefined) return refusal('no_vault_root');
    if (sent.length === 0) return { ok: true };
    const refused = sent.filter((slug) => CARD_SLUG_RE.test(slug));
    return answering('card', () =>
      inTurn(async () => {
        const rejected = await readRejected(root, REJECTED_PATH, CARD_REJECTED_MAX);
        await writeJson(root, REJECTED_PATH, { rejected: pushCardRejected(rejected, refused) });
        return { ok: true };
      }),
    );
  });
}
