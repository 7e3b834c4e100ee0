/*
 * Renders Markdown in read mode with a plain object standing for the vault, and checks what
 * becomes of the embeds in it. Each test builds its notes with note() or drawing(), hands them to
 * show(), and compares the page with what it expects. Reading and drawing go on after show()
 * returns, so results are mostly polled for. The runtime and the mounter are set anew by each
 * show(), before the text is rendered.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { setTheme } from '#base/page/theme.ts';
import { renderReadMode, setEmbedMounter } from '#features/rendering/page/read-mode.ts';
import { say, specOf } from '../../common/testing-specs.ts';
import { anchorSelection } from '../../common/text/anchors.ts';
import { serializeVisualNote, visualNotePath } from '../../common/text/note-file.ts';
import { refreshVisual } from './live.ts';
import { mountVisualEmbeds } from './mount.ts';
import './paint.ts'; // else a test waits until it is loaded
import { setVisualsRuntime } from './runtime.ts';

/**
 * Ids go by position: the words A and B get s0 and s1, so another word in the same place keeps its
 * id.
 */
const steps = (...words: string[]) => words.map((word, i) => ({ id: `s${i}`, label: say(word) }));
/**
 * The source is the whole text "Un. Deux." of the host. The text that a test gives to show()
 * thereby decides whether the drawing is ready, stale or without its source.
 */
const drawing = (title: string, ...words: string[]) => {
  const spec = specOf({ type: 'pipeline', steps: steps(...words) }, title);
  return { ...spec, source: anchorSelection('Un. Deux.', 'whole', 'Hôte.md') };
};

function show(text: string, files: Record<string, string>) {
  const setDisplay = vi.fn();
  setVisualsRuntime({
    io: {
      // Reads the object at each call, so a test can change a note after mounting and have it read
      // again.
      readNote: async (path) => files[path] ?? null,
      resolveLink: (name) => (files[`${name}.md`] === undefined ? null : `${name}.md`),
    },
    actions: { open: vi.fn(), setDisplay },
  });
  const root = document.createElement('div');
  root.className = 'zr-content';
  // It has to be in the document: live drawings are woken only while connected, and widths need a
  // layout.
  document.body.append(root);
  onTestFinished(() => root.remove());
  setEmbedMounter(mountVisualEmbeds);
  renderReadMode(root, text, 'Hôte.md', null);
  return { root, setDisplay };
}

/**
 * In document order, with absent parts dropped: a mini has no display or reason here and gives
 * "zv-mini stale".
 */
const states = (root: Element) =>
  Array.from(root.querySelectorAll<HTMLElement>('.zv-figure, .zv-mini'), ({ className, dataset }) =>
    [className, dataset.display, dataset.state, dataset.reason].filter(Boolean).join(' '),
  );
const note = (...given: Parameters<typeof drawing>) =>
  serializeVisualNote(drawing(...given), { sourceLink: 'Hôte' });

test('each embed shows what it names, and stays a link where that is no drawing', async () => {
  const { source } = drawing('Vide');
  const series = [{ points: [] }];
  // A chart without a single point: its embed is expected to stay a link.
  const withoutValues = { ...specOf({ type: 'chart', kind: 'bar', series }), source };
  const { root, setDisplay } = show(
    [
      '![[trois-aaaaaa]]',
      '![[trois-aaaaaa|page]]',
      'Un ![[trois-aaaaaa]] et ![[longue-bbbbbb]].',
      '- ![[trois-aaaaaa]]',
      '![[absent-cccccc]]',
      '![[note-dddddd]]',
      'Un ![[vide-eeeeee]].',
    ].join('\n\n'),
    {
      [visualNotePath('trois-aaaaaa')]: note('Trois', 'A', 'B', 'C'),
      [visualNotePath('longue-bbbbbb')]: note('Longue', 'A', 'B', 'C', 'D', 'E'),
      'note-dddddd.md': 'une note',
      [visualNotePath('vide-eeeeee')]: serializeVisualNote(withoutValues, { sourceLink: 'Hôte' }),
    },
  );
  await expect
    .poll(() => states(root))
    .toEqual([
      'zv-figure block stale',
      'zv-figure page stale',
      'zv-mini stale',
      'zv-mini oversize',
      'zv-figure block missing ref-missing',
    ]);
  const links = () => root.querySelectorAll('a.zr-wiki').length;
  // The three are the embed in the list, the plain note and the empty chart.
  await expect.poll(links).toBe(3);
  // Mounting again, with a text that ends inside an embed, must leave these links as they are.
  mountVisualEmbeds(root, { path: 'Hôte.md', text: '![[' });
  expect(links()).toBe(3);
  root.querySelector<HTMLElement>('.zv-mini__promote')!.click();
  const path = visualNotePath('longue-bbbbbb');
  expect(setDisplay).toHaveBeenCalledWith(path, 'block', root.querySelectorAll('.zv-mini')[1]);
});

