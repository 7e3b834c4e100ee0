// The channels around the window: menus, updates, feedback, and what is counted on this machine.

/** Texts of the application's menu, in the page's language. What has no text is left out. */
export interface AppMenuLabels {
  /** Of the menu itself. */
  kivo?: string;
  askKivo?: string;
  newNote?: string;
  addDocument?: string;
  resurface?: string;
  settings?: string;
}

export interface EditMenuPayload {
  lang: string;
  labels: Record<'cut' | 'copy' | 'paste' | 'addToDictionary' | 'noSuggestions', string> & {
    /** Leads to the corrections that the browser has. */
    spelling?: string;
  };
}

/** What became of one answer of the assistant: numbers, never a text. */
export interface PioneersSample {
  firstTokenMs?: number;
  totalMs?: number;
  /** The answer's checks found nothing wrong with what it cites. */
  citationsClean?: boolean;
  /** From E0 to E5: as chosen for the question, and as it turned out. */
  effort?: { chosen: string; finished: string };
  /** The local model would have chosen the effort with which the answer ended. */
  oneAgrees?: boolean;
}

export type PioneersExport =
  { ok: true } | { ok: false; reason: 'empty' | 'canceled' | 'write_failed' };

export interface FeedbackScreenshot {
  mimeType: 'image/png';
  base64: string;
  width: number;
  height: number;
}

export interface FeedbackRequest {
  message: string;
  type: string;
  email?: string;
  screenshot?: FeedbackScreenshot;
  language: string;
  theme: string;
}

export type FeedbackAnswer = { ok: true; note?: string } | { ok: false; error: string };

export type UpdateBlock = 'not-in-applications' | 'shipit-not-spawned';

/** How far the application has come with updating itself. */
export interface AutoUpdaterStatus {
  phase:
    | 'idle'
    | 'checking'
    | 'available'
    | 'not-available'
    | 'downloading'
    | 'downloaded'
    | 'error';
  version: string | null;
  error: string | null;
  percent: number | null;
  /** Why a downloaded version cannot be installed. */
  installBlocked: UpdateBlock | null;
  /** Of the last change, in milliseconds since the epoch; 0: there was none. */
  at: number;
}

export interface UpdateCheckResult {
  current: string;
  latest: string | null;
  hasUpdate: boolean;
  /** Where people get the new version themselves. */
  downloadUrl: string | null;
  checkedAt: number;
  /** Null where the application does not update itself. */
  autoUpdater: AutoUpdaterStatus | null;
  error: string | null;
}

/** `ok`: the application is about to end. If it is still there later on, `update:failed` says why. */
export type UpdateInstallResult =
  { ok: true } | { ok: false; blocked: UpdateBlock | null; error: string | null };

export interface DesktopChannels {
  'app:setMenuLabels': (labels: AppMenuLabels) => { ok: boolean };
  /** Opens the application's menu at a place of the page. */
  'app:openMenu': (corner: { x: number; y: number }) => void;
  'app:setEditMenu': (payload: EditMenuPayload) => { ok: boolean };
  'app:checkUpdate': () => UpdateCheckResult;
  'update:install': () => UpdateInstallResult;
  'resurface:markShown': () => { ok: true; at: number };
  /** In milliseconds since the epoch; 0: never. */
  'resurface:lastShownAt': () => number;
  'pioneers:record': (sample: PioneersSample) => { recorded: boolean };
  'pioneers:export': () => PioneersExport;
  'feedback:captureScreenshot': () =>
    | { ok: true; screenshot: FeedbackScreenshot }
    | { ok: false; error: string };
  'feedback:send': (request: FeedbackRequest) => FeedbackAnswer;
}
