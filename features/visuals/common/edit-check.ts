// Checks a drawing that somebody edits by hand.

import { detectLanguage } from '#base/common/prose/language.ts';
import type { VisualDefectCode, VisualSpec } from './spec/format.ts';
import { mapLabels } from './spec/labels.ts';
import { parseVisualSpec } from './spec/parse.ts';
import { validateGeneratedVisual } from './spec/validate.ts';

export interface EditFinding {
  /** Of its text. */
  key: string;
  /** An error cannot be saved. */
  severity: 'error' | 'warning';
  code?: VisualDefectCode;
  path?: string | undefined;
}

export interface EditCheck {
  /** What would be saved, as far as it can be read. */
  spec?: VisualSpec;
  findings: EditFinding[];
}

const LIGHT: readonly VisualDefectCode[] = ['lang-mismatch', 'untraceable-labels'];

/** `source` is what the drawing may say; undefined when it cannot be read any more. */
export function checkEditedSpec(
  json: string,
  stored: VisualSpec,
  source: string | undefined,
): EditCheck {
  const parsed = parseVisualSpec(json);
  if (!parsed.ok) return { findings: parsed.issues.map(findingOf) };
  const findings: EditFinding[] = [];
  const report = (name: string) =>
    findings.push({ key: `visuals.editor.${name}`, severity: 'error' });
  if (parsed.spec.id !== stored.id) report('idChanged');
  if (source === undefined) {
    report('sourceUnreadable');
    return { findings };
  }
  const marked = markUserLabels(stored, parsed.spec);
  const { lang } = marked;
  const { spec, issues } = validateGeneratedVisual(marked, { text: source, lang }, detectLanguage);
  return { spec, findings: [...findings, ...issues.map(findingOf)] };
}

function findingOf({ code, path }: { code: VisualDefectCode; path?: string }): EditFinding {
  const severity = LIGHT.includes(code) ? 'warning' : 'error';
  return { key: `visuals.issue.${code}`, severity, code, path };
}

/** Words that were not there before are the user's own, and stay so. */
function markUserLabels(stored: VisualSpec, edited: VisualSpec): VisualSpec {
  const before = new Map<string, string>();
  mapLabels(stored, (label, { key }) => {
    if (!label.by_user) before.set(key, label.text);
    return label;
  });
  return mapLabels(edited, ({ text }, { key }) =>
    text === '' || before.get(key) === text ? { text } : { text, by_user: true },
  );
}
