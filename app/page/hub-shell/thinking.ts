// The thinking tools: mental models, partners, the Council, and what several notes have in common.

import { askKivoPromptItem } from '#features/assistant/page/ask/prompt-item.ts';
import { setCurrentMentalModelRole } from '#features/assistant/page/request/custom-roles.ts';
import { createArtifactDeps } from '#features/assistant/page/studio/artifact-deps.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import type { PassageAction } from '#features/notes/page/note/additions.ts';
import { createThinking } from '#features/thinking/page/thinking.ts';
import type { Doors } from './doors.ts';
import type { joinKivo } from './kivo.ts';

export interface ThinkingJoin {
  titleOf(path: string): string;
  /** Comes later. */
  kivo(): ReturnType<typeof joinKivo>;
}

export function joinThinking(
  { state }: PanelHandles,
  doors: Doors,
  { titleOf, kivo }: ThinkingJoin,
) {
  const thinking = createThinking({
    titleOf,
    openNote: doors.openNote,
    openLink: (target) => void kivo().openLink(target),
    openSettings: doors.openSettings,
    chat: {
      embed(host, role, text) {
        setCurrentMentalModelRole(role);
        kivo().assistant.chat.open(null, text, { mode: 'embed', host, roleId: role.id });
      },
      leave() {
        kivo().assistant.chat.close();
        setCurrentMentalModelRole(null);
      },
    },
    picked: {
      paths: () => [...state.synthSelected],
      follow(changed) {
        state.onSynthSelChange = changed;
      },
    },
  });
  const ports: ActionPorts = { showFirmware: () => thinking.showModels() };
  const askAboutPassage: PassageAction = {
    id: 'ask-kivo',
    icon: 'chat',
    titleKey: 'pm.askKivo.name',
    run({ text, path }) {
      const ctx = { noteId: path, noteTitle: titleOf(path), selectionText: text };
      const { show, showCode } = kivo().studio;
      const makersFor = (signal: AbortSignal) =>
        createArtifactDeps({ showPage: show, showCode }, signal);
      const item = askKivoPromptItem({ ...ctx, selectedNodeId: null, hubView: null }, makersFor);
      void thinking.openItem(item);
    },
  };
  const { createHandOffMenu, passageActions } = thinking.noteAdditions;
  const noteAdditions = {
    createHandOffMenu,
    passageActions: [...passageActions, askAboutPassage],
  };
  return { ...thinking, noteAdditions, ports };
}
