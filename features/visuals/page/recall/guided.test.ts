import { expect, onTestFinished, test } from 'vitest';
import { say, specOf } from '../../common/testing-specs.ts';
import { serializeVisualNote, visualNotePath } from '../../common/text/note-file.ts';
import { createVisualizeController } from '../create/sessions.ts';
import { createVisualFigure } from '../show/figure.ts';
import { renderVisualFigure } from '../show/figures.ts';
import { setVisualsRuntime } from '../show/runtime.ts';
import { recallVisual } from './guided.ts';

test('the drawing hides its words while one is asked for them', async () => {
  const steps = ['Évapore', 'Retombe'].map((word, at) => ({ id: `s${at}`, label: say(word) }));
  const text = serializeVisualNote(specOf({ type: 'pipeline', steps }), { sourceLink: 'Cycle' });
  const path = visualNotePath('cycle-aaaaaa');
  setVisualsRuntime({
    io: { readNote: async (asked) => (asked === path ? text : null), resolveLink: () => null },
    actions: {},
  });
  const sheet = document.createElement('div');
  const figure = createVisualFigure({ display: 'large', actions: {} });
  sheet.append(figure);
  document.body.append(sheet);
  const pane = createVisualizeController({
    sheet,
    mount: sheet,
    nodes: {},
    hostPath: () => path,
    markdown: () => text,
    editView: () => null,
    restoreFocus() {},
    reload() {},
    lang: () => 'fr',
  });
  onTestFinished(() => {
    pane.destroy();
    sheet.remove();
  });
  await renderVisualFigure(figure, { target: 'cycle-aaaaaa', hostPath: path, hostText: text });
  const picture = () => decodeURIComponent(figure.querySelector('img')!.src);
  expect(picture()).toContain('Retombe');

  await recallVisual(path, {} as never);
  expect(picture()).not.toContain('Retombe');
  sheet.querySelector<HTMLElement>('.zv-cancel')!.click();
  expect(picture()).toContain('Retombe');
});
