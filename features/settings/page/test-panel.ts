// The settings in a page of their own, over a document that lives in the test.

import { isRecord, type UnknownRecord } from '#base/common/records.ts';
import type {
  Settings,
  SettingsChangedPayload,
  SettingsPatch,
} from '#contract/channels/settings.ts';
import { createSettingsPanel } from './panel.ts';
import type { SettingsPanelOptions } from './tab.ts';

/** Open, with every tab rendered. `refusal` set: no change is taken. Changes wait for `disk`. */
export async function openTestPanel(initial: Settings, deps: SettingsPanelOptions = {}) {
  const listeners = new Set<(payload: SettingsChangedPayload) => void>();
  const store = {
    settings: initial,
    writes: [] as SettingsPatch[],
    refusal: undefined as string | undefined,
    disk: undefined as Promise<void> | undefined,
    tell(changed: string[]): void {
      for (const listener of listeners) listener({ settings: store.settings, changed });
    },
  };
  globalThis.orvane = {
    ...globalThis.orvane,
    settings: {
      read: async () => store.settings,
      write: async (patch) => {
        if (store.disk) await store.disk;
        if (store.refusal) throw new Error(store.refusal);
        store.writes.push(patch);
        store.settings = merge({ ...store.settings }, { ...patch }) as unknown as Settings;
        store.tell(Object.keys(patch));
        return store.settings;
      },
      onChanged: (listener) => {
        listeners.add(listener);
        return () => void listeners.delete(listener);
      },
    },
  };
  const panel = createSettingsPanel(deps);
  panel.open();
  while (document.querySelector<HTMLElement>('.set-load')?.hidden === false) {
    await new Promise((resolve) => setTimeout(resolve));
  }
  return {
    panel,
    store,
    tab: (id: string) => document.querySelector<HTMLElement>(`#set-sect-${id}`)!,
    close(): void {
      panel.destroy();
      globalThis.orvane = undefined;
    },
  };
}

/** Records are merged member by member, as the application does it. */
function merge(stored: UnknownRecord, over: UnknownRecord): UnknownRecord {
  const members = Object.entries(over).map(([name, value]) => {
    const former = stored[name];
    return [name, isRecord(former) && isRecord(value) ? merge(former, value) : value];
  });
  return { ...stored, ...Object.fromEntries(members) };
}
