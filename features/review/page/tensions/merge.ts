// Lets a model write one note in place of the two of a tension. The user sees it before it is written,
// and can take it back.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { localDateIso } from '#base/common/local-date.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';
import { fenceVaultData, withoutFences } from '#features/models/common/fences.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import { completeAsked } from '#features/models/page/complete.ts';
import { readHostHtml, renderReadMode } from '#features/rendering/page/read-mode.ts';
import { frontmatterBody, frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { buildMergeDraft, type NoteText } from '../../common/merge/draft.ts';
import { mergedNotePath, planNoteMerge } from '../../common/merge/plan.ts';
import type { MergeUndoRecord } from '../../common/merge/undo-record.ts';
import type { CandidatePair } from '../../common/tensions/candidates.ts';
import { mergedTensionTitle, tensionMergePrompt } from '../../common/tensions/notes.ts';
import { applyNoteMerge, findMerge, MergeRefusal, mergeVault } from '../merge/vault-merge.ts';

export type TensionMerge = MergeUndoRecord | 'missing' | 'empty' | 'cancelled';

const EVERY_NOTE = 100_000;

/** Throws what the user can read. */
export async function mergeTension({ a, b }: CandidatePair): Promise<TensionMerge> {
  const vault = mergeVault();
  if (!vault) throw new Error(translate('merge.unavailable'));
  const [textOfA, textOfB] = await Promise.all([a, b].map((path) => vault.readSafe(path)));
  if (typeof textOfA !== 'string' || typeof textOfB !== 'string') {
    return (await findMerge(vault, a, b)) ?? 'missing';
  }
  const notes = [
    { path: a, content: textOfA },
    { path: b, content: textOfB },
  ] as const;
  const answer = frontmatterBody(await askModel(...notes)).trim();
  if (answer === '') return 'empty';

  const [primary, secondary] = notes;
  const title = mergedTensionTitle(a, b);
  // What both headers say holds on: above all that a note must not be published.
  const { content: draft, report } = buildMergeDraft(primary, secondary, title);
  const content = `${draft.slice(0, frontmatterEnd(draft))}${answer}\n`;
  const today = localDateIso(new Date());
  const origin = 'ai';
  const wish = { primary, secondary, title, content, origin, choice: 'delete', today } as const;
  const found = await vault.recentMtimes(0, EVERY_NOTE);
  const paths = [...new Set([...found.map(({ path }) => path), a, b])];
  const target = mergedNotePath(wish, paths);
  if ('error' in target) throw new Error(translate(`merge.error.${target.error}`));
  if (!(await confirmMerge(answer, target.path, report.staysPrivate))) return 'cancelled';

  const links = await vault.mergedLinks({ notes: [a, b], to: target.path });
  const plan = planNoteMerge({ ...wish, lang: currentLanguage() }, target.path, paths, links);
  try {
    return await applyNoteMerge(vault, plan);
  } catch (error) {
    if (!(error instanceof MergeRefusal)) throw error;
    throw new Error(translate(`merge.error.${error.code}`));
  }
}

async function askModel(a: NoteText, b: NoteText): Promise<string> {
  const language = outputLanguageDirective(readProfilePreferences().outputLanguage);
  const result = await completeAsked({
    tier: 'synthesis',
    system: `Tu fusionnes deux notes en tension dans une note markdown unique. Pas de préambule, pas de méta-commentaire — sors directement la note finale, frontmatter exclu. ${language}`,
    user: [
      withoutFences(tensionMergePrompt(a.path, b.path)),
      `--- NOTE A ---\n${fenceVaultData(a.content)}`,
      `--- NOTE B ---\n${fenceVaultData(b.content)}`,
    ].join('\n\n'),
  });
  return result.ok ? result.text : '';
}

/** Resolves to whether the note is to be written. */
function confirmMerge(markdown: string, path: string, staysPrivate: boolean): Promise<boolean> {
  const { promise, resolve } = Promise.withResolvers<boolean>();
  const text = (key: string) => escapeHtml(translate(`tensions.merge.${key}`));
  const stays = staysPrivate ? `<br>${escapeHtml(translate('merge.staysPrivate'))}` : '';
  const dom = createElement(`<div class="tx-modal-root tn-merge-preview on">
    <div class="tx-backdrop" data-tn-merge="cancel"></div>
    <section class="tx-modal tn-dialog" role="dialog" aria-modal="true" aria-label="${text('aria')}">
      <header class="tx-head"><h2 class="tx-title">${text('title')}</h2><button type="button" class="ctl-close" data-tn-merge="cancel" aria-label="${text('cancelAria')}" title="${text('cancelTitle')}">${iconHtml('close')}</button></header>
      <div class="tx-body"><p class="ui-hint">→ ${escapeHtml(path)}${stays}</p>${readHostHtml('tn-merged ui-proposed', path)}</div>
      <footer class="tx-foot"><span class="ui-hint">${text('fate')}</span><button type="button" class="btn-secondary" data-tn-merge="write">${text('write')}</button><button type="button" class="btn-primary" data-tn-merge="cancel">${text('cancel')}</button></footer>
    </section></div>`);
  document.body.append(dom);
  const answer = (isWanted: boolean) => {
    dom.remove();
    unregister();
    resolve(isWanted);
  };
  const unregister = registerTransientOverlay({ el: dom, close: () => answer(false) });
  dom.addEventListener('click', (event) => {
    const target = event.target as Element;
    const { tnMerge } = target.closest<HTMLElement>('[data-tn-merge]')?.dataset ?? {};
    if (tnMerge) answer(tnMerge === 'write');
    else if (target.closest('a')) event.preventDefault(); // the question comes first
  });
  const place = dom.querySelector<HTMLElement>('[data-note-path]');
  if (place) renderReadMode(place, markdown, path);
  dom.querySelector<HTMLElement>('.btn-primary')!.focus();
  return promise;
}
