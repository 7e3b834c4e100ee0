// The library as a small graph of covers: who speaks of the same is joined by a faint line, who
// disagrees by a red one.

import { onUiFontChange } from '#base/page/appearance.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { isPageActive, onPageActiveChange } from '#base/page/page-activity.ts';
import { onThemeChange } from '#base/page/theme.ts';
import type { CorpusEdge } from '../../common/corpus-graph.ts';
import type { LibraryForces } from '../../common/forces.ts';
import { createCovers, SHADOW_ROOM } from './covers.ts';
import { createSimulation } from './simulation.ts';

export interface CoverNode {
  id: string;
  label: string;
  colour: string;
  /** An address that the page can show. */
  cover?: string | undefined;
}

export interface CorpusCanvasOptions {
  forces: LibraryForces;
  onNodeClick(id: string): void;
  onEdgeClick(edge: CorpusEdge): void;
  onBackgroundClick(): void;
  /** Empty for none. */
  tooltipFor(id: string): string;
}

interface ShownNode extends CoverNode {
  width: number;
  height: number;
  /** Half the diagonal. */
  radius: number;
}

type Point = readonly [x: number, y: number];

const TENSION_RGB = '224, 73, 106';
const COVER = [30, 42] as const;
const SETTLE_SPEED = 0.05;
/** Of a frame: nobody waits for the covers to find their places. */
const LAYOUT_MS = 6;
const PULSE_FRAME_MS = 50;
const HIT_PX = 6;
const DRAG_PX = 3;
const [ZOOM_MIN, ZOOM_MAX] = [0.3, 4];
const LABEL_ZOOM = 0.55;
const NAME_PX = 11;
const DIM = 0.15;
/** Room that a cover needs around it, with its name. */
const CELL_PX = 120;
/** For the legend above and the figures below. */
const [TOP_PX, BOTTOM_PX] = [38, 72];
const UNSIZED = { width: 320, height: 220 };

type Box = readonly [left: number, top: number, right: number, bottom: number];

function overlap(one: Box, other: Box): boolean {
  return one[0] < other[2] && other[0] < one[2] && one[1] < other[3] && other[1] < one[3];
}

/** The id and all that an edge joins to it. */
export function neighbourhoodOf(edges: readonly CorpusEdge[], id: string): Set<string> {
  return new Set([id, ...edges.flatMap(({ a, b }) => (a === id ? b : b === id ? a : []))]);
}

