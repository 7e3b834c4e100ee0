// What each kind of card shows: its name in the margin, one thought in the column.

import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import { daysText } from '#base/page/spans.ts';
import { noteBaseName, withoutMd } from '#vault/common/paths/entries.ts';
import {
  type ActionQueueCard,
  type BriefingCard,
  type BriefingFact,
  type ExtTaskCard,
  type FullCard,
  type IdentityCard,
  type MemoryRuleCard,
  type RecallCard,
  type ResurfaceCard,
  type ReviewDueCard,
  RITUAL_KIND_TEXTS,
  type UniverseTodayCard,
} from '../../common/resurface/ritual-cards.ts';
import { renderRecallCard } from '../recall/view.ts';
import { reviewTitle } from '../schedule.ts';
import { addedKey, type LineDecisions, removedKey } from './cards/identity.ts';

type Values = Record<string, string | number>;

const say = (key: string, values: Values = {}) => escapeHtml(translate(`resurface.${key}`, values));
const plural = (key: string, n: number, values: Values = {}) =>
  escapeHtml(translatePlural(`resurface.${key}`, n, values));

export function cardBodyHtml(card: ResurfaceCard, decisions: LineDecisions): string {
  const found = card.kind === 'new-connection' && !card.empty ? card.source : undefined;
  const kind = found ? `resurface.connection.${found}` : RITUAL_KIND_TEXTS[card.kind];
  const body = card.empty
    ? `<p class="dr-card-excerpt">${say('empty.body')}</p><p class="dr-card-meta">${escapeHtml(translate(card.reason))}</p>`
    : fullBody(card, decisions);
  return `<p class="dr-card-kind">${escapeHtml(translate(kind))}</p><div class="dr-card-body">${body}</div>`;
}

function fullBody(card: FullCard, decisions: LineDecisions): string {
  switch (card.kind) {
    case 'past-self':
      return (
        title(card.noteTitle) +
        meta(
          `${say('pastSelf.age', { n: daysText(card.ageDays) })} · ${escapeHtml(withoutMd(card.notePath))}`,
        ) +
        excerpt(card.excerpt) +
        hint('pastSelf.hint')
      );
    case 'tension': {
      const { aPath, bPath, aExcerpt, bExcerpt, reason } = card;
      return `<div class="dr-pair">${side('noteA', aPath, aExcerpt)}
        <p class="dr-vs"><span>${say('tension.contradicts')}</span></p>${side('noteB', bPath, bExcerpt)}</div>
        <p class="dr-reason">${escapeHtml(reason)}</p>${hint('tension.hint')}`;
    }
    case 'srs-due': {
      const ease = card.ease.toLocaleString(currentLocale(), { maximumFractionDigits: 2 });
      return (
        title(reviewTitle(card.nodeId)) +
        meta(say('srsDue.meta', { n: card.daysOverdue, ease })) +
        hint('srsDue.hint')
      );
    }
    case 'new-connection': {
      const { fromPath, toPath, cluster, score, source, why } = card;
      const isFringe = source === 'fringe';
      const told = say(`newConnection.${isFringe ? 'fringeMeta' : 'meta'}`, {
        cluster,
        score: Math.round(score * 100),
      });
      return (
        title(`${noteBaseName(fromPath)} → ${noteBaseName(toPath)}`) +
        meta(isFringe && why ? `${told} · ${escapeHtml(why)}` : told) +
        hint(`newConnection.${isFringe ? 'fringeHint' : 'hint'}`)
      );
    }
    case 'blindspot': {
      const { cluster, daysSince: days, noteCount: count, entryPath } = card;
      const target = entryPath ? meta(`${say('blindspot.target')} ${cardLink(entryPath)}`) : '';
      return (
        title(cluster) +
        meta(plural('blindspot.meta', count, { days: daysText(days) })) +
        target +
        hint('blindspot.hint')
      );
    }
    case 'model-lens': {
      const model = card.modelPath
        ? ` · ${cardLink(card.modelPath, translate('resurface.modelLens.openModel'))}`
        : '';
      const applied = `${say('modelLens.appliedTo')} ${cardLink(card.targetPath, card.targetTitle)}`;
      const why =
        card.whyNow &&
        `<p class="dr-reason"><span class="dr-label">${say('modelLens.whyNow')}</span> ${inlineMarkdown(card.whyNow)}</p>`;
      return (
        title(card.modelTitle) +
        meta(applied + model) +
        excerpt(card.insight) +
        why +
        hint('modelLens.hint')
      );
    }
    case 'recall':
      return card.active || !(card.revealed || card.resolved)
        ? renderRecallCard(card)
        : simpleRecall(card);
    case 'briefing':
      return briefingBody(card);
    case 'universe-today':
      return universeBody(card);
    case 'identity':
      return identityBody(card, decisions);
    case 'ext-task':
      return extTaskBody(card);
    case 'review-due':
      return reviewBody(card);
    case 'action-queue':
      return actionBody(card);
    case 'memory-rule':
      return ruleBody(card);
  }
}

