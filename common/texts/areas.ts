// Every area of the interface texts. A new area adds a line to each list, in alphabetical order.

import { CMDK_TEXTS } from './cmdk.ts';
import { COMMON_TEXTS } from './common.ts';
import { CONSENT_TEXTS } from './consent.ts';
import { DOCUMENT_TEXTS } from './document.ts';
import { DOMAIN_TEXTS } from './domains.ts';
import { IPC_ERROR_TEXTS } from './ipc-error.ts';
import { LEGAL_TEXTS } from './legal.ts';
import type { Texts } from './lookup.ts';
import { MODE_TEXTS } from './mode.ts';
import { QUOTA_TEXTS } from './quota.ts';
import { SETTINGS_TEXTS } from './settings.ts';
import { SHORTCUTS_TEXTS } from './shortcuts.ts';
import { START_TEXTS } from './start.ts';
import { UNIVERSE_PICKER_TEXTS } from './universe-picker.ts';
import { VAULT_SWITCH_TEXTS } from './vault-switch.ts';
import { WM_TEXTS } from './wm.ts';

export const TEXT_AREAS: readonly Texts[] = [
  CMDK_TEXTS,
  COMMON_TEXTS,
  CONSENT_TEXTS,
  DOMAIN_TEXTS,
  DOCUMENT_TEXTS,
  IPC_ERROR_TEXTS,
  LEGAL_TEXTS,
  MODE_TEXTS,
  QUOTA_TEXTS,
  SETTINGS_TEXTS,
  SHORTCUTS_TEXTS,
  START_TEXTS,
  UNIVERSE_PICKER_TEXTS,
  VAULT_SWITCH_TEXTS,
  WM_TEXTS,
];
