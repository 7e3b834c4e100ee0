// What a native question says. Values that come from a page are shown so that they cannot pretend.

import type { Language } from '#contract/texts/languages.ts';
import { textIn } from '#contract/texts/lookup.ts';
import type { MessageBox } from '#shell/types.ts';
import { HIDDEN_SIGNS } from '../../common/hidden-signs.ts';
import { CONSENT_TEXTS } from '../../texts/consent.ts';
import type { SettingsProblem } from '../settings/store.ts';

export type ConsentRequest =
  | { kind: 'vault-root'; path: string }
  | { kind: 'mcp-server'; name: string; command: string; args: readonly string[]; env: Environment }
  | { kind: 'mcp-bridge' }
  | { kind: 'mcp-client'; client: string; configPath: string; opensBridge: boolean }
  | { kind: 'settings-reset' }
  | { kind: 'settings-unreadable'; path: string; problem: SettingsProblem }
  | { kind: 'eventkit-write' };

type Key = keyof typeof CONSENT_TEXTS extends `consent.${infer Name}` ? Name : never;
/** Those with a title and a detail. */
type Subject = Key extends infer Name
  ? Name extends `${infer About}Title`
    ? About
    : never
  : never;

/** In the order in which it is shown. */
type Environment = readonly (readonly [key: string, value: string])[];

/** Index of the button that agrees; the last button, Escape and closing mean no. */
export const CONFIRM_BUTTON = 0;

const ENV_VALUE_SHOWN = 160;

const SECRET_KEY =
  /TOKEN|SECRET|PASSWORD|PASSWD|PASSPHRASE|CREDENTIAL|AUTH|COOKIE|SESSION|BEARER|(?:API|ACCESS|PRIVATE)_?KEY|(?:^|_)PAT$/i;

export function buildConsentDialog(request: ConsentRequest, language: Language): MessageBox {
  const say = (key: Key, values = {}) => textIn(language, CONSENT_TEXTS, `consent.${key}`, values);
  const box = (about: Subject, confirm: Key, cancel: Key, values = {}): MessageBox => ({
    kind: 'warning',
    title: 'ORVANE',
    message: say(`${about}Title`, values),
    detail: say(`${about}Detail`, values),
    buttons: [say(confirm), say(cancel)],
  });
  switch (request.kind) {
    case 'vault-root':
      return box('vault', 'vaultConfirm', 'cancel', { path: displayText(request.path) });
    case 'mcp-bridge':
      return box('bridge', 'allow', 'deny');
    case 'settings-reset':
      return box('reset', 'resetConfirm', 'cancel');
    case 'settings-unreadable':
      return box('unreadable', 'unreadableConfirm', 'unreadableKeep', {
        path: displayText(request.path),
        reason: say(request.problem),
      });
    case 'eventkit-write':
      return box('reminders', 'allow', 'deny');
    case 'mcp-client':
      return box('client', 'clientConfirm', 'deny', {
        client: displayText(request.client),
        config: displayText(request.configPath),
        bridge: request.opensBridge ? say('clientBridge') : '',
      });
    default: {
      const { name, command, args, env } = request;
      const lines = env.map(([key, value]) => `  ${displayEnvEntry(key, value)}`);
      if (env.some(([key]) => SECRET_KEY.test(key))) lines.push(say('serverSecrets'));
      return box('server', 'allow', 'deny', {
        name: displayText(name),
        command: [command, ...args].map(displayArgument).join(' '),
        environment: lines.join('\n') || `  ${say('serverNoEnvironment')}`,
      });
    }
  }
}

/** The text with every sign that a reader could not see written out. */
export function displayText(raw: string): string {
  return raw.replace(
    HIDDEN_SIGNS,
    (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
}

/** One environment variable: a secret shows only its length, a long value its ends. */
export function displayEnvEntry(key: string, value: unknown): string {
  const text = String(value ?? '');
  const name = displayText(key);
  if (SECRET_KEY.test(key)) return `${name}=•••• (${text.length})`;
  const shown = displayText(text);
  if (shown.length <= ENV_VALUE_SHOWN) return `${name}=${shown}`;
  const half = ENV_VALUE_SHOWN / 2;
  return `${name}=${shown.slice(0, half)}…${shown.slice(-half)} (${text.length})`;
}

function displayArgument(argument: string): string {
  return displayText(/^$|[\s"'\\]/.test(argument) ? JSON.stringify(argument) : argument);
}