export function createCorpusCanvas(canvas: HTMLCanvasElement, options: CorpusCanvasOptions) {
  const context = canvas.getContext('2d')!;
  const simulation = createSimulation();
  const covers = createCovers(() => draw());
  let forces = options.forces;
  let nodes: ShownNode[] = [];
  let edges: { from: number; to: number; edge: CorpusEdge }[] = [];
  let selected: string | null = null;
  let focus: ReadonlySet<string> | null = null;
  let hovered = -1;
  let area = UNSIZED;
  /** Where the covers lie: larger than the canvas when there are many. */
  let field = UNSIZED;
  let [scale, offsetX, offsetY] = [1, 0, 0];
  /** Until the user looks closer. */
  let showsAll = true;
  let look = { background: '', ink: '', edge: '', font: '' };
  let isStarted = false;
  let moves = false;
  let frame = 0;
  let pulsedAt = 0;
  /** Where the pointer was pressed, and what it holds. */
  let press: { at: Point; node: number; grip: Point; moved: boolean } | null = null;

  const sizes = new ResizeObserver(takeSize);
  onThemeChange(readLook);
  onUiFontChange(readLook);
  onPageActiveChange((isActive) => (isActive ? wake() : rest()));
  canvas.addEventListener('pointerdown', onPress);
  canvas.addEventListener('pointermove', onMove);
  canvas.addEventListener('pointerup', onRelease);
  canvas.addEventListener('pointercancel', () => endPress());
  canvas.addEventListener('pointerleave', () => showHover(-1));
  canvas.addEventListener('wheel', onWheel, { passive: false });

  return {
    /** Nodes that stay keep their places. */
    setData(next: readonly CoverNode[], joined: readonly CorpusEdge[]): void {
      const degrees = new Map<string, number>();
      for (const { a, b } of joined) {
        for (const id of [a, b]) degrees.set(id, (degrees.get(id) ?? 0) + 1);
      }
      const most = Math.max(1, ...next.map(({ id }) => degrees.get(id) ?? 0));
      nodes = next.map((node) => {
        const size = 1 + (0.7 * (degrees.get(node.id) ?? 0)) / most;
        const [width, height] = COVER.map((side) => side * size) as [number, number];
        return { ...node, width, height, radius: Math.hypot(width, height) / 2 };
      });
      const places = new Map(nodes.map(({ id }, at) => [id, at]));
      edges = joined.flatMap((edge) => {
        const [from, to] = [places.get(edge.a), places.get(edge.b)];
        return from === undefined || to === undefined || from === to ? [] : { from, to, edge };
      });
      takeField();
      const pairs = edges.map(({ from, to }) => [from, to] as const);
      simulation.setGraph(nodes, pairs, field);
      hovered = -1;
      press = null;
      setFocus(focus);
      layOut();
    },
    setSelected(id: string | null): void {
      selected = id;
      draw();
    },
    setForces(next: LibraryForces): void {
      forces = next;
      layOut();
    },
    /** All others grow faint. */
    setFocus(ids: ReadonlySet<string> | null): void {
      setFocus(ids);
      draw();
    },
    start(): void {
      isStarted = true;
      readLook();
      sizes.observe(canvas);
      takeSize();
      layOut();
    },
    stop(): void {
      isStarted = false;
      sizes.disconnect();
      rest();
    },
  };

  function setFocus(ids: ReadonlySet<string> | null): void {
    const known = new Set(nodes.flatMap(({ id }) => (ids?.has(id) ? id : [])));
    focus = known.size > 0 ? known : null;
  }

  function readLook(): void {
    const style = getComputedStyle(document.body);
    const value = (name: string) => style.getPropertyValue(name).trim();
    look = {
      background: value('--fg-graph-bg'),
      ink: value('--fg-graph-ink-rgb'),
      edge: value('--fg-graph-edge-rgb'),
      font: style.fontFamily,
    };
    draw();
  }

  function takeSize(): void {
    const { clientWidth, clientHeight } = canvas;
    area = {
      width: clientWidth || UNSIZED.width,
      height: clientHeight || UNSIZED.height,
    };
    canvas.width = Math.round(area.width * devicePixelRatio);
    canvas.height = Math.round(area.height * devicePixelRatio);
    takeField();
    paint(1); // an empty one would flash
    layOut();
  }

  function takeField(): void {
    const width = area.width;
    const height = Math.max(CELL_PX, area.height - TOP_PX - BOTTOM_PX);
    const room = Math.max(1, Math.sqrt((nodes.length * CELL_PX ** 2) / (width * height)));
    const next = { width: width * room, height: height * room };
    simulation.stretch(next.width / field.width, next.height / field.height);
    field = next;
    if (showsAll) [scale, offsetX, offsetY] = [Math.max(ZOOM_MIN, 1 / room), 0, TOP_PX];
  }

  function layOut(): void {
    moves = true;
    wake();
  }

  function draw(): void {
    pulsedAt = 0;
    wake();
  }

  function wake(): void {
    if (isStarted && isPageActive()) frame ||= requestAnimationFrame(tick);
  }

  function rest(): void {
    cancelAnimationFrame(frame);
    frame = 0;
  }

  /** Goes on while something moves; then only the tensions pulse, more slowly. */
  function tick(time: number): void {
    frame = 0;
    const isHeld = press !== null && press.node >= 0;
    const end = performance.now() + (isHeld ? 0 : LAYOUT_MS);
    while (moves) {
      moves = simulation.step(forces, field) > SETTLE_SPEED || isHeld;
      if (performance.now() >= end) break;
    }
    const pulses = !prefersStillness() && edges.some(({ edge }) => edge.kind === 'tension');
    if (moves || !pulses || time - pulsedAt >= PULSE_FRAME_MS) {
      pulsedAt = time;
      paint(pulses ? 0.5 + 0.5 * Math.sin(time * 0.004) : 1);
    }
    if (moves || pulses) wake();
  }

  function paint(pulse: number): void {
    context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
    context.fillStyle = look.background;
    context.fillRect(0, 0, area.width, area.height);
    context.translate(offsetX, offsetY);
    context.scale(scale, scale);
    for (const kind of ['similar', 'tension'] as const) {
      for (const line of edges) if (line.edge.kind === kind) paintEdge(line, pulse);
    }
    for (const [at, node] of nodes.entries()) paintNode(node, at);
    if (scale >= LABEL_ZOOM) paintNames();
    context.globalAlpha = 1;
    context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
    if (hovered >= 0) paintTooltip(hovered);
  }

  function paintEdge({ from, to, edge }: (typeof edges)[number], pulse: number): void {
    const { kind, score, a, b } = edge;
    const isTension = kind === 'tension';
    const isClear = !focus || (focus.has(a) && focus.has(b));
    const alpha = isTension
      ? Math.min(0.9, 0.4 + 0.12 * score) * (0.55 + 0.45 * pulse)
      : Math.min(0.26, 0.09 + 0.035 * score);
    const width = isTension ? Math.min(2, 0.8 + 0.3 * score) : Math.min(1.1, 0.45 + 0.16 * score);
    context.globalAlpha = isClear ? alpha : alpha * DIM;
    context.strokeStyle = `rgb(${isTension ? TENSION_RGB : look.edge})`;
    context.lineWidth = width / scale;
    context.beginPath();
    context.moveTo(simulation.x(from), simulation.y(from));
    context.lineTo(simulation.x(to), simulation.y(to));
    context.stroke();
  }

  function paintNode({ id, label, colour, cover, width, height }: ShownNode, at: number): void {
    const isSelected = id === selected;
    const [left, top] = [simulation.x(at) - width / 2, simulation.y(at) - height / 2];
    const shape = { url: cover, label, colour, width, height, isSelected };
    const sprite = covers.draw(shape, `rgba(${look.ink}, 0.95)`, look.font);
    const isClear = !focus || focus.has(id);
    context.globalAlpha = isClear ? 1 : DIM;
    context.drawImage(
      ...([sprite, left - SHADOW_ROOM, top - SHADOW_ROOM] as const),
      ...([width + 2 * SHADOW_ROOM, height + 2 * SHADOW_ROOM] as const),
    );
  }

  /** A name for which there is no room waits until one looks closer; those joined to most come first. */
  function paintNames(): void {
    context.fillStyle = `rgb(${look.ink})`;
    context.font = `${NAME_PX / scale}px ${look.font}`;
    context.textAlign = 'center';
    context.textBaseline = 'top';
    const boxes = nodes.map(({ width, height }, at): Box => {
      const [x, y] = [simulation.x(at), simulation.y(at)];
      return [x - width / 2, y - height / 2, x + width / 2, y + height / 2];
    });
    const rankOf = ({ id, height }: ShownNode) =>
      id === selected ? Infinity : height + (focus?.has(id) ? 2 * COVER[1] : 0);
    const order = [...nodes.keys()].sort((a, b) => rankOf(nodes[b]!) - rankOf(nodes[a]!));
    for (const at of order) {
      const { id, label } = nodes[at]!;
      const name = label.length > 18 ? `${label.slice(0, 17)}…` : label;
      const half = context.measureText(name).width / 2;
      const middle = Math.max(half, Math.min(field.width - half, simulation.x(at)));
      const top = boxes[at]![3] + 4 / scale;
      const box: Box = [middle - half, top, middle + half, top + NAME_PX / scale];
      if (id !== selected && boxes.some((other) => overlap(box, other))) continue;
      boxes.push(box);
      const isClear = !focus || focus.has(id);
      context.globalAlpha = (id === selected ? 0.95 : 0.62) * (isClear ? 1 : DIM);
      context.fillText(name, middle, top);
    }
  }

  function paintTooltip(at: number): void {
    const text = options.tooltipFor(nodes[at]!.id);
    if (!text) return;
    context.font = `11px ${look.font}`;
    const width = context.measureText(text).width + 16;
    const x = simulation.x(at) * scale + offsetX;
    const y = simulation.y(at) * scale + offsetY;
    const left = Math.max(4, Math.min(x + 12, area.width - width - 4));
    const top = y - 28 < 0 ? y + 12 : y - 28;
    context.beginPath();
    context.roundRect(left, top, width, 22, 6);
    context.fillStyle = 'rgba(12, 10, 22, 0.95)';
    context.fill();
    context.strokeStyle = 'rgba(255, 255, 255, 0.14)';
    context.lineWidth = 1;
    context.stroke();
    context.fillStyle = 'rgba(255, 255, 255, 0.92)';
    context.textAlign = 'left';
    context.textBaseline = 'middle';
    context.fillText(text, left + 8, top + 11);
  }

  function pointOf({ offsetX: x, offsetY: y }: MouseEvent): Point {
    return [(x - offsetX) / scale, (y - offsetY) / scale];
  }

  /** The nearest one within reach; -1 for none. */
  function nodeAt([x, y]: Point): number {
    let [found, nearest] = [-1, Number.POSITIVE_INFINITY];
    for (const [at, { radius }] of nodes.entries()) {
      const distance = Math.hypot(simulation.x(at) - x, simulation.y(at) - y);
      if (distance > radius + HIT_PX || distance >= nearest) continue;
      [found, nearest] = [at, distance];
    }
    return found;
  }

  /** A tension before any other line. */
  function edgeAt(point: Point): CorpusEdge | undefined {
    for (const kind of ['tension', 'similar'] as const) {
      const near = edges
        .filter(({ edge }) => edge.kind === kind)
        .map(({ from, to, edge }) => ({ edge, distance: distanceTo(point, from, to) }))
        .filter(({ distance }) => distance <= HIT_PX / scale)
        .sort((a, b) => a.distance - b.distance);
      if (near[0]) return near[0].edge;
    }
    return undefined;
  }

  function distanceTo([x, y]: Point, from: number, to: number): number {
    const [startX, startY] = [simulation.x(from), simulation.y(from)];
    const [dx, dy] = [simulation.x(to) - startX, simulation.y(to) - startY];
    const length = dx * dx + dy * dy;
    const along = length < 1e-6 ? 0 : ((x - startX) * dx + (y - startY) * dy) / length;
    const at = Math.min(1, Math.max(0, along));
    return Math.hypot(startX + at * dx - x, startY + at * dy - y);
  }

  function onPress(event: PointerEvent): void {
    if (event.button !== 0) return;
    canvas.setPointerCapture(event.pointerId);
    const point = pointOf(event);
    const node = nodeAt(point);
    const grip: Point =
      node >= 0
        ? [simulation.x(node) - point[0], simulation.y(node) - point[1]]
        : [offsetX - event.offsetX, offsetY - event.offsetY];
    press = { at: [event.offsetX, event.offsetY], node, grip, moved: false };
    if (node < 0) canvas.style.cursor = 'grabbing';
  }

  function onMove(event: PointerEvent): void {
    const point = pointOf(event);
    if (!press) {
      const node = nodeAt(point);
      canvas.style.cursor = node >= 0 || edgeAt(point) ? 'pointer' : 'grab';
      showHover(node);
      return;
    }
    const { at, node, grip } = press;
    press.moved ||= Math.hypot(event.offsetX - at[0], event.offsetY - at[1]) > DRAG_PX;
    if (!press.moved) return;
    if (node >= 0) {
      simulation.hold(node, point[0] + grip[0], point[1] + grip[1]);
      layOut();
    } else {
      [offsetX, offsetY] = [event.offsetX + grip[0], event.offsetY + grip[1]];
      showsAll = false;
      draw();
    }
  }

  function onRelease(event: PointerEvent): void {
    const released = endPress();
    if (!released || released.moved) return;
    const node = nodes[released.node];
    const edge = node ? undefined : edgeAt(pointOf(event));
    if (node) {
      const lines = edges.map(({ edge }) => edge);
      setFocus(neighbourhoodOf(lines, node.id));
      options.onNodeClick(node.id);
    } else if (edge) options.onEdgeClick(edge);
    else {
      setFocus(null);
      options.onBackgroundClick();
    }
    draw();
  }

  function endPress(): typeof press {
    const ended = press;
    press = null;
    simulation.letGo();
    canvas.style.cursor = 'grab';
    return ended;
  }

  function showHover(node: number): void {
    if (node === hovered) return;
    hovered = node;
    draw();
  }

  function onWheel(event: WheelEvent): void {
    event.preventDefault();
    const [x, y] = pointOf(event);
    const zoomed = scale * Math.exp(-event.deltaY * 0.0015);
    showsAll = false;
    scale = Math.min(ZOOM_MAX, Math.max(ZOOM_MIN, zoomed));
    offsetX = event.offsetX - x * scale;
    offsetY = event.offsetY - y * scale;
    draw();
  }
}