function side(label: 'noteA' | 'noteB', path: string, text: string | undefined): string {
  const name = noteBaseName(path);
  return `<div><q>${text ? inlineMarkdown(text) : escapeHtml(name)}</q>
    <small>${say(`tension.${label}`)} · ${escapeHtml(withoutMd(path))}</small></div>`;
}

function briefingBody({ items, moreCount, newFolders }: BriefingCard): string {
  const rows = items.map(({ path, title, change, facts }) => {
    const told = [say(`briefing.${change}`), ...facts.map(factText)].join(' · ');
    return `<li data-brief="${escapeHtml(path)}">${cardLink(path, title)}<small>${told}</small></li>`;
  });
  const folders = newFolders.map(
    ({ name, noteCount }) =>
      `<li class="dr-brief-more">${plural('briefing.folder', noteCount, { name })}</li>`,
  );
  const more =
    moreCount > 0 ? `<li class="dr-brief-more">${plural('briefing.more', moreCount)}</li>` : '';
  return `<ul class="dr-brief">${rows.join('')}${more}${folders.join('')}</ul>${hint('briefing.hint')}`;
}

function factText({ kind, n, withPath = '' }: BriefingFact): string {
  if (kind !== 'tension') return plural(`briefing.fact.${kind}`, n);
  return say(`briefing.fact.${n > 0 ? 'tensionMore' : 'tension'}`, {
    title: noteBaseName(withPath),
    n,
  });
}

function universeBody({ noteCount, topFolders, tension, connection }: UniverseTodayCard): string {
  const list = topFolders.map(({ name, count }) => `${name} (${count})`).join(' · ');
  const pair = tension
    ? `${say('universe.tension')} ${cardLink(tension.aPath)} ↔ ${cardLink(tension.bPath)}`
    : connection &&
      `${say('universe.connection')} ${cardLink(connection.fromPath)} → ${cardLink(connection.toPath)}`;
  return `<h3 class="dr-card-title">${plural('universe.notes', noteCount)}</h3>
    ${list ? meta(say('universe.folders', { list })) : ''}
    ${pair ? `<p class="dr-reason">${pair}</p>` : ''}${hint('universe.hint')}`;
}

/** A recall of an earlier version, without a question. */
function simpleRecall({
  title: name,
  daysAgo,
  excerpt: text,
  path,
  resolved,
  target,
}: RecallCard): string {
  const state =
    resolved === 'again' ? (target < 7 ? 'againSoon' : 'againLast') : (resolved ?? 'remembered');
  const answer = resolved
    ? `<p class="dr-reason">${say(`recall.resolved.${state}`)}</p>`
    : acts(
        button('btn-secondary', 'data-rc="remembered"', 'recall.remembered'),
        button('btn-ghost', 'data-rc="again"', 'recall.again'),
      );
  return (
    title(name) +
    meta(say('recall.meta', { n: daysText(daysAgo) })) +
    excerpt(text) +
    meta(cardLink(path, translate('resurface.recall.open'))) +
    answer +
    hint('recall.hintRevealed')
  );
}

