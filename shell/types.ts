// What an application may ask of the desktop layer: windows, pages, requests, native boxes.

/** A running desktop: one browser process, its windows and what the system offers. */
export interface Shell {
  /** Windows that the application opened and that still exist, oldest first. */
  readonly windows: readonly ShellWindow[];
  /** False when there is no display: pages run all the same, nobody sees them. */
  readonly visible: boolean;

  openWindow(options: WindowOptions): Promise<ShellWindow>;
  /** Answers every request a page makes to `origin`, such as "https://app.orvane.invalid". */
  serve(origin: string, answer: (request: PageRequest) => Promise<PageResponse>): void;
  /** Receives what pages ask through `invoke`; a thrown error rejects the page's promise. */
  onInvoke(answer: (event: InvokeEvent, channel: string, args: unknown[]) => unknown): void;
  /** Called before any window closes on the way out; may be called again if quitting fails. */
  onBeforeQuit(listener: () => void): () => void;
  /** Called once every window is gone; the browser ends when the returned promises settle. */
  onWillQuit(listener: () => void | Promise<void>): () => void;
  /** The last window closed and nobody asked to quit. Without a listener the shell quits. */
  onAllWindowsClosed(listener: () => void): () => void;
  /** The user asks for the application without asking for a window (dock click, second start). */
  onActivate(listener: () => void): () => void;
  /** Closes every window as the user would, then ends the browser. Resolves when both are gone. */
  quit(): Promise<void>;
}

export interface WindowOptions {
  url: string;
  width: number;
  height: number;
  x?: number;
  y?: number;
  /** Centred on the work area when no position is given. Defaults to true. */
  centred?: boolean;
  resizable?: boolean;
  /** Painted before the page's first frame. */
  background?: string;
  /** A modal child: the parent takes no input until this window closes. */
  parent?: ShellWindow;
}

export interface Bounds {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface ShellWindow {
  readonly id: number;
  /** Address of the main frame's document. */
  readonly url: string;
  readonly closed: boolean;
  readonly minimised: boolean;
  readonly hidden: boolean;
  bounds(): Promise<Bounds>;
  setBounds(bounds: Partial<Bounds>): Promise<void>;
  show(): Promise<void>;
  hide(): Promise<void>;
  restore(): Promise<void>;
  /** Brings the window, and the application with it, before all others. */
  focus(): Promise<void>;
  load(url: string): Promise<void>;
  reload(): Promise<void>;
  /** One-way event to the page; lost when the page has not loaded or the window is gone. */
  push(event: string, payload?: unknown): void;
  setZoom(factor: number): Promise<void>;
  /** PNG of what the window shows. */
  capture(): Promise<Uint8Array>;
  /** As the user's close button: `onClose` may refuse, the page's last words are kept. */
  close(): Promise<void>;
  /** Without asking anybody. */
  destroy(): Promise<void>;
  /** Return false to keep the window open. */
  onClose(listener: () => boolean | Promise<boolean>): () => void;
  onClosed(listener: () => void): () => void;
  onBoundsChanged(listener: (bounds: Bounds) => void): () => void;
  onLoaded(listener: () => void): () => void;
  /** `crashed`: the page's process died. `unresponsive`: it has not answered for some seconds. */
  onTrouble(listener: (trouble: WindowTrouble) => void): () => void;
  /** Return false to cancel. Covers the main frame and, with `isMain` false, every other frame. */
  onNavigate(allow: (url: string, isMain: boolean) => boolean): () => void;
}

export interface WindowTrouble {
  kind: 'crashed' | 'unresponsive' | 'responsive' | 'load-failed' | 'preload-failed' | 'console';
  detail: string;
}

/** Who asks: the guard decides on these facts, never on what the page says of itself. */
export interface InvokeEvent {
  readonly window: ShellWindow;
  readonly frame: { readonly url: string; readonly isMain: boolean };
}

export interface PageRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  /** Kind of resource as the browser names it: "Document", "Script", "Image", "Media" … */
  kind: string;
}

export interface PageResponse {
  status: number;
  headers?: Record<string, string>;
  body?: Uint8Array | string;
}

/** A native question. Escape, closing and a missing box program all count as `cancel`. */
export interface MessageBox {
  kind: 'question' | 'warning' | 'error' | 'info';
  title: string;
  message: string;
  detail?: string;
  /** At least one; the last is the way out. */
  buttons: readonly string[];
  /** Index of the button that Enter presses. Defaults to the last. */
  safe?: number;
}

export interface FilePicker {
  title: string;
  kind: 'file' | 'files' | 'folder' | 'save';
  startIn?: string;
  buttonLabel?: string;
  filters?: readonly { name: string; extensions: readonly string[] }[];
}

export interface MenuItem {
  id: string;
  label?: string;
  kind?: 'item' | 'separator' | 'checkbox' | 'submenu';
  accelerator?: string;
  enabled?: boolean;
  checked?: boolean;
  items?: readonly MenuItem[];
}
