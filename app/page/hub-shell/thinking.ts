// The thinking tools: mental models, partners, the Council, and what several notes have in common.

import { setCurrentMentalModelRole } from '#features/assistant/page/request/custom-roles.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { createThinking } from '#features/thinking/page/thinking.ts';
import { wikilinkIndexFor } from '#vault/common/links/wikilinks.ts';
import type { Doors } from './doors.ts';
import type { joinKivo } from './kivo.ts';

export interface ThinkingJoin {
  titleOf(path: string): string;
  /** Comes later. */
  chat(): ReturnType<typeof joinKivo>['assistant']['chat'];
}

export function joinThinking(
  { nodeById, state }: PanelHandles,
  doors: Doors,
  { titleOf, chat }: ThinkingJoin,
) {
  const thinking = createThinking({
    titleOf,
    openNote: doors.openNote,
    openLink: (target) =>
      doors.openNote(wikilinkIndexFor(nodeById).resolve(target) ?? `${target}.md`),
    openSettings: doors.openSettings,
    chat: {
      embed(host, role, text) {
        setCurrentMentalModelRole(role);
        chat().open(null, text, { mode: 'embed', host, roleId: role.id });
      },
      leave() {
        chat().close();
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
  return { ...thinking, ports };
}
