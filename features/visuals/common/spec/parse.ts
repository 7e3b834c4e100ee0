// The one gate through which drawings come in, from notes, models and people: what passes is sound, holds
// nothing unknown, and has plain words for labels.

import { messageOf } from '#base/common/message-of.ts';
import { isNumber, isRecord, type UnknownRecord } from '#base/common/records.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';
import { isLongerThan } from '../svg/xml-text.ts';
import { cleanVisualLine, plainLabelText } from '../text/clean.ts';
import {
  type ChartPoint,
  type ChartSeries,
  type Criterion,
  type PipelineEdge,
  type PipelineSpec,
  type PipelineStep,
  type TimelineEvent,
  type TreeNode,
  VISUAL_ID_RE,
  VISUAL_JSON_LIMITS,
  VISUAL_KINDS,
  VISUAL_LIMITS,
  VISUAL_SPEC_VERSION,
  type VisualAnchor,
  type VisualDefectCode,
  type VisualIssue,
  type VisualKind,
  type VisualLabel,
  type VisualSource,
  type VisualSpec,
} from './format.ts';
import { checkVisualGraph } from './graph.ts';

export type ParsedSpec = { ok: true; spec: VisualSpec } | { ok: false; issues: VisualIssue[] };

/** The detail by which a drawing of a newer Orvane is known. */
export const UNSUPPORTED_VERSION = 'unsupported-version';

const MAX_PARSE_ISSUES = 12;
const NODE_ID_RE = /^[A-Za-z0-9_][A-Za-z0-9_.-]{0,39}$/;
/** They are members of every object. */
const RESERVED_NODE_IDS = new Set([...Object.getOwnPropertyNames(Object.prototype), 'prototype']);
const FORBIDDEN_JSON_KEYS = ['__proto__', 'constructor', 'prototype'];

/** Takes JSON as text or as a value, and never throws. */
export function parseVisualSpec(input: unknown): ParsedSpec {
  let value = input;
  if (typeof input === 'string') {
    const text = input.replace(/^\uFEFF/, '');
    const { specBytes } = VISUAL_LIMITS;
    if (isLongerThan(text, specBytes)) {
      return refusal('json-invalid', `spec text exceeds ${specBytes} bytes`);
    }
    try {
      value = JSON.parse(text);
    } catch (error) {
      return refusal('json-invalid', `invalid JSON: ${messageOf(error)}`.slice(0, 200));
    }
  }
  if (!isRecord(value)) return refusal('schema-invalid', 'spec must be a JSON object');
  const excess = findExcess(value);
  if (excess) return { ok: false, issues: [excess] };
  if (isAbsent(value.v)) return refusal('schema-invalid', 'missing v', 'v');
  if (value.v !== VISUAL_SPEC_VERSION) return refusal('schema-invalid', UNSUPPORTED_VERSION, 'v');

  const { spec, issues } = readSpec(value);
  if (issues.length > 0 || !spec) return { ok: false, issues };
  const graphIssues = checkVisualGraph(spec).slice(0, MAX_PARSE_ISSUES);
  return graphIssues.length > 0 ? { ok: false, issues: graphIssues } : { ok: true, spec };
}

function refusal(code: VisualDefectCode, detail: string, path?: string): ParsedSpec {
  return { ok: false, issues: [{ code, detail, ...(path !== undefined && { path }) }] };
}

function isAbsent(value: unknown): value is null | undefined {
  return value === undefined || value === null;
}

/** Before anything is read in depth: no drawing, however mad, costs more than a moment. */
function findExcess(root: unknown): VisualIssue | undefined {
  const { values, stringChars, jsonDepth, arrayLength } = VISUAL_JSON_LIMITS;
  const waiting = [{ value: root, path: '', depth: 0 }];
  for (let count = 1; waiting.length > 0; count++) {
    const { value, path, depth } = waiting.pop()!;
    const found = (detail: string): VisualIssue => ({
      code: 'schema-invalid',
      detail,
      ...(path !== '' && { path }),
    });
    if (count > values) return found('too many values');
    if (typeof value === 'string' && value.length > stringChars) return found('string too long');
    if (typeof value !== 'object' || value === null) continue;
    if (depth > jsonDepth) return found('nesting too deep');
    if (Array.isArray(value)) {
      if (value.length > arrayLength) return found('array too long');
      for (const [i, item] of value.entries()) {
        waiting.push({ value: item, path: `${path}[${i}]`, depth: depth + 1 });
      }
      continue;
    }
    const forbidden = FORBIDDEN_JSON_KEYS.find((key) => Object.hasOwn(value, key));
    if (forbidden) return found(`forbidden key "${forbidden}"`);
    for (const [key, member] of Object.entries(value)) {
      waiting.push({ value: member, path: path ? `${path}.${key}` : key, depth: depth + 1 });
    }
  }
  return undefined;
}

