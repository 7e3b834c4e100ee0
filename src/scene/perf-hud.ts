// What a frame costs, for whoever wants to know: a small panel behind the key H.

import { readStoredString, writeStoredString } from '../core/storage/index.ts';
import { isTypingTarget } from '../core/typing.ts';
import type { GraphScene } from './graph-scene.ts';
import './perf-hud.css';
import type { SceneSetup } from './setup.ts';
import type { GraphViewMutable, GraphViewState } from './view-state.ts';

export const FRAME_SECTIONS = [
  'home-lerp',
  'orbit-pos',
  'edges',
  'state-lerp',
  'heat-terr',
  'zoom-zone',
  'labels',
  'controls',
  'batch-sync',
  'render',
] as const;

export type FrameSection = (typeof FRAME_SECTIONS)[number];
export type PerfHud = ReturnType<typeof createPerfHud>;

const FRAMES = 60;
/** The panel is written again after this many frames. */
const REFRESH = 6;

declare global {
  var perfHud: PerfHud | undefined;
}

/** Without its panel in the page it still measures. */
export function createPerfHud(
  { renderer }: SceneSetup,
  graph: GraphScene,
  state: GraphViewState,
  mutable: GraphViewMutable,
) {
  const panel = document.getElementById('perf-hud');
  const [head, sections, foot] = ['head', 'sections', 'foot'].map((part) =>
    document.getElementById(`perf-${part}`),
  );
  const times = new Float32Array(FRAMES);
  const costs = new Map<FrameSection, number>();
  let isEnabled = false;
  let place = 0;
  let frames = 0;
  let open: FrameSection | null = null;
  let openedAt = 0;
  const render = { calls: 0, triangles: 0, points: 0, lines: 0, programs: 0 };

  const hud = {
    get enabled(): boolean {
      return isEnabled;
    },
    /** A part of the frame begins; the one before it ends. */
    section(name: FrameSection): void {
      if (isEnabled) close(name);
    },
    endFrame(ms: number): void {
      if (!isEnabled) return;
      close(null);
      times[place] = ms;
      place = (place + 1) % FRAMES;
      const { calls, triangles, points, lines } = renderer.info.render;
      const programs = renderer.info.programs?.length ?? 0;
      Object.assign(render, { calls, triangles, points, lines, programs });
      if (++frames % REFRESH === 0) write();
    },
    snapshot,
  };

  enable(readStoredString('PERF_HUD') === '1');
  window.addEventListener('keydown', ({ key, ctrlKey, metaKey, altKey }) => {
    if (key.toLowerCase() !== 'h' || ctrlKey || metaKey || altKey || isTypingTarget()) return;
    enable(!isEnabled);
    writeStoredString('PERF_HUD', isEnabled ? '1' : '0');
  });
  globalThis.perfHud = hud;
  return hud;

  function enable(on: boolean): void {
    isEnabled = on;
    times.fill(16.7);
    costs.clear();
    open = null;
    if (panel) panel.style.display = on ? 'block' : 'none';
  }

  function close(next: FrameSection | null): void {
    const now = performance.now();
    if (open) costs.set(open, (costs.get(open) ?? 0) * 0.85 + (now - openedAt) * 0.15);
    open = next;
    openedAt = now;
  }

  function snapshot() {
    const avg = times.reduce((sum, time) => sum + time, 0) / FRAMES;
    return {
      fps: 1000 / avg,
      frameMs: { avg, min: Math.min(...times), max: Math.max(...times) },
      sections: Object.fromEntries(costs),
      renderer: { ...render },
      meshes: graph.meshes.size,
      labelDivs: document.getElementById('labels')?.childElementCount ?? 0,
      edges: graph.threads.mesh.userData.links as number,
      mode: {
        heatmap: state.heatmapMode,
        terrT: mutable.terrT,
        selected: state.selectedId !== null,
        layout: state.layoutMode,
        zoom: state.zoomZone,
      },
    };
  }

  function write(): void {
    const { fps, frameMs, renderer, meshes, edges, labelDivs, mode } = snapshot();
    const fpsClass = fps >= 55 ? 'ok' : fps >= 45 ? 'hot' : 'warn';
    if (head) {
      head.innerHTML =
        `<b>FPS</b> <span class="${fpsClass}">${fps.toFixed(1)}</span>  min ${(1000 / frameMs.max).toFixed(0)} max ${(1000 / frameMs.min).toFixed(0)}\n` +
        `frame <b>${frameMs.avg.toFixed(2)}</b> ms  (${frameMs.min.toFixed(1)}…${frameMs.max.toFixed(1)})\n` +
        `calls <b>${renderer.calls}</b>  tri ${renderer.triangles}  prog ${renderer.programs}`;
    }
    if (sections) {
      sections.innerHTML = FRAME_SECTIONS.filter((name) => costs.has(name))
        .map((name) => {
          const cost = costs.get(name)!;
          const heat = cost > 4 ? 'warn' : cost > 2 ? 'hot' : '';
          return `<span class="${heat}">${name.padEnd(11)} ${cost.toFixed(2)}ms</span>`;
        })
        .join('\n');
    }
    if (foot) {
      const flags = [
        mode.heatmap && 'HM',
        mode.terrT > 0.05 && `TERR${mode.terrT.toFixed(2)}`,
        mode.selected && 'SEL',
        mode.layout === 'structured' && 'STR',
      ].filter(Boolean);
      foot.textContent =
        `nodes ${meshes}  edges ${edges}  lbl ${labelDivs}\n` +
        `dessinés : ${graph.instances.stats.visible}n\n` +
        `mode ${flags.join('·') || 'GRAPH'}\nzoom ${mode.zoom}`;
    }
  }
}
