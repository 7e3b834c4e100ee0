// Every area of the interface texts. A new area adds a line to each list, in alphabetical order.

import { BOOT_TEXTS } from '#app/texts/boot.ts';
import { MODE_TEXTS } from '#app/texts/mode.ts';
import { START_TEXTS } from '#app/texts/start.ts';
import { TITLEBAR_TEXTS } from '#app/texts/titlebar.ts';
import { COMMON_TEXTS } from '#base/texts/common.ts';
import { CONSENT_TEXTS } from '#base/texts/consent.ts';
import { IPC_ERROR_TEXTS } from '#base/texts/ipc-error.ts';
import { SHORTCUTS_TEXTS } from '#base/texts/shortcuts.ts';
import { WM_TEXTS } from '#base/texts/wm.ts';
import { CRAWLER_TEXTS } from '#features/assistant/texts/crawler.ts';
import { SYNTH_TEXTS } from '#features/assistant/texts/synth.ts';
import { CMDBAR_TEXTS } from '#features/commands/texts/cmdbar.ts';
import { CMDK_TEXTS } from '#features/commands/texts/cmdk.ts';
import { MENU_TEXTS } from '#features/desktop/texts/menus.ts';
import { NEW_NOTE_TEXTS } from '#features/desktop/texts/new-note.ts';
import { EDITOR_TEXTS } from '#features/editor/texts/editor.ts';
import { EDITOR_BLOCK_TEXTS } from '#features/editor/texts/editor-blocks.ts';
import { LEGAL_TEXTS } from '#features/first-run/texts.ts';
import { DOMAIN_TEXTS } from '#features/graph/texts/domains.ts';
import { GRAPH_TEXTS } from '#features/graph/texts/graph.ts';
import { NODE_MENU_TEXTS } from '#features/graph/texts/node-menu.ts';
import { UNIVERSE_TEXTS } from '#features/graph/texts/universe.ts';
import { DAILY_OBJ_TEXTS } from '#features/hub/texts/daily-obj.ts';
import { HUB_TEXTS } from '#features/hub/texts/hub.ts';
import { RAIL_TEXTS } from '#features/hub/texts/rail.ts';
import { DOCUMENT_TEXTS } from '#features/ingest/texts/document.ts';
import { MOC_TEXTS } from '#features/ingest/texts/moc.ts';
import { LLM_TEXTS } from '#features/models/texts/llm.ts';
import { QUOTA_TEXTS } from '#features/models/texts/quota.ts';
import { IMPROVE_TEXTS } from '#features/notes/texts/improve.ts';
import { NOTE_READER_TEXTS } from '#features/notes/texts/note-reader.ts';
import { NOTE_TOOL_TEXTS } from '#features/notes/texts/note-tools.ts';
import { PREVIEW_TEXTS } from '#features/preview/texts.ts';
import { SETTINGS_TEXTS } from '#features/settings/texts/settings.ts';
import { SETTINGS_UNIVERSE_TEXTS } from '#features/settings/texts/settings-universe.ts';
import { PARTNER_TEXTS } from '#features/thinking/texts.ts';
import { FOLDER_GALLERY_TEXTS } from '#features/tree/texts/folder-gallery.ts';
import { GROUP_TEXTS } from '#features/tree/texts/groups.ts';
import { TREE_TEXTS } from '#features/tree/texts/tree.ts';
import { PICKER_TEXTS } from '#features/universes/texts/pickers.ts';
import { UNIVERSE_PICKER_TEXTS } from '#features/universes/texts/universe-picker.ts';
import { VAULT_SWITCH_TEXTS } from '#features/universes/texts/vault-switch.ts';
import { REGISTRY_TEXTS } from '#vault/texts/registry.ts';
import { VAULT_OPS_TEXTS } from '#vault/texts/vault-ops.ts';
import type { Texts } from './languages.ts';

export const TEXT_AREAS: readonly Texts[] = [
  BOOT_TEXTS,
  CMDBAR_TEXTS,
  CMDK_TEXTS,
  COMMON_TEXTS,
  CONSENT_TEXTS,
  CRAWLER_TEXTS,
  DAILY_OBJ_TEXTS,
  DOCUMENT_TEXTS,
  DOMAIN_TEXTS,
  EDITOR_TEXTS,
  EDITOR_BLOCK_TEXTS,
  FOLDER_GALLERY_TEXTS,
  GRAPH_TEXTS,
  GROUP_TEXTS,
  HUB_TEXTS,
  IMPROVE_TEXTS,
  IPC_ERROR_TEXTS,
  LEGAL_TEXTS,
  LLM_TEXTS,
  MENU_TEXTS,
  MOC_TEXTS,
  MODE_TEXTS,
  NEW_NOTE_TEXTS,
  NODE_MENU_TEXTS,
  NOTE_READER_TEXTS,
  NOTE_TOOL_TEXTS,
  PARTNER_TEXTS,
  PICKER_TEXTS,
  PREVIEW_TEXTS,
  QUOTA_TEXTS,
  RAIL_TEXTS,
  REGISTRY_TEXTS,
  SETTINGS_TEXTS,
  SETTINGS_UNIVERSE_TEXTS,
  SHORTCUTS_TEXTS,
  START_TEXTS,
  SYNTH_TEXTS,
  TITLEBAR_TEXTS,
  TREE_TEXTS,
  UNIVERSE_TEXTS,
  UNIVERSE_PICKER_TEXTS,
  VAULT_OPS_TEXTS,
  VAULT_SWITCH_TEXTS,
  WM_TEXTS,
];
