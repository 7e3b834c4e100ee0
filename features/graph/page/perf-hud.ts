// What a frame costs, for whoever wants to know: a small panel behind the key H.

import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import type { EdgeSystem } from './edges/system.ts';
import type { GraphScene } from './graph-scene.ts';
import { hasUniverseKeyboard } from './keyboard.ts';
import './perf-hud.css';
import type { SceneSetup } from './setup.ts';
import type { GraphViewMutable, GraphViewState } from './view-state.ts';

const FRAME_SECTIONS = [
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
/** Milliseconds over which things that happen now and then are counted. */
const RATE_WINDOW = 400;

declare global {
  var perfHud: PerfHud | undefined;
}

/** Without its panel in the page it still measures. */
export function createPerfHud(
  { renderer }: SceneSetup,
  { graph, edges }: { graph: GraphScene; edges: Pick<EdgeSystem, 'drawnLinks' | 'uploads'> },
  state: GraphViewState,
  mutable: GraphViewMutable,
) {
  const part = (name: string) => document.getElementById(`perf-${name}`);
  let open: FrameSection | null = null;
  let openedAt = 0;
  const render = { calls: 0, triangles: 0, points: 0, lines: 0, programs: 0 };
  const uploads = { 'inst-up': 0, 'edge-up': 0 };

  const hud = {
    el: part('hud'),
    head: part('head'),
    sectionsEl: part('sections'),
    foot: part('foot'),
    enabled: false,
    /** The last frames in milliseconds, and the place of the next one. */
    ft: new Float32Array(FRAMES),
    fti: 0,
    /** What each part of a frame costs, smoothed. */
    sections: {} as Partial<Record<FrameSection, number>>,
    counters: {} as Record<string, number>,
    countersWindowStart: 0,
    /** Times a second. */
    countersRate: {} as Record<string, number>,
    refreshCounter: 0,
    count(name: string, n = 1): void {
      if (hud.enabled) hud.counters[name] = (hud.counters[name] ?? 0) + n;
    },
    /** A part of the frame begins; the one before it ends. */
    section(name: FrameSection): void {
      if (hud.enabled) close(name);
    },
    endFrame(ms: number): void {
      if (!hud.enabled) return;
      close(null);
      countUploads();
      hud.ft[hud.fti] = ms;
      hud.fti = (hud.fti + 1) % FRAMES;
      const { calls, triangles, points, lines } = renderer.info.render;
      const programs = renderer.info.programs?.length ?? 0;
      Object.assign(render, { calls, triangles, points, lines, programs });
      if (++hud.refreshCounter < REFRESH) return;
      hud.refreshCounter = 0;
      measureRates();
      write();
    },
    snapshot,
  };

  enable(readStoredString('PERF_HUD') === '1');
  window.addEventListener('keydown', ({ key, ctrlKey, metaKey, altKey }) => {
    if (key.toLowerCase() !== 'h' || ctrlKey || metaKey || altKey) return;
    if (hasUniverseKeyboard()) keep(!hud.enabled);
  });
  part('close')?.addEventListener('click', () => keep(false));
  globalThis.perfHud = hud;
  return hud;

  function keep(on: boolean): void {
    enable(on);
    writeStoredString('PERF_HUD', on ? '1' : '0');
  }

  function enable(on: boolean): void {
    hud.enabled = on;
    hud.ft.fill(16.7);
    Object.assign(hud, { sections: {}, counters: {}, countersRate: {} });
    hud.countersWindowStart = performance.now();
    open = null;
    if (hud.el) hud.el.style.display = on ? 'block' : 'none';
  }

  function close(next: FrameSection | null): void {
    const now = performance.now();
    if (open) hud.sections[open] = (hud.sections[open] ?? 0) * 0.85 + (now - openedAt) * 0.15;
    open = next;
    openedAt = now;
  }

  function countUploads(): void {
    const now = { 'inst-up': graph.instances.stats.uploads, 'edge-up': edges.uploads() };
    for (const name of ['inst-up', 'edge-up'] as const) {
      if (now[name] > uploads[name]) hud.count(name, now[name] - uploads[name]);
      uploads[name] = now[name];
    }
  }

  function measureRates(): void {
    const now = performance.now();
    const passed = now - hud.countersWindowStart;
    if (passed <= RATE_WINDOW) return;
    hud.countersRate = Object.fromEntries(
      Object.entries(hud.counters).map(([name, n]) => [name, (n * 1000) / passed]),
    );
    hud.counters = {};
    hud.countersWindowStart = now;
  }

  function snapshot() {
    const avg = hud.ft.reduce((sum, time) => sum + time, 0) / FRAMES;
    return {
      fps: 1000 / avg,
      frameMs: { avg, min: Math.min(...hud.ft), max: Math.max(...hud.ft) },
      sections: { ...hud.sections },
      renderer: { ...render },
      rates: { ...hud.countersRate },
      meshes: graph.meshes.size,
      labelDivs: document.getElementById('labels')?.childElementCount ?? 0,
      edges: linksOf(graph) + edges.drawnLinks() + state.edgeObjects.length,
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
    const { fps, frameMs, renderer, meshes, labelDivs, mode, ...shown } = snapshot();
    const fpsClass = fps >= 55 ? 'ok' : fps >= 45 ? 'hot' : 'warn';
    if (hud.head) {
      hud.head.innerHTML =
        `<b>FPS</b> <span class="${fpsClass}">${fps.toFixed(1)}</span>  min ${(1000 / frameMs.max).toFixed(0)} max ${(1000 / frameMs.min).toFixed(0)}\n` +
        `frame <b>${frameMs.avg.toFixed(2)}</b> ms  (${frameMs.min.toFixed(1)}…${frameMs.max.toFixed(1)})\n` +
        `calls <b>${renderer.calls}</b>  tri ${renderer.triangles}  lines ${renderer.lines}  prog ${renderer.programs}`;
    }
    if (hud.sectionsEl) {
      hud.sectionsEl.innerHTML = FRAME_SECTIONS.flatMap((name) => {
        const cost = shown.sections[name];
        if (cost === undefined) return [];
        const heat = cost > 4 ? 'warn' : cost > 2 ? 'hot' : '';
        return `<span class="${heat}">${name.padEnd(11)} ${cost.toFixed(2)}ms</span>`;
      }).join('\n');
    }
    if (!hud.foot) return;
    const flags = [
      mode.heatmap && 'HM',
      mode.terrT > 0.05 && `TERR${mode.terrT.toFixed(2)}`,
      mode.selected && 'SEL',
      mode.layout === 'structured' && 'STR',
    ].filter(Boolean);
    const rates = Object.entries(shown.rates)
      .filter(([, rate]) => rate >= 0.05)
      .map(([name, rate]) => `${name} ${rate.toFixed(rate < 10 ? 1 : 0)}/s`);
    hud.foot.textContent = [
      `nodes ${meshes}  edges ${shown.edges}  lbl ${labelDivs}`,
      `dessinés : ${graph.instances.stats.visible}n · ${linksOf(graph)}intra · ${edges.drawnLinks()}inter`,
      `mode ${flags.join('·') || 'GRAPH'}`,
      `zoom ${mode.zoom}  labelF ${state.labelFactor.toFixed(2)}`,
      ...(rates.length > 0 ? [rates.join('  ')] : []),
    ].join('\n');
  }
}

/** The links of the regions' trees. */
function linksOf({ threads }: GraphScene): number {
  return threads.mesh.userData.links;
}
