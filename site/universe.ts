// The 3D view of a published site: loaded when a visitor first asks for it, and once.

import type { GraphViewHandle } from '#features/graph/page/mount.ts';
import { guessOrganizationSystem } from '#vault/page/profile.ts';

export type UniverseStatus = 'idle' | 'loading' | 'ready' | 'unavailable';

export interface UniverseOptions {
  /** Of the notes that it shows. */
  ids: readonly string[];
  openNote(id: string): void;
  /** True when the click on the sky was used up. */
  onBackground(): boolean;
  onStatus(): void;
}

export type SiteUniverse = ReturnType<typeof createUniverse>;

export function createUniverse({ ids, openNote, onBackground, onStatus }: UniverseOptions) {
  let status: UniverseStatus = 'idle';
  let view: GraphViewHandle | undefined;
  let mounting: Promise<void> | undefined;

  return {
    status: () => status,
    /** Ends as "ready" or as "unavailable", for the rest of the visit. */
    mount: () => (mounting ??= mount()),
    select: (id: string | null) => view?.select(id),
    view: () => view,
  };

  async function mount(): Promise<void> {
    setStatus('loading');
    try {
      if (!isWebglAvailable()) throw new Error('WebGL indisponible');
      const { mountGraphView } = await import('#features/graph/page/mount.ts');
      guessOrganizationSystem(ids); // folders become regions where the author sorts by folder
      view = await mountGraphView({ onOpenNote: openNote, onClickNote: openNote, onBackground });
      setStatus('ready');
    } catch (error) {
      console.warn('[orvane-reader]', 'Graphe 3D indisponible', error);
      document.getElementById('stage')?.replaceChildren();
      setStatus('unavailable');
    }
  }

  function setStatus(next: UniverseStatus): void {
    status = next;
    onStatus();
  }
}

export function isWebglAvailable(): boolean {
  try {
    const canvas = document.createElement('canvas');
    const gl = canvas.getContext('webgl2') ?? canvas.getContext('webgl');
    gl?.getExtension('WEBGL_lose_context')?.loseContext();
    return gl !== null;
  } catch {
    return false;
  }
}
