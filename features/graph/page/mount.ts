// The universe of a published site: the same as in the application, without what needs the vault.

import type { Color } from 'three';
import { DEFAULT_NODE_COLOR } from '#vault/page/color-groups.ts';
import { getVaultConventions } from '#vault/page/conventions.ts';
import { findMapNotes } from '#vault/page/map-notes.ts';
import { assembleGraphView, type GraphView } from './assemble.ts';
import { centreInFreeView } from './camera/free-view.ts';
import type { GraphScene } from './graph-scene.ts';
import { createScene, type SceneSetup } from './setup.ts';
import { loadUniverseGraph } from './sync/load.ts';
import { createGraphViewState } from './view-state.ts';

export interface GraphViewCallbacks {
  onOpenNote(id: string): void;
  onClickNote(id: string): void;
  /** True when the click on the sky was used up. */
  onBackground(): boolean;
  /** 24 bits. Defaults to the hue of the note's region. */
  colorOf?(path: string): number;
}

export interface GraphViewHandle {
  graph: GraphScene;
  camera: SceneSetup['camera'];
  /** Clears the selection for a note that is not there. */
  select(id: string | null): void;
  /** Draws a frame and tells what is on it. */
  probe(): FrameProbe;
  /** Frames drawn since the view started. */
  renders(): number;
}

export interface FrameProbe {
  width: number;
  height: number;
  drawCalls: number;
  /** Pixels that differ from the ground of the sky. */
  nonBackground: number;
  opaque: number;
}

/** Once for a page. Rejects when anything fails: the page then does without. */
export async function mountGraphView(callbacks: GraphViewCallbacks): Promise<GraphViewHandle> {
  const { onOpenNote, onClickNote, onBackground } = callbacks;
  const colorOf = callbacks.colorOf ?? (() => DEFAULT_NODE_COLOR);
  const state = createGraphViewState();
  const setup = createScene();
  const { graph } = await loadUniverseGraph(setup, {
    state,
    colorOf,
    islets: true,
    planets: false,
    belt: false,
    labelLayer: document.getElementById('labels') ?? document.body,
    applyHiddenPaths() {},
    mark: (phase) => performance.mark(`orvane:${phase}`),
  });
  const view = assembleGraphView({
    setup,
    graph,
    state,
    spatial: false,
    suspendOnBlur: false,
    colorForNote: colorOf,
    anchors: { projectFolder: await findProjectFolder(), mocPaths: await findMapNotes() },
    onInfoRender() {},
    onClickNode: (id, { meta, ctrl }) => (meta || ctrl ? onOpenNote(id) : onClickNote(id)),
    onDblClickNode: onOpenNote,
    onContextMenuNode() {},
    onClickBackground: onBackground,
  });
  centreInFreeView(setup.camera, graph.names.setFree);
  view.controller.start();
  return {
    graph,
    camera: setup.camera,
    select: (id) => select(view, graph, id),
    probe: () => probe(setup),
    renders: view.controller.frames,
  };
}

function select({ selection }: GraphView, graph: GraphScene, id: string | null): void {
  if (id !== null && graph.meshes.has(id)) selection.selectNode(id);
  else selection.clearSelection();
}

async function findProjectFolder(): Promise<string | null> {
  const conventions = await getVaultConventions().catch(() => null);
  return conventions?.corpusFolders.project ?? null;
}

function probe({ scene, renderer, draw }: SceneSetup): FrameProbe {
  const gl = renderer.getContext();
  if (!gl) return { width: 0, height: 0, drawCalls: 0, nonBackground: 0, opaque: 0 };
  renderer.info.reset();
  draw();
  const { drawingBufferWidth: width, drawingBufferHeight: height } = gl;
  const pixels = new Uint8Array(width * height * 4);
  gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  const ground = (scene.background as Color).getHex();
  const [r, g, b] = [ground >> 16, (ground >> 8) & 255, ground & 255];
  let nonBackground = 0;
  let opaque = 0;
  for (let i = 0; i < pixels.length; i += 4) {
    const away =
      Math.abs(pixels[i]! - r) + Math.abs(pixels[i + 1]! - g) + Math.abs(pixels[i + 2]! - b);
    if (away > 48) nonBackground++;
    if (pixels[i + 3]! > 0) opaque++;
  }
  return { width, height, drawCalls: renderer.info.render.calls, nonBackground, opaque };
}