test('a source that another program renamed is known by its words', async () => {
  const stray = serializeVisualNote(drawing('Trois', 'A', 'B'), { sourceLink: 'Ancien nom' });
  // The note now names a source path that is not among the files, so only the words of the host
  // can tell where it belongs.
  const moved = stray.replace('"path": "Hôte.md"', '"path": "Ancien nom.md"');
  const text = 'Un. Deux.\n\n![[trois-aaaaaa]]';
  const { root } = show(text, { [visualNotePath('trois-aaaaaa')]: moved });
  await expect.poll(() => states(root)).toEqual(['zv-figure block ready']);
  // With "Un. Dix." neither the path nor the words are found any more.
  const other = show(text.replace('Deux', 'Dix'), { [visualNotePath('trois-aaaaaa')]: moved });
  await expect.poll(() => states(other.root)).toEqual(['zv-figure block missing source-missing']);
});

test('a drawing follows its note, its source and the colours of the page', async () => {
  const path = visualNotePath('trois-aaaaaa');
  const files = { [path]: note('Trois', 'A', 'B'), 'Hôte.md': 'Un. Deux.' };
  const text = 'Un. Deux.\n\n![[trois-aaaaaa]]';
  const { root } = show(text, files);
  // The picture is a data URL; decoded, the words of the drawing can be searched in it.
  const image = () => decodeURIComponent(root.querySelector('img')?.src ?? '');
  await expect.poll(() => states(root)).toEqual(['zv-figure block ready']);

  setTheme('light');
  onTestFinished(() => setTheme('dark'));
  const light = image();
  files[path] = note('Trois', 'A', 'Zèbre');
  // Changing the file alone wakes nothing: this call forgets what was read and refreshes the
  // drawings that name the note.
  refreshVisual(path);
  await expect.poll(image).toContain('Zèbre');
  setTheme('dark');
  expect(image()).not.toBe(light);

  // The same page with another text, and one paragraph more.
  const figure = root.querySelector('.zv-figure');
  root.insertAdjacentHTML(
    'beforeend',
    '<p>!<a class="zr-wiki" data-target="trois-aaaaaa">x</a></p>',
  );
  mountVisualEmbeds(root, { path: 'Hôte.md', text: text.replace('Deux', 'Trois') });
  await expect.poll(() => states(root)).toEqual(['zv-figure block stale', 'zv-figure block stale']);
  // The same element has to survive the second mount, not merely an equal one.
  expect(root.querySelector('.zv-figure')).toBe(figure);
});

test('a drawing takes another shape where its pane gets narrow', async () => {
  const text = '![[trois-aaaaaa]]';
  const path = visualNotePath('trois-aaaaaa');
  const { root } = show(text, { [path]: note('Trois', 'Évapore', 'Condense', 'Retombe', 'Coule') });
  root.style.width = '900px';
  // Both sizes are 0 until the picture has loaded, which counts as not high.
  const isHigh = () => {
    const { naturalWidth = 0, naturalHeight = 0 } = root.querySelector('img') ?? {};
    return naturalWidth > 0 && naturalHeight > naturalWidth;
  };
  await expect.poll(() => root.querySelector('img')?.naturalWidth).toBeGreaterThan(300);
  expect(isHigh()).toBe(false);
  // Nothing is mounted again: the observer on the figure has to notice. At 260 the width is
  // stepped down to 6 * 40 = 240, which is also the least a figure is drawn for.
  root.style.width = '260px';
  await expect.poll(isHigh).toBe(true);
});
