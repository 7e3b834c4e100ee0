// The channels over the application itself.

export interface AppInfo {
  vaultName: string;
  /** Absolute path of the vault, chosen once for the whole run. */
  vaultRoot: string;
  platform: string;
  uiLanguage?: string;
  userData: string;
  diagLog: string;
  version: string;
}

/**
 * One entry in the answer of `youtube:listChannel`.
 */
export interface ChannelVideo {
  id: string;
  title: string;
  url: string;
  /** Seconds, when known. */
  duration?: number;
}

export interface ListChannelOptions {
  /** From 1 to 500. Defaults to 50. */
  limit?: number;
  /**
   * In milliseconds.
   */
  timeoutMs?: number;
}

/**
 * Maps each channel to a function type: its parameters are what the caller sends, its return type
 * is the answer. `never` marks a channel that gives no answer in the normal way.
 */
export interface AppChannels {
  'app:info': () => AppInfo;
  'app:criticalStorageLoad': (universeId: string) => Record<string, string>;
  'app:criticalStorageSave': (mutation: {
    /**
     * The same id that `app:criticalStorageLoad` takes.
     */
    universeId: string;
    key: string;
    /**
     * `null` can be sent but not loaded: the load answers with strings only.
     */
    value: string | null;
  }) => { ok: boolean };
  'app:fileURL': (path: string) => string | null;
  'shell:open': (path: string) => { ok: true };
  'shell:app': (name: string) => never;
  'shell:reveal': (path: string) => { ok: true };
  'youtube:listChannel': (
    channelUrl: string,
    options?: ListChannelOptions,
  ) => { videos: ChannelVideo[] };
}

/**
 * Maps each event to what it carries; `undefined` means that the name alone is the message.
 */
export interface AppEvents {
  'app:openCommandBar': undefined;
  'app:openIngest': undefined;
  'app:newNote': undefined;
  'app:backgroundTick': undefined;
  'update:ready': { version: string };
  'update:blocked': { reason: string };
  'resurface:open': undefined;
}
