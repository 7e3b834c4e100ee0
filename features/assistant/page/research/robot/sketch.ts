// What the robot leaves on the pages: marks on words, a selection, a thread, passages on their way.

import type { RobotSim } from './body.ts';
import type { RobotColours } from './body-drawing.ts';
import type { LimbId } from './body-plan.ts';
import { centreOf, type Ground } from './ground.ts';
import type { Annotation, PageNotes } from './page-notes.ts';
import { between, clamp, type Point } from './points.ts';

export interface Sketch {
  /** The last word is selected up to the tip of the limb. */
  selection?: { words: readonly HTMLElement[]; limb: LimbId } | undefined;
  /** Runs through the passages that an answer is drawn from. */
  thread: HTMLElement[];
  /** Passages that fly to the counter; `done` goes from 0 to 1. */
  parcels: { from: Point; done: number }[];
}

export interface SketchColours extends RobotColours, Record<Annotation['kind'], string> {
  accent: string;
  font: string;
}

interface Scene {
  context: CanvasRenderingContext2D;
  colours: SketchColours;
  ground: Ground;
  robot: RobotSim;
}

export function drawSketch(scene: Scene, sketch: Sketch, notes: PageNotes): void {
  const { context, colours, ground } = scene;
  const centres = (elements: readonly HTMLElement[]) =>
    elements.map((element) => centreOf(ground.boxOf(element)));
  const view = ground.view();
  context.save();
  context.beginPath();
  context.rect(view.x, view.y, view.width, view.height);
  context.clip();
  const starts = sketch.thread.map((item) => {
    const { left, y, height } = ground.boxOf(item);
    return { x: left + 10, y: y + height / 2 };
  });
  drawLine(context, starts, { colour: colours.accent, width: 1, alpha: 0.7 });
  for (const annotation of notes.annotations()) drawAnnotation(scene, annotation);
  const keywords = centres(notes.annotations().map(({ word }) => word));
  drawLine(context, keywords, { colour: colours.ink, width: 0.7, alpha: 0.5 });
  if (sketch.selection) drawSelection(scene, sketch.selection);
  context.restore();
  drawParcels(scene, sketch.parcels);
}

function drawLine(
  context: CanvasRenderingContext2D,
  points: readonly Point[],
  { colour, width, alpha }: { colour: string; width: number; alpha: number },
): void {
  if (points.length < 2) return;
  Object.assign(context, { strokeStyle: colour, lineWidth: width, globalAlpha: alpha });
  context.beginPath();
  for (const { x, y } of points) context.lineTo(x, y);
  context.stroke();
}

function drawAnnotation({ context, colours, ground }: Scene, { word, kind }: Annotation): void {
  const { left, right, top, bottom, width, height } = ground.boxOf(word);
  context.fillStyle = context.strokeStyle = colours[kind];
  Object.assign(context, { lineWidth: 1, globalAlpha: kind === 'highlight' ? 0.35 : 1 });
  context.beginPath();
  if (kind === 'frame') context.rect(left - 2, top - 1, width + 4, height + 2);
  if (kind === 'highlight') context.rect(left - 1, top - 1, width + 2, height + 2);
  if (kind === 'underline') {
    context.moveTo(left, bottom + 1);
    context.lineTo(right, bottom + 1);
  }
  if (kind === 'circle') {
    const [x, y] = [left + width / 2, top + height / 2];
    context.ellipse(x, y, width / 2 + 4, height / 2 + 3, 0, 0, 2 * Math.PI);
  }
  if (kind === 'highlight') context.fill();
  else context.stroke();
}

/** Words that stand side by side are one stroke. */
function drawSelection(
  { context, colours, ground, robot }: Scene,
  { words, limb }: NonNullable<Sketch['selection']>,
): void {
  const strokes: { left: number; right: number; top: number; height: number }[] = [];
  for (const word of words) {
    const { left, right: end, top, height } = ground.boxOf(word);
    const { x } = robot.state.limbs[limb].tip;
    const right = word === words.at(-1) ? clamp(x, left, end) : end;
    const last = strokes.at(-1);
    if (last && Math.abs(last.top - top) <= 2 && left - last.right < 8) last.right = right;
    else strokes.push({ left, right, top, height });
  }
  Object.assign(context, { fillStyle: colours.accent, globalAlpha: 0.22 });
  for (const { left, right, top, height } of strokes) {
    context.fillRect(left, top - 1, right - left, height + 2);
  }
}

function drawParcels({ context, colours, ground, robot }: Scene, parcels: Sketch['parcels']): void {
  const [counter] = ground.all('.crawler-vault');
  if (!counter || parcels.length === 0) return;
  const to = centreOf(ground.boxOf(counter));
  const { L } = robot.state.spec;
  context.save();
  context.fillStyle = colours.accent;
  for (const { from, done } of parcels) {
    const eased = 1 - (1 - done) ** 2;
    const { x, y } = between(from, to, eased);
    context.globalAlpha = 1 - 0.5 * done;
    context.beginPath();
    context.arc(x, y - Math.sin(Math.PI * eased) * 2 * L, 0.22 * L, 0, 2 * Math.PI);
    context.fill();
  }
  context.restore();
}

/** A small sign beside the robot, held by a line. */
export function drawLabel({ context, colours, robot }: Scene, text: string): void {
  const { pos, spec } = robot.state;
  context.save();
  context.font = colours.font;
  const [width, height] = [context.measureText(text).width + 12, 18];
  const left = clamp(pos.x + 2.6 * spec.L, 6, context.canvas.clientWidth - width - 6);
  const top = Math.max(6, pos.y - 2.6 * spec.L - height);
  const corner = { x: left > pos.x ? left : left + width, y: top + height };
  drawLine(context, [pos, corner], { colour: colours.ink, width: 0.7, alpha: 0.7 });
  context.globalAlpha = 1;
  context.fillStyle = colours.surface;
  context.fillRect(left, top, width, height);
  context.strokeRect(left, top, width, height);
  context.fillStyle = colours.ink;
  context.fillText(text, left + 6, top + height - 6);
  context.restore();
}
