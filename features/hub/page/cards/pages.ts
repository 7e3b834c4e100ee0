// The pages that the assistant made: its digests on one card, all others on another.

import { translate, translatePlural } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createWidget } from './kit/create-widget.ts';
import { compactNumber } from './kit/formats.ts';
import { actionList, ctaButton, emptyState, statTile, unavailableState } from './kit/markup.ts';

const isDigest = (slug: string) => /digest/i.test(slug);
const byName = (a: string, b: string) => Number(a > b) - Number(a < b);

export const createDigestCard = pagesCard({
  id: 'digest',
  open: 'openPages',
  rows: 3,
  pick: (slugs) => slugs.filter(isDigest).sort((a, b) => byName(b, a)),
});

export const createPagesCard = pagesCard({
  id: 'artefacts',
  open: 'open',
  rows: 4,
  pick: (slugs) => slugs.filter((slug) => !isDigest(slug)).sort(byName),
});

interface PagesOptions {
  id: string;
  /** Name of the button's text. */
  open: string;
  rows: number;
  pick(slugs: string[]): string[];
}

function pagesCard({ id, open, rows, pick }: PagesOptions) {
  const say = (name: string) => translate(`dashgrid.w.${id}.${name}`);
  return createWidget({
    async read() {
      const list = getOrvane()?.kivoPages?.list;
      if (!list) return { slugs: null };
      const answer = await list();
      const slugs = pick(answer.ok ? answer.pages.map(({ slug }) => slug) : []);
      return { slugs: slugs.slice(0, rows), count: slugs.length };
    },
    draw({ slugs, count = 0 }, { host: { openPages } }) {
      if (!slugs) return unavailableState();
      if (count === 0) return emptyState(say('none'), ctaButton(say(open), 'pages', openPages));
      const list = actionList(slugs.map((title) => ({ act: 'pages', title })));
      return (
        statTile(compactNumber(count), translatePlural(`dashgrid.w.${id}.count`, count)) + list
      );
    },
    act: (_action, _data, { host }) => host.openPages?.(),
  });
}
