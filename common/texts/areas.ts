// Every area of the interface texts. A new area adds a line to each list, in alphabetical order.

import { BOOT_TEXTS } from './boot.ts';
import { CMDBAR_TEXTS } from './cmdbar.ts';
import { CMDK_TEXTS } from './cmdk.ts';
import { COMMON_TEXTS } from './common.ts';
import { CONSENT_TEXTS } from './consent.ts';
import { CRAWLER_TEXTS } from './crawler.ts';
import { DAILY_OBJ_TEXTS } from './daily-obj.ts';
import { DOCUMENT_TEXTS } from './document.ts';
import { DOMAIN_TEXTS } from './domains.ts';
import { EDITOR_TEXTS } from './editor.ts';
import { EDITOR_BLOCK_TEXTS } from './editor-blocks.ts';
import { FOLDER_GALLERY_TEXTS } from './folder-gallery.ts';
import { GRAPH_TEXTS } from './graph.ts';
import { GROUP_TEXTS } from './groups.ts';
import { HUB_TEXTS } from './hub.ts';
import { IMPROVE_TEXTS } from './improve.ts';
import { IPC_ERROR_TEXTS } from './ipc-error.ts';
import type { Texts } from './languages.ts';
import { LEGAL_TEXTS } from './legal.ts';
import { LLM_TEXTS } from './llm.ts';
import { MENU_TEXTS } from './menus.ts';
import { MOC_TEXTS } from './moc.ts';
import { MODE_TEXTS } from './mode.ts';
import { NEW_NOTE_TEXTS } from './new-note.ts';
import { NODE_MENU_TEXTS } from './node-menu.ts';
import { NOTE_READER_TEXTS } from './note-reader.ts';
import { NOTE_TOOL_TEXTS } from './note-tools.ts';
import { PARTNER_TEXTS } from './partners.ts';
import { PICKER_TEXTS } from './pickers.ts';
import { PREVIEW_TEXTS } from './preview.ts';
import { QUOTA_TEXTS } from './quota.ts';
import { RAIL_TEXTS } from './rail.ts';
import { REGISTRY_TEXTS } from './registry.ts';
import { SETTINGS_TEXTS } from './settings.ts';
import { SETTINGS_UNIVERSE_TEXTS } from './settings-universe.ts';
import { SHORTCUTS_TEXTS } from './shortcuts.ts';
import { START_TEXTS } from './start.ts';
import { SYNTH_TEXTS } from './synth.ts';
import { TITLEBAR_TEXTS } from './titlebar.ts';
import { TREE_TEXTS } from './tree.ts';
import { UNIVERSE_TEXTS } from './universe.ts';
import { UNIVERSE_PICKER_TEXTS } from './universe-picker.ts';
import { VAULT_OPS_TEXTS } from './vault-ops.ts';
import { VAULT_SWITCH_TEXTS } from './vault-switch.ts';
import { WM_TEXTS } from './wm.ts';

/**
 * The entries are the area objects themselves, kept apart and not merged into one table. Typed as
 * `Texts`, each one is seen here with plain string keys; code that needs the exact keys of an area
 * has to take them from that area's own constant. The type also makes the compiler refuse an area
 * in which a text lacks a language. It does not compare areas with each other, so a key must be
 * kept unique by hand. An import alone adds nothing to the list: the constant has to stand here as
 * well.
 */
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