function identityBody(card: IdentityCard, decisions: LineDecisions): string {
  const { resolved, condenseFailed = [], proposal, origin, coldStart, corpusNoteCount: n } = card;
  if (resolved) {
    const full = condenseFailed.length > 0 ? meta(say('identity.condenseFailed')) : '';
    return `<p class="dr-card-excerpt">${say(`identity.${resolved}`)}</p>${full}`;
  }
  const from = coldStart ? '.coldstart' : origin === 'vault' ? '' : `.${origin}`;
  const line = (
    text: string,
    key: string,
    [yes, no]: readonly [string, string],
    labels: string[],
  ) => {
    const pressed = (choice: string) => `aria-pressed="${decisions.get(key) === choice}"`;
    const isOff = [no, 'confirm'].includes(decisions.get(key) ?? '') ? ' off' : '';
    const choice = (name: string, label: string) =>
      `<button type="button" class="btn-ghost btn-sm" data-iddecide="${name}" data-idkey="${key}" ${pressed(name)}>${say(label)}</button>`;
    return `<div class="dr-line${isOff}"><span>${escapeHtml(text.replace(/^-\s+/, ''))}</span>
      ${choice(yes, labels[0]!)}${choice(no, labels[1]!)}</div>`;
  };
  const sections = Object.values(proposal).map(({ field, added, removed }) => {
    if (added.length + removed.length === 0) return '';
    const news = added.map((text, at) =>
      line(text, addedKey(field, at), ['accept', 'reject'], ['identity.accept', 'identity.refuse']),
    );
    const old = removed.map((text, at) =>
      line(
        text,
        removedKey(field, at),
        ['confirm', 'keep'],
        ['identity.confirmRemove', 'identity.keep'],
      ),
    );
    const intro = old.length > 0 ? `<h4>${say('identity.removedIntro')}</h4>` : '';
    return `<h4>${say(`identity.section.${field}`)}</h4>${news.join('')}${intro}${old.join('')}`;
  });
  return `<h3 class="dr-card-title">${say('identity.title')}</h3>
    ${meta(say(`identity.header${from}`, coldStart ? {} : { n }))}
    <div class="dr-proposal ui-proposed">${sections.join('')}</div>
    ${acts(
      button('btn-secondary btn-sm', 'data-idglobal="acceptAll"', 'identity.acceptAll'),
      button('btn-ghost btn-sm', 'data-idglobal="ignore"', 'identity.ignore'),
    )}${hint('identity.hint')}`;
}

function extTaskBody({ task, resolved }: ExtTaskCard): string {
  const head = title(task.title);
  if (resolved) return `${head}<p class="dr-reason">${say(`extTask.resolved.${resolved}`)}</p>`;
  const dateOf = (iso: string) => {
    const date = new Date(iso);
    const format = { weekday: 'short', day: 'numeric', month: 'short' } as const;
    const time = { hour: '2-digit', minute: '2-digit' } as const;
    return Number.isNaN(date.getTime())
      ? '—'
      : date.toLocaleString(currentLocale(), { ...format, ...time });
  };
  return `${head}${meta(say('extTask.meta', { list: task.list, due: dateOf(task.dueISO) }))}
    <p class="dr-reason">${say('extTask.header', { n: task.deferredCount })}</p>
    ${acts(
      button('btn-secondary', 'data-xt="done"', 'extTask.done'),
      button('btn-ghost', 'data-xt="postpone"', 'extTask.postpone', {
        date: dateOf(task.postponeToISO),
      }),
      button('btn-ghost', 'data-xt="left"', 'extTask.left'),
    )}${hint('extTask.hint')}`;
}

