/*
 * Puts the privacy lines into a real page and lets them read notes from a fake `orvane` bridge,
 * which keeps texts in plain variables or maps. A choice only changes what `madeFrom` answers,
 * whereas a notice and `allowPublishing` rewrite the notes themselves, so the later tests look at
 * texts and toasts too. The bridge is global and has to be taken away after each test, together
 * with elements and listeners.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { tellPage } from '#base/page/page-events.ts';
import type { VaultChangedPayload } from '#contract/channels/vault.ts';
import { keptPrivateFor } from '../common/registry/kept-private.ts';
import { openNote } from './open-notes/open-notes.ts';
import type { NoteView } from './open-notes/saving.ts';
import { createPrivacyChoice, createPrivacyNotice } from './privacy-line.ts';
import { allowPublishing } from './private-sources.ts';

test('one click lets a note be published that would stay private', async () => {
  const texts: Record<string, string> = { 'Journal/Paul.md': 'Er geht.', 'Tee.md': 'Grün.' };
  globalThis.orvane = { vault: { readSafe: async (path) => texts[path] ?? null } };
  const choice = createPrivacyChoice();
  document.body.append(choice.dom);
  onTestFinished(() => {
    choice.dom.remove();
    globalThis.orvane = undefined;
  });

  await choice.update(['Tee.md']);
  expect(choice.dom.hidden).toBe(true);
  // Sources are named even when none is private: only the user's permission empties the list.
  expect(choice.madeFrom()).toEqual(['Tee.md']);

  const mixed = ['Tee.md', 'Journal/Paul.md'];
  await choice.update(mixed);
  expect(choice.dom.querySelector('.privacy-line-text')?.textContent).toContain('Paul');
  expect(choice.madeFrom()).toEqual(mixed);
  const button = choice.dom.querySelector('button')!;
  await userEvent.click(button);
  // Allowed now, so the write would be told of no sources, and nothing would tie the new note to a
  // private one.
  expect(choice.madeFrom()).toEqual([]);
  await userEvent.click(button);
  // The second click turns `isAllowed` back, and the same sources count again.
  expect(choice.madeFrom()).toEqual(mixed);
});

test('a note that was let go elsewhere is no longer called private', async () => {
  const path = 'Summer.md';
  let text = '---\npublish: false\nmade_from: Paul\n---\nWarm.';
  // Does nothing until the notice subscribes through `onChanged`; from then on it plays the vault
  // that reports a change.
  let tell = (_change: VaultChangedPayload) => {};
  globalThis.orvane = {
    vault: {
      readSafe: async () => text,
      onChanged(listener) {
        tell = listener;
        return () => {};
      },
    },
  };
  const notice = createPrivacyNotice();
  // It must stand in the document: a notice that is no longer connected stops following at the
  // next change.
  document.body.append(notice.dom);
  onTestFinished(() => {
    notice.dom.remove();
    globalThis.orvane = undefined;
  });
  notice.show([{ path, text }]);
  expect(notice.dom.hidden).toBe(false);

  const before = text;
  // The second round works because the notice goes on following the paths it was first shown, even
  // when none of them is private at the moment.
  for (const [now, isHidden] of [
    ['Warm.', true],
    [before, false], // it was taken back
  ] as const) {
    text = now;
    tell({ paths: [path] } as VaultChangedPayload);
    // The notice reads the file again before it redraws, so the result comes a little later.
    await expect.poll(() => notice.dom.hidden).toBe(isHidden);
  }
});

test('whoever lets a note go while writing in it writes on', async () => {
  const path = 'Tale.md';
  let file = '---\npublish: false\nmade_from: Paul\n---\nWarm';
  const text = document.body.appendChild(document.createElement('textarea'));
  const notice = createPrivacyNotice();
  document.body.append(notice.dom);
  const note = openNote(path);
  // Keys go to whatever has the focus; the note then hears of it as it would from an editor.
  const type = async (more: string) => {
    await userEvent.keyboard(more);
    note.typed(view);
  };
  globalThis.orvane = {
    vault: {
      readNote: async () => file,
      readSafe: async () => file,
      async writeNote(_path: string, content: string) {
        file = content;
        // Typing in the middle of the write leaves the note dirty although the file is already
        // released. That is why `allowPublishing` judges success by the file.
        await type(' and');
        return { path, content };
      },
    },
  } as never;
  const view: NoteView = {
    isOpen: () => true,
    editorText: () => text.value,
    showText: (next) => void (text.value = next),
    showDirty() {},
    showSaved() {},
    showError() {},
  };
  const told = vi.fn();
  const ends = (['toast:success', 'toast:error'] as const).map((kind) =>
    eventBus.on(kind, ({ message }) => told(message)),
  );
  onTestFinished(() => {
    for (const end of ends) end();
    text.remove();
    notice.dom.remove();
    note.drop();
    globalThis.orvane = undefined;
  });
  await note.read();
  note.join(view);
  text.focus();
  notice.show([{ path, text: file }]);
  // The button prevents the default of mousedown, so the textarea keeps the focus and the keys
  // typed later still land there.
  await userEvent.click(notice.dom.querySelector('button')!);
  // Exactly one message: an error toast beside it would fail this too.
  await expect.poll(() => told.mock.calls).toEqual([[translate('keptPrivate.allowed')]]);
  await type(' far');
  // Both fields are gone from the header, whose fences remain, and neither " and" nor " far" was
  // lost.
  expect(note.text).toBe('---\n---\nWarm and far');
});

test('notes can be let go together when one of them is gone, and all that were are taken back', async () => {
  const kept = '---\npublish: false\nmade_from: Paul\n---\nWarm.';
  const texts = new Map([
    ['Summer.md', kept],
    ['Index.md', kept],
  ]);
  const read = async (path: string) => {
    const text = texts.get(path);
    // `Gone.md` ends here. `readSafe` turns that into null, so `allowPublishing` passes over it
    // and still releases the other two.
    if (text === undefined) throw new Error('[NOT_FOUND] gone');
    return text;
  };
  globalThis.orvane = {
    vault: {
      readNote: read,
      readSafe: (path: string) => read(path).catch(() => null),
      async writeNote(path: string, content: string) {
        texts.set(path, content);
        return { path, content };
      },
    },
  } as never;
  let undo = async () => {};
  // Keeps the toast's undo button for later, since no toast is drawn here.
  const stop = eventBus.on('toast:success', ({ action }) => (undo = async () => action!.onClick()));
  onTestFinished(() => {
    stop();
    globalThis.orvane = undefined;
  });
  await allowPublishing('Gone.md', 'Summer.md', 'Index.md');
  expect([...texts.values()].join()).not.toContain('publish');
  texts.set('July.md', texts.get('Summer.md')!);
  texts.delete('Summer.md');
  // Comes while undo is still on offer: `allowPublishing` then changes its remembered `Summer.md`
  // to `July.md`. Otherwise undo would look for a note that is gone.
  tellPage('orvane:note-renamed', { oldPath: 'Summer.md', newPath: 'July.md' });
  await undo();
  // Polled, as the click need not wait for the writes. `Index.md` and `July.md` both name their
  // source again.
  await expect.poll(() => [...texts.values()].map(keptPrivateFor)).toEqual(['Paul', 'Paul']);
});
