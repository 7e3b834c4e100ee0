// Every panel of the page by name: whoever opens or raises one need not know who built it.

/** What a panel offers the page; its own members come on top. */
export interface PanelRecord {
  id: string;
  open(...args: never[]): unknown;
  close(): unknown;
  isOpen(): boolean;
  destroy(): unknown;
  /** Raised by `bringToFront`. */
  el?: HTMLElement | null;
}

declare global {
  var __orvanePanels: PanelManager | undefined;
}

const Z_BASE = 5000;
const Z_CEILING = 9000;

export class PanelManager {
  readonly #panels = new Map<string, PanelRecord>();
  #top = Z_BASE;

  register(panel: PanelRecord): void {
    this.#panels.set(panel.id, panel);
  }

  /** Throws for a panel that nobody registered. */
  get<Panel extends PanelRecord = PanelRecord>(id: string): Panel {
    const panel = this.#panels.get(id);
    if (!panel) throw new Error(`[panel-manager] unknown panel "${id}"`);
    return panel as Panel;
  }

  open(id: string, ...args: unknown[]): unknown {
    return this.get(id).open(...(args as never[]));
  }

  close(id: string): void {
    this.get(id).close();
  }

  closeAll(): void {
    for (const [id, panel] of this.#panels) attempt(`close "${id}"`, () => panel.close());
  }

  destroy(id: string): void {
    const panel = this.#panels.get(id);
    if (!panel) return;
    attempt(`destroy "${id}"`, () => panel.destroy());
    this.#panels.delete(id);
  }

  isOpen(id: string): boolean {
    return this.#panels.get(id)?.isOpen() ?? false;
  }

  bringToFront(id: string): void {
    const element = this.#panels.get(id)?.el;
    if (!element) return;
    if (this.#top >= Z_CEILING) this.renormalize();
    element.style.zIndex = String(++this.#top);
  }

  /** Numbers the panels anew from the bottom, in the order in which they lie. */
  renormalize(): void {
    const elements = [...this.#panels.values()].flatMap(({ el }) => el ?? []);
    const layer = (element: HTMLElement) => Number.parseInt(element.style.zIndex, 10) || 0;
    elements.sort((a, b) => layer(a) - layer(b));
    this.#top = Z_BASE;
    for (const element of elements) element.style.zIndex = String(++this.#top);
  }
}

export const panelManager = new PanelManager();
globalThis.__orvanePanels = panelManager;

function attempt(task: string, run: () => void): void {
  try {
    run();
  } catch (error) {
    console.warn(`[panel-manager] ${task}`, error);
  }
}
