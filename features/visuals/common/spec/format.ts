// What a drawing is made of: a small record of words and numbers, from which it can be drawn at any time.

import type { Language } from '#contract/texts/languages.ts';

export const VISUAL_SPEC_VERSION = 1;

/** In the order in which they are named. */
export const VISUAL_KINDS = [
  'mindmap',
  'pipeline',
  'timeline',
  'comparison',
  'hierarchy',
  'chart',
] as const;

export type VisualKind = (typeof VISUAL_KINDS)[number];

/** Every text that is drawn: one line, without markup. */
export interface VisualLabel {
  text: string;
  /** These words do not stand in the source. */
  added_by_kivo?: boolean;
  /** The user wrote them: they need not stand in the source. */
  by_user?: boolean;
}

/** Which words of the source were drawn, as `text/anchors.ts` finds them again. */
export type VisualAnchor =
  { kind: 'whole'; hash: string } | { kind: 'passage'; head: string; len: number; hash: string };

export interface VisualSource {
  path: string;
  anchor: VisualAnchor;
}

interface SpecBase {
  v: typeof VISUAL_SPEC_VERSION;
  id: string;
  /** Of the source. */
  lang: Language;
  title: VisualLabel;
  source: VisualSource;
}

export interface TreeNode {
  id: string;
  label: VisualLabel;
  children?: TreeNode[];
}

export interface TreeSpec extends SpecBase {
  type: 'mindmap' | 'hierarchy';
  root: TreeNode;
}

export interface PipelineStep {
  id: string;
  label: VisualLabel;
  detail?: VisualLabel;
}

export interface PipelineEdge {
  from: string;
  to: string;
  label?: VisualLabel;
}

export interface PipelineSpec extends SpecBase {
  type: 'pipeline';
  steps: PipelineStep[];
  /** Absent or empty: each step leads to the next. */
  edges?: PipelineEdge[];
  /** The last step leads back to the first. No edge ever says so. */
  cyclic?: boolean;
}

export interface TimelineEvent {
  id: string;
  when: VisualLabel;
  label: VisualLabel;
  order?: number;
}

export interface TimelineSpec extends SpecBase {
  type: 'timeline';
  events: TimelineEvent[];
}

export interface Criterion {
  label: VisualLabel;
  /** One for each item; empty where the source says nothing. */
  values: VisualLabel[];
}

export interface ComparisonSpec extends SpecBase {
  type: 'comparison';
  items: VisualLabel[];
  criteria: Criterion[];
}

export interface ChartPoint {
  label: VisualLabel;
  value: number;
  /** The number as the source writes it. */
  raw: string;
}

export interface ChartSeries {
  name?: VisualLabel;
  points: ChartPoint[];
}

export interface ChartSpec extends SpecBase {
  type: 'chart';
  kind: 'bar' | 'line';
  unit?: string;
  series: ChartSeries[];
}

export type VisualSpec = TreeSpec | PipelineSpec | TimelineSpec | ComparisonSpec | ChartSpec;

/** For drawings that are made; one that is read need only be sound. */
export const VISUAL_LIMITS = {
  titleChars: 80,
  labelChars: 60,
  eventLabelChars: 90,
  edgeLabelChars: 30,
  whenChars: 32,
  cellChars: 80,
  specBytes: 24_576,
  /** Of a passage that is to be drawn, and of a whole note. */
  selectionChars: 8000,
  wholeNoteChars: 12_000,
  anchorHeadChars: 32,
  untraceableMaxShare: 0.4,
  mindmap: { nodes: 31, depth: 3, children: 7 },
  hierarchy: { nodes: 31, depth: 4, children: 6 },
  pipeline: { minSteps: 2, steps: 12, edges: 18, degree: 3 },
  timeline: { minEvents: 2, events: 16 },
  comparison: { minItems: 2, items: 4, minCriteria: 1, criteria: 8 },
  chart: { series: 3, minPoints: 2, points: 12 },
} as const;

/** For any drawing that is read, whoever made it. */
export const VISUAL_JSON_LIMITS = {
  jsonDepth: 40,
  values: 20_000,
  arrayLength: 200,
  treeDepth: 8,
  treeNodes: 200,
  stringChars: VISUAL_LIMITS.specBytes,
} as const;

/** The gravest first. */
export const VISUAL_DEFECT_CODES = [
  'json-invalid',
  'schema-invalid',
  'graph-invalid',
  'empty',
  'cap-exceeded',
  'numbers-not-in-source',
  'numbers-ambiguous',
  'lang-mismatch',
  'untraceable-labels',
] as const;

export type VisualDefectCode = (typeof VISUAL_DEFECT_CODES)[number];

export interface VisualIssue {
  code: VisualDefectCode;
  /** In English: it is read by models. */
  detail: string;
  /** Such as `steps[2].id`; absent when the whole drawing is meant. */
  path?: string;
}

export const VISUAL_ID_RE = /^v_[0-9a-f]{12}$/;

export function newVisualId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(6));
  return `v_${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}