function reviewBody({
  title: name,
  resolved,
  daysOverdue: n,
  reviewOn,
  excerpt: text,
}: ReviewDueCard): string {
  if (resolved) {
    return `${title(name)}<p class="dr-reason">${say(`reviewDue.resolved.${resolved}`)}</p>`;
  }
  const day = new Date(`${reviewOn}T12:00`);
  const date = Number.isNaN(day.getTime())
    ? reviewOn
    : day.toLocaleDateString(currentLocale(), { day: 'numeric', month: 'short' });
  return `${title(name)}${meta(n > 0 ? say('reviewDue.meta', { date, n }) : say('reviewDue.metaToday'))}
    ${excerpt(text)}${acts(
      button('btn-secondary', 'data-rv="open"', 'reviewDue.open'),
      button('btn-ghost', 'data-rv="later"', 'reviewDue.later'),
    )}${hint('reviewDue.hint')}`;
}

function actionBody({ actions, decided = {} }: ActionQueueCard): string {
  const sections = actions.map(({ id, title: name, trigger, steps }) => {
    const state = decided[id];
    const data = (choice: string) => `data-aq="${choice}" data-aqid="${escapeHtml(id)}"`;
    const buttons = state
      ? `<small>${say(`actionQueue.${state}`)}</small>`
      : button('btn-ghost btn-sm', data('accept'), 'actionQueue.accept') +
        button('btn-ghost btn-sm', data('refuse'), 'actionQueue.refuse');
    const listed = steps
      .map((step) => `<li>${escapeHtml(step.replace(/^-\s+/, ''))}</li>`)
      .join('');
    return `<div class="dr-line"><span><b>${escapeHtml(name)}</b>
      <small>${say('actionQueue.trigger', { trigger })}</small><ul class="dr-steps">${listed}</ul></span>${buttons}</div>`;
  });
  const head =
    actions.length === 1
      ? say('actionQueue.headerOne')
      : say('actionQueue.headerMany', { n: actions.length });
  return `<h3 class="dr-card-title">${head}</h3><div class="dr-proposal ui-proposed">${sections.join('')}</div>${hint('actionQueue.hint')}`;
}

function ruleBody({ rule, fromCorrections: n, resolved }: MemoryRuleCard): string {
  const answer = resolved
    ? `<p class="dr-reason">${say(`memoryRule.${resolved}`)}</p>`
    : acts(
        button('btn-secondary', 'data-mr="accept"', 'memoryRule.accept'),
        button('btn-ghost', 'data-mr="refuse"', 'memoryRule.refuse'),
      );
  return `<h3 class="dr-card-title">${say('memoryRule.header', { n })}</h3>
    <div class="dr-proposal ui-proposed"><div class="dr-line"><span>${escapeHtml(rule)}</span></div></div>${answer}${hint('memoryRule.hint')}`;
}

function cardLink(path: string, label = noteBaseName(path)): string {
  return `<button type="button" class="dr-card-link" data-open="${escapeHtml(path)}">${escapeHtml(label)}</button>`;
}

function button(look: string, data: string, key: string, values: Values = {}): string {
  return `<button type="button" class="${look}" ${data}>${say(key, values)}</button>`;
}

function acts(...buttons: string[]): string {
  return `<div class="dr-acts">${buttons.join('')}</div>`;
}

function title(text: string): string {
  return `<h3 class="dr-card-title">${escapeHtml(text)}</h3>`;
}

function meta(html: string): string {
  return `<p class="dr-card-meta">${html}</p>`;
}

function excerpt(text: string): string {
  return text ? `<p class="dr-card-excerpt">${inlineMarkdown(text)}</p>` : '';
}

function hint(key: string): string {
  return `<p class="dr-card-hint">${say(key)}</p>`;
}

/** Bold, italic, code and struck words of a sentence. */
export function inlineMarkdown(text: string): string {
  return escapeHtml(text)
    .replace(/`([^`]+)`/g, '<code>$1</code>')
    .replace(/\*\*(.+?)\*\*|__(.+?)__/g, (_, a = '', b = '') => `<strong>${a || b}</strong>`)
    .replace(/(?<!\*)\*(?!\*)([^*]+)\*(?!\*)/g, '<em>$1</em>')
    .replace(/~~(.+?)~~/g, '<s>$1</s>');
}