/** Reads on after a fault, so that all are told at once; what it puts in their place is never used. */
function readSpec(record: UnknownRecord): { spec?: VisualSpec; issues: VisualIssue[] } {
  const issues: VisualIssue[] = [];

  function report(detail: string, path: string, code: VisualDefectCode = 'schema-invalid'): void {
    if (issues.length < MAX_PARSE_ISSUES) issues.push({ code, detail, path });
  }

  const id = typeof record.id === 'string' && VISUAL_ID_RE.test(record.id) ? record.id : '';
  if (!id) report('id must match v_ + 12 hex', 'id');
  const type = VISUAL_KINDS.find((kind) => kind === record.type);
  if (!type) report(`type must be one of ${VISUAL_KINDS.join(', ')}`, 'type');
  const lang = isLanguage(record.lang) ? record.lang : undefined;
  if (!lang) report('lang must be fr, en or es', 'lang');
  const title = readLabel(record.title, 'title');
  const source = readSource(record.source);
  const body = type && readBody(type);
  if (!type || !body || issues.length > 0) return { issues };
  const head = { v: VISUAL_SPEC_VERSION, id, type, lang: lang as Language, title, source };
  return { spec: { ...head, ...body } as VisualSpec, issues };

  function readBody(kind: VisualKind): object | undefined {
    switch (kind) {
      case 'mindmap':
      case 'hierarchy':
        return readTree();
      case 'pipeline':
        return readPipeline();
      case 'timeline':
        return { events: readList(record.events, 'events', readEvent) };
      case 'comparison':
        return {
          items: readItems(record.items, 'items', (item, path) => readLabel(item, path)),
          criteria: readList(record.criteria, 'criteria', readCriterion),
        };
      case 'chart':
        return readChart();
    }
  }

  function readLabel(value: unknown, path: string, mayBeEmpty = false): VisualLabel {
    const given = typeof value === 'string' ? { text: value } : value;
    if (!isRecord(given)) {
      report('label must be a string or { text }', path);
      return { text: '' };
    }
    const { text, added_by_kivo, by_user } = given;
    if (typeof text !== 'string') report('label.text must be a string', `${path}.text`);
    const flags = Object.entries({ added_by_kivo, by_user }).filter(([, flag]) => !isAbsent(flag));
    if (flags.some(([, flag]) => typeof flag !== 'boolean')) {
      report('label flags must be booleans', path);
    }
    const plain = typeof text === 'string' ? plainLabelText(text) : '';
    if (typeof text === 'string' && plain === '' && !mayBeEmpty) {
      report('label is empty', path, 'empty');
    }
    return { text: plain, ...Object.fromEntries(flags) };
  }

  /** As a member, which an empty label is not. */
  function optionalLabel<Name extends string>(name: Name, value: unknown, path: string) {
    const label = isAbsent(value) ? undefined : readLabel(value, path, true);
    return (label?.text ? { [name]: label } : {}) as { [Key in Name]?: VisualLabel };
  }

  function readId(value: unknown, path: string): string {
    if (typeof value === 'string' && NODE_ID_RE.test(value) && !RESERVED_NODE_IDS.has(value)) {
      return value;
    }
    report('id must match [A-Za-z0-9_][A-Za-z0-9_.-]{0,39}', path);
    return '';
  }

  function readNumber(value: unknown, path: string): number {
    if (isNumber(value)) return value + 0; // -0 becomes 0
    report('expected a finite number', path);
    return 0;
  }

  function readLine(value: unknown, path: string): string {
    if (typeof value === 'string') return cleanVisualLine(value);
    report('expected a string', path);
    return '';
  }

  function readItems<Item>(
    value: unknown,
    path: string,
    readItem: (item: unknown, path: string) => Item,
  ): Item[] {
    if (Array.isArray(value)) return value.map((item, i) => readItem(item, `${path}[${i}]`));
    report('expected an array', path);
    return [];
  }

  function readList<Item>(
    value: unknown,
    path: string,
    readItem: (item: UnknownRecord, path: string) => Item,
  ): Item[] {
    return readItems(value, path, (item, at) => {
      if (isRecord(item)) return readItem(item, at);
      report('expected an object', at);
      return undefined as Item;
    });
  }

  function readSource(value: unknown): VisualSource {
    const none: VisualSource = { path: '', anchor: { kind: 'whole', hash: '' } };
    if (!isRecord(value)) {
      report('source must be an object', 'source');
      return none;
    }
    const { path } = value;
    const isClean =
      typeof path === 'string' && /^.{1,1024}$/s.test(path) && !/[\u0000-\u001f\u007f]/.test(path);
    if (!isClean) report('source.path must be a clean non-empty string', 'source.path');
    const anchor = isRecord(value.anchor) ? anchorOf(value.anchor) : undefined;
    if (!anchor) {
      const problem = isRecord(value.anchor) ? 'is not a valid anchor' : 'must be an object';
      report(`source.anchor ${problem}`, 'source.anchor');
    }
    return isClean && anchor ? { path, anchor } : none;
  }

  function readTree(): object | undefined {
    if (isAbsent(record.root)) {
      report('missing root', 'root');
      return undefined;
    }
    const { treeNodes, treeDepth } = VISUAL_JSON_LIMITS;
    let nodes = 0;
    let isOver = false;

    function readNode(value: unknown, path: string, depth: number): TreeNode {
      const node: TreeNode = { id: '', label: { text: '' } };
      if (isOver) return node;
      if (++nodes > treeNodes || depth > treeDepth) {
        isOver = true;
        report('tree too large or too deep', path);
      } else if (!isRecord(value)) {
        report('tree node must be an object', path);
      } else {
        node.id = readId(value.id, `${path}.id`);
        node.label = readLabel(value.label, `${path}.label`);
        if (!isAbsent(value.children)) {
          node.children = readItems(value.children, `${path}.children`, (child, at) =>
            readNode(child, at, depth + 1),
          );
        }
      }
      return node;
    }
    return { root: readNode(record.root, 'root', 0) };
  }

  function readPipeline(): Partial<PipelineSpec> | undefined {
    const steps = readList(record.steps, 'steps', readStep);
    const edges = isAbsent(record.edges) ? undefined : readList(record.edges, 'edges', readEdge);
    const { cyclic } = record;
    if (!isAbsent(cyclic) && typeof cyclic !== 'boolean') {
      report('cyclic must be a boolean', 'cyclic');
      return undefined;
    }
    if (issues.length > 0) return undefined;
    const [first, last] = [steps[0]?.id, steps.at(-1)?.id];
    const onward = edges?.filter(({ from, to }) => first === last || from !== last || to !== first);
    if (onward && onward.length < edges!.length) {
      return { steps, ...(onward.length > 0 && { edges: onward }), cyclic: true };
    }
    return { steps, ...(edges && { edges }), ...(!isAbsent(cyclic) && { cyclic }) };
  }

  function readStep(step: UnknownRecord, path: string): PipelineStep {
    return {
      id: readId(step.id, `${path}.id`),
      label: readLabel(step.label, `${path}.label`),
      ...optionalLabel('detail', step.detail, `${path}.detail`),
    };
  }

  function readEdge(edge: UnknownRecord, path: string): PipelineEdge {
    return {
      from: readId(edge.from, `${path}.from`),
      to: readId(edge.to, `${path}.to`),
      ...optionalLabel('label', edge.label, `${path}.label`),
    };
  }

  function readEvent(event: UnknownRecord, path: string): TimelineEvent {
    return {
      id: readId(event.id, `${path}.id`),
      when: readLabel(event.when, `${path}.when`),
      label: readLabel(event.label, `${path}.label`),
      ...(!isAbsent(event.order) && { order: readNumber(event.order, `${path}.order`) }),
    };
  }

  function readCriterion(criterion: UnknownRecord, path: string): Criterion {
    return {
      label: readLabel(criterion.label, `${path}.label`),
      values: readItems(criterion.values, `${path}.values`, (value, at) =>
        readLabel(value, at, true),
      ),
    };
  }

  function readChart(): object {
    const { kind } = record;
    if (kind !== 'bar' && kind !== 'line') report('kind must be "bar" or "line"', 'kind');
    const unit = isAbsent(record.unit) ? '' : readLine(record.unit, 'unit');
    const series = readList(record.series, 'series', readSeries);
    return { kind, ...(unit && { unit }), series };
  }

  function readSeries(series: UnknownRecord, path: string): ChartSeries {
    return {
      ...optionalLabel('name', series.name, `${path}.name`),
      points: readList(series.points, `${path}.points`, readPoint),
    };
  }

  function readPoint(point: UnknownRecord, path: string): ChartPoint {
    const label = readLabel(point.label, `${path}.label`);
    const value = readNumber(point.value, `${path}.value`);
    if (isAbsent(point.raw)) report('missing value', `${path}.raw`);
    const raw = isAbsent(point.raw) ? '' : readLine(point.raw, `${path}.raw`);
    if (typeof point.raw === 'string' && raw === '') report('value is empty', `${path}.raw`);
    return { label, value, raw };
  }
}

function anchorOf({ kind, hash, head, len }: UnknownRecord): VisualAnchor | undefined {
  if (typeof hash !== 'string' || hash === '' || hash.length > 64) return undefined;
  if (kind === 'whole') return { kind, hash };
  const isPassage =
    kind === 'passage' &&
    typeof head === 'string' &&
    head !== '' &&
    head.length <= 256 &&
    Number.isInteger(len) &&
    (len as number) >= 1 &&
    (len as number) <= 10_000_000;
  return isPassage ? { kind, head, len: len as number, hash } : undefined;
}
