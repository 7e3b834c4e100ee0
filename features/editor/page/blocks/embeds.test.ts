import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { openEditor } from '../testing.ts';
import { setQuizRuntime, setVisualsRuntime, type VisualPainter } from './runtimes.ts';

const FLOW = 'flow-of-time-0a1b2c';
const GONE = 'gone-0a1b2c';

/** Draws each visual as its name. */
function drawVisuals() {
  const opened: string[] = [];
  const painter = (tag: string, className: string): VisualPainter => ({
    create() {
      const element = document.createElement(tag);
      element.className = className;
      return element;
    },
    async render(element, { target }) {
      element.textContent = target;
      element.dataset.visualPath = `_orvane-visuals/${target}.md`;
      return target !== GONE;
    },
    refresh() {},
    release() {},
  });
  setVisualsRuntime({
    findVisualEmbeds: (text) =>
      Array.from(text.matchAll(/!\[\[([^[\]\n]+)\]\]/g), ({ index, 0: embed, 1: target = '' }) => {
        const end = index + embed.length;
        const isAlone = /(?:^|\n)$/.test(text.slice(0, index)) && /^(?:\n|$)/.test(text.slice(end));
        return { target, display: isAlone ? 'block' : 'inline', start: index, end };
      }),
    open: (path) => opened.push(path),
    heightEstimate: () => 260,
    figures: painter('figure', 'zv-figure'),
    minis: painter('span', 'zv-mini'),
  });
  onTestFinished(() => setVisualsRuntime(null));
  return opened;
}

test.each([
  ['between blank lines', `a\n\n![[${FLOW}]]\n\nb`, 1, 0],
  ['below a heading', `# a\n![[${FLOW}]]`, 1, 0],
  ['right behind the header', `---\na: b\n---\n![[${FLOW}]]\n\nb`, 1, 0],
  ['right below text', `a\n![[${FLOW}]]\n\nb`, 0, 1],
  ['in a sentence', `so ![[${FLOW}]] goes`, 0, 1],
  ['in code', `so \`![[${FLOW}]]\` goes`, 0, 0],
  ['in the text of a link', `so [a ![[${FLOW}]] b](https://a.b) goes`, 0, 0],
  ['that is a note', 'a\n\n![[Note]]\n\nb', 0, 0],
])('an embed %s', (_case, text, figures, minis) => {
  drawVisuals();
  const { parent, view } = openEditor(`${text}\n\nend|`, { notePath: () => 'N.md' });
  const count = (selector: string) => parent.querySelectorAll(selector).length;
  expect(view.state.selection.main.head).toBe(text.length + 5);
  expect([count('.zv-figure'), count('.zv-mini')]).toEqual([figures, minis]);
});

test('a click shows the embed, and with Ctrl opens a small visual', async () => {
  const opened = drawVisuals();
  const text = `![[${FLOW}]]\n\nso ![[${FLOW}]] goes`;
  const { parent, view } = openEditor(`${text}\n\nend|`, { notePath: () => 'N.md' });
  await userEvent.click(parent.querySelector('.zv-mini')!, { modifiers: ['Control'] });
  expect(opened).toEqual([`_orvane-visuals/${FLOW}.md`]);
  await userEvent.click(parent.querySelector('.zv-figure')!);
  expect([view.state.selection.main.head, parent.querySelector('.zv-figure')]).toEqual([0, null]);
});

test('what proves to be no visual stays text, and so do all embeds of no note', async () => {
  drawVisuals();
  const { parent } = openEditor(`![[${GONE}]]\n\nend|`, { notePath: () => 'N.md' });
  expect(parent.querySelector('.zv-figure')).not.toBeNull();
  await expect.poll(() => parent.querySelector('.zv-figure')).toBeNull();
  const { parent: bare } = openEditor(`![[${FLOW}]]\n\nend|`);
  expect(bare.querySelector('.zv-figure')).toBeNull();
});

test('a quiz shows as its card until one double-clicks beside its buttons', async () => {
  setQuizRuntime({
    scanQuizFences: () => [{ ordinal: 0, title: null, body: 'Q: a', openLine: 4, closeLine: 6 }],
    renderQuizCard({ path, noteTitle, body }) {
      const card = document.createElement('p');
      card.innerHTML = `${path} ${noteTitle} ${body} <button>Run</button>`;
      return card;
    },
  });
  onTestFinished(() => setQuizRuntime(null));
  const text = '---\ntitle: T\n---\n\n```quiz\nQ: a\n```\n\nend|';
  const { parent } = openEditor(text, { notePath: () => 'N.md' });
  const card = () => parent.querySelector('.cm-lp-quiz');
  expect(card()!.textContent).toBe('N.md T Q: a Run');
  await userEvent.dblClick(card()!.querySelector('button')!);
  expect(card()).not.toBeNull();
  await userEvent.dblClick(card()!, { position: { x: 5, y: 5 } });
  expect(card()).toBeNull();
});
