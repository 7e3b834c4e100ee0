// The thinking tools of the main window. Their panels load when they are first asked for.

import { loadedOnce } from '#base/common/loaded-once.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { isInField } from '#base/page/typing.ts';
import { openWhenLoaded } from '#base/ui/open-when-loaded.ts';
import { focusManagedWindow, registerManagedWindow } from '#base/ui/windows/manager.ts';
import { providersWithKeys } from '#features/models/common/configured.ts';
import type { HandOffHost, PassageAction } from '#features/notes/page/note/additions.ts';
import type { DecisionAid } from '../common/aids.ts';
import { councilChatRole } from '../common/council.ts';
import { noteHandOff } from '../common/hand-off.ts';
import type { Firmware } from '../common/models.ts';
import { PARTNERS, type ThinkingPartner } from '../common/partners.ts';
import { type ChatRole, mentalModelRole } from '../common/roles.ts';
import { listAllFirmwares } from './catalogue.ts';
import { createCouncilNotes } from './council/notes.ts';
import { rememberHandedText } from './handed-texts.ts';
import type { FirmwarePanelHandle } from './panel/panel.ts';
import { setCouncilPrefill, takeCouncilPrefill } from './panel/prefill.ts';
import { createPartnerPinBadge } from './partner/badge.ts';
import { createNoteHandOffMenu } from './partner/note-menu.ts';
import type { PromptItem } from './prompt/item.ts';
import { offerSynthesis, type PickedNotes } from './synthesis/picked-notes.ts';

export interface ThinkingOptions {
  /** The conversation with Kivo, as a part of another panel. */
  chat: {
    embed(host: HTMLElement, role: ChatRole, text: string | null): void;
    leave(): void;
  };
  titleOf(path: string): string;
  openNote(path: string): void;
  /** Follows a link of an answer. */
  openLink(target: string): void;
  openSettings(tab: string): void;
  /** Notes picked in the universe. */
  picked: Pick<PickedNotes, 'paths' | 'follow'>;
}

export type Thinking = ReturnType<typeof createThinking>;

export function createThinking(options: ThinkingOptions) {
  const { chat, titleOf, openNote, openLink, openSettings } = options;
  const pin = createPartnerPinBadge();

  const promptModal = loadedOnce(async () => {
    const { createPromptModal } = await import('./prompt/modal.ts');
    return createPromptModal({ pin, showModels: (text) => void showModels(text), openLink });
  });
  let openedPanel: FirmwarePanelHandle | undefined;
  const modelPanel = loadedOnce(async () => {
    const { createFirmwarePanel } = await import('./panel/panel.ts');
    openedPanel = createFirmwarePanel({
      mountChat: (host, model) => chat.embed(host, mentalModelRole(model), takeCouncilPrefill()),
      mountCouncilChat: (host) =>
        chat.embed(host, councilChatRole(listAllFirmwares()), takeCouncilPrefill()),
      unmountChat: chat.leave,
      chatAvailable: isAnyModelConfigured,
      openSettings: () => openSettings('keys'),
      pinPartner: pin.setPinned,
      getPinnedPartner: () => pin.getPinned()?.id ?? null,
      councilSave: createCouncilNotes(),
    });
    registerManagedWindow({
      id: 'firmware',
      labelKey: 'rail.firmware.label',
      railAction: 'open-firmware',
      rootSelector: '#firmware-panel',
      defaultSnap: 'full',
      reopen: openedPanel.open,
      close: openedPanel.close,
    });
    return openedPanel;
  });
  const partnerPicker = loadedOnce(async () => {
    const { createPartnerPicker } = await import('./partner/picker.ts');
    return createPartnerPicker({
      pinPartner: pin.setPinned,
      resolveTitle: titleOf,
      readNote: readNoteText,
      openPartner,
    });
  });
  const synthesisPanel = loadedOnce(async () => {
    const { createSynthesisPanel } = await import('./synthesis/panel.ts');
    return createSynthesisPanel({ openNote });
  });

  onModKey({ key: 'j', isFree: () => !isInField() || isInModelSearch() }, () => {
    if (openedPanel?.isOpen()) openedPanel.close();
    else void showModels();
  });
  offerSynthesis({
    ...options.picked,
    synthesize: (paths) =>
      openWhenLoaded(synthesisPanel, (panel) =>
        panel.open(paths, new Map(paths.map((path) => [path, titleOf(path)]))),
      ),
  });

  /** What a note offers. */
  const noteAdditions = {
    createHandOffMenu: (host: HandOffHost) =>
      createNoteHandOffMenu(host, { openPartner, showModels }),
    passageActions: [
      {
        id: 'firmware',
        icon: 'brain',
        titleKey: 'noteReader.inline.firmwareTip',
        run({ text, path, closeHost }) {
          rememberHandedText(text, [path]);
          closeHost();
          void showModels(text);
        },
      },
      ...PARTNERS.map((partner): PassageAction => {
        const { id, icon } = partner;
        const about = { id: `partner:${id}`, icon, titleKey: `firmware.partner.${id}.short` };
        return {
          ...about,
          run({ text, path, closeHost }) {
            rememberHandedText(text, [path]);
            closeHost();
            void openPartner(partner, text);
          },
        };
      }),
    ] as readonly PassageAction[],
  };

  return {
    pin,
    noteAdditions,
    showModels,
    closeModels: () => openedPanel?.close(),
    /** Opens the conversation with a mental model. */
    openModel: (id: string) => openPanel((panel) => panel.openModel(id)),
    openCouncil: () => openPanel((panel) => panel.openCouncil()),
    openFirmware: (model: Firmware) =>
      openWhenLoaded(promptModal, (modal) => modal.openFirmware(model)),
    openPartner,
    openDecisionAid: (aid: DecisionAid) =>
      openWhenLoaded(promptModal, (modal) => modal.openDecisionAid(aid)),
    /** Runs a tool of another feature. */
    openItem: (item: PromptItem, text?: string) =>
      openWhenLoaded(promptModal, (modal) => modal.open(item, text)),
    /** Shows the mental models, and keeps the note for the one that is chosen. */
    async applyModel(path: string): Promise<void> {
      const text = await readNoteText(path);
      await showModels(noteHandOff({ title: titleOf(path), path, text: text ?? '' }));
    },
    choosePartner: (path: string) => openWhenLoaded(partnerPicker, (picker) => picker.open(path)),
  };

  function openPartner(partner: ThinkingPartner, text?: string): Promise<void> {
    return openWhenLoaded(promptModal, (modal) => modal.openPartner(partner, text));
  }

  function showModels(text?: string): Promise<void> {
    if (text) setCouncilPrefill(text);
    return openPanel((panel) => panel.open());
  }

  function openPanel(open: (panel: FirmwarePanelHandle) => void): Promise<void> {
    return openWhenLoaded(modelPanel, (panel) => {
      open(panel);
      focusManagedWindow('firmware');
    });
  }
}

function isInModelSearch(): boolean {
  return document.activeElement?.closest('.fp-search') != null;
}

/** When nobody can tell, one is not sent away. */
async function isAnyModelConfigured(): Promise<boolean> {
  const read = getOrvane()?.settings?.read;
  if (!read) return false;
  try {
    const settings = await read();
    const { hostedAiConsent } = settings.privacy;
    return hostedAiConsent === 'granted' || providersWithKeys(settings).length > 0;
  } catch {
    return true;
  }
}

async function readNoteText(path: string): Promise<string | null> {
  return (await getOrvane()?.vault?.readSafe?.(path)) ?? null;
}
