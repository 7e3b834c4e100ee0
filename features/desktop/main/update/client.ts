// What updates a package of Orvane on one system. Linux has one (`linux-client.ts`); macOS and Windows
// have no packages yet, and a run from the source only tells of new versions. Whoever packs Orvane for
// them builds theirs, and hands it to `setupAutoUpdater` when the first window stands.

export interface UpdateClient {
  /** Installs a downloaded version when the application ends. Off until that version is checked. */
  installOnQuit: boolean;
  /** Downloads what is announced without asking. */
  autoDownload: boolean;
  logger: Record<'info' | 'warn' | 'error', (message: unknown) => void>;
  checkForUpdates(): Promise<unknown>;
  /** All of the installation that may take a while, once the download is checked. */
  prepare(update: DownloadedUpdate): Promise<void>;
  /** Ends the application with `quit`, which lets every window finish; then installs and restarts. */
  quitAndInstall(quit: () => Promise<void>): unknown;
  on<Event extends keyof UpdateEvents>(
    event: Event,
    listener: (payload: UpdateEvents[Event]) => unknown,
  ): void;
}

export interface UpdateEvents {
  checking: undefined;
  available: { version?: string };
  'not-available': { version?: string };
  /** Percent and bytes, as far as they are known. */
  progress: { percent?: number; transferred?: number; total?: number };
  downloaded: DownloadedUpdate;
  error: unknown;
  /** macOS: the system's own updater has unpacked the download and submitted its installer. */
  'native-downloaded': undefined;
}

export interface DownloadedUpdate {
  version: string;
  /** Where the package lies. */
  path: string;
  /** The text that announced it, and the maker's Ed25519 signature of that text in base64. */
  channelText: string;
  signature: string;
}
