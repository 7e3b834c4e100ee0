// An author of the library: what they are known for, their sources, and a conversation with them.

import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import type { LibraryViewNode, ViewGraph } from '../../common/corpus-graph.ts';
import { tensionsOf } from '../../common/display.ts';
import { countChip, kindLabel, swatch } from './figures.ts';
import { rowButton, section } from './rows.ts';
import { fillText, openPersona, type SideContext, sideHead } from './side-panel.ts';

export function createAuthorPanel(
  node: LibraryViewNode,
  shown: ViewGraph,
  context: SideContext,
): HTMLElement {
  const { operations, facts, selectSource } = context;
  const { members, id } = node;
  const name = node.author ?? node.title;
  const sources = translatePlural('library.count.sources', members.length);
  const about = textElement('p', '', translate('library.author.subtitle', { sources }));
  const cover = node.cover ?? members.find(({ cover }) => cover)?.cover;
  const dom = createElement(`
    <div class="biblio-side-body">
      <div class="biblio-stat"></div>
      <div class="biblio-acts"><button type="button" class="btn-primary" data-act="author-persona"></button></div>
      <div data-slot="persona" hidden></div><div data-slot="bio"></div><div data-slot="ideas"></div>
      <div data-slot="author-sources"></div>
    </div>`);
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  dom.prepend(sideHead({ ...node, cover }, about, context));

  const tensions = tensionsOf(shown, id);
  const stat = dom.querySelector('.biblio-stat')!;
  stat.append(countChip(members.length, 'library.noun.sources'));
  if (tensions.length > 0) stat.append(countChip(tensions.length, 'library.noun.tensions'));

  const talk = dom.querySelector<HTMLElement>('[data-act="author-persona"]')!;
  talk.textContent = translate('library.act.talkTo', { name });
  talk.addEventListener('click', () => {
    const folders = members.map(({ path }) => path);
    openPersona(slot('persona'), { personName: name, kind: 'author', folders }, operations);
  });

  const rows = members.map((source) => {
    const row = rowButton('biblio-author-source', source.title, kindLabel(source.kind));
    row.dataset.srcId = source.id;
    row.title = source.title;
    row.insertAdjacentHTML('afterbegin', swatch(source.kind));
    row.addEventListener('click', () => selectSource(source));
    return row;
  });
  slot('author-sources').append(section(translate('library.author.sourcesHeading'), ...rows));
  void tellAboutAuthor();
  return dom;

  async function tellAboutAuthor(): Promise<void> {
    await fillText(
      slot('bio'),
      translate('library.bio.loading', { author: name }),
      translate('library.bio.heading', { author: name }),
      facts.bios.ask(name, () => operations.authorBio(name)),
    );
    if (!dom.isConnected) return; // nobody waits for a second call
    await fillText(
      slot('ideas'),
      translate('library.ideas.loading'),
      translate('library.ideas.heading'),
      facts.ideas.ask(name, () => operations.authorKeyIdeas(name, members)),
    );
  }
}
