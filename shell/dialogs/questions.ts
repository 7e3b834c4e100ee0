// Everything that the shell asks a person, or a test in their place.

import { stat } from 'node:fs/promises';
import type { TestAnswers } from '../system/test-answers.ts';
import type { Corner, FilePicker, MenuItem, MessageBox } from '../types.ts';
import type { Page } from '../windows/page.ts';
import { holdInput, type PageTarget } from '../windows/target.ts';
import type { createDialogs } from './dialog.ts';
import { messageBoxDialog, promptDialog } from './message-box.ts';
import { nearestFolder, pickerDialog, pickWithSystem, typedPath } from './picker.ts';

export interface QuestionsHost {
  dialogs: ReturnType<typeof createDialogs>;
  takeTestAnswer: TestAnswers;
  /** Without a display nobody can answer: every question counts as cancelled. */
  visible: boolean;
  /** Buttons of questions that pages ask by themselves. */
  buttons(): { accept: string; cancel: string };
}

export function createQuestions({ dialogs, takeTestAnswer, visible, buttons }: QuestionsHost) {
  async function showMessageBox(
    box: MessageBox,
    parent?: PageTarget,
    look?: unknown[],
  ): Promise<number> {
    const wayOut = box.cancel ?? box.buttons.length - 1;
    const { title, message, detail } = box;
    const question = { kind: 'message', title, message, detail, buttons: box.buttons };
    const test = await takeTestAnswer(question);
    if (test) return buttonOf(test.answer, box.buttons.length) ?? wayOut;
    const answer = visible && (await dialogs.show({ ...messageBoxDialog(box), parent, look }));
    return typeof answer === 'number' ? answer : wayOut;
  }

  async function pickPaths(picker: FilePicker, parent?: PageTarget): Promise<string[]> {
    const { title, buttonLabel } = picker;
    const label = buttonLabel === undefined ? [] : [buttonLabel];
    const test = await takeTestAnswer({ kind: picker.kind, title, buttons: label });
    if (test) return [test.answer ?? []].flat().map(String);
    if (!visible) return [];
    await holdInput(parent, true);
    const { startIn } = picker;
    const placed = startIn ? { ...picker, startIn: await nearestFolder(startIn) } : picker;
    const picked = await pickWithSystem(placed).finally(() => holdInput(parent, false));
    if (picked) return picked;
    const typed = await dialogs.show({ ...pickerDialog(placed, buttons()), parent });
    const paths = Array.isArray(typed) ? typed.map((path) => typedPath(String(path))) : [];
    return picker.kind === 'save' ? paths : existing(paths, picker.kind === 'folder');
  }

  return {
    showMessageBox,
    pickPaths,

    async popUpMenu(
      items: readonly MenuItem[],
      page: Page,
      corner?: Corner,
    ): Promise<string | null> {
      const labels = items.flatMap(({ id, kind }) => (kind === 'separator' ? [] : [id]));
      const test = await takeTestAnswer({ kind: 'menu', buttons: labels });
      if (test) return typeof test.answer === 'string' ? test.answer : null;
      return page.showMenu(items, corner);
    },

    /** What a page's alert, confirm or prompt returns. */
    async answerPage(question: PageQuestion, page: PageTarget, name: string): Promise<unknown> {
      const { kind, message = '', value = '', look = [] } = question;
      const { accept, cancel } = buttons();
      if (kind === 'prompt') {
        const test = await takeTestAnswer({ kind, title: name, message });
        const dialog = promptDialog(name, message, value, { accept, cancel });
        const typed = test
          ? test.answer
          : visible && (await dialogs.show({ ...dialog, parent: page, look }));
        return typeof typed === 'string' ? typed : null;
      }
      const box = { kind: 'question', title: name, message: message } as const;
      if (kind === 'confirm') {
        return (
          (await showMessageBox({ ...box, buttons: [accept, cancel], safe: 0 }, page, look)) === 0
        );
      }
      if (kind === 'alert')
        await showMessageBox({ ...box, kind: 'info', buttons: [accept] }, page, look);
      return null;
    },
  };
}

export interface PageQuestion {
  kind: string;
  /** The browser lets the page open a window now: the user has just used it. */
  mayOpen: boolean;
  message?: string;
  value?: string;
  look?: unknown[];
}

/** A test says yes, or the button's place; all else is a no. */
function buttonOf(answer: unknown, buttons: number): number | undefined {
  if (answer === true) return 0;
  return typeof answer === 'number' && answer >= 0 && answer < buttons ? answer : undefined;
}

async function existing(paths: string[], folders: boolean): Promise<string[]> {
  const kinds = await Promise.all(
    paths.map((path) =>
      stat(path).then(
        (entry) => entry.isDirectory() === folders,
        () => false,
      ),
    ),
  );
  return paths.filter((_path, at) => kinds[at]);
}
