import { expect, test } from 'vitest';
import {
  buildCaptureNote,
  type CaptureDraft,
  createCapture,
  currentCaptures,
  mcpCaptureId,
  validateMcpCapture,
  withCapture,
} from './capture.ts';

const DAY = 86_400_000;
const NOW = new Date(2026, 2, 5, 12);
const FOLDERS = { decisions: 'Décisions', inbox: '00. Inbox' };

test.each([
  ['record_prediction', { claim: 'c', probability: 70, horizon_date: '2026-05-01' }, 0.7],
  ['record_prediction', { claim: 'c', probability: '1', horizon_date: ' 2026-05-01 ' }, 1],
  ['record_prediction', { claim: 'c', probability: 0.333, horizon_date: '2026-05-01' }, 0.33],
  ['record_prediction', { claim: 'c', probability: 150 }, 'invalid:probability (0–1)'],
  ['record_prediction', { claim: 'c', probability: -0.2 }, 'invalid:probability (0–1)'],
  [
    'record_prediction',
    { claim: 'c', probability: 1, horizon_date: '2026-02-30' },
    'invalid:horizon_date (YYYY-MM-DD)',
  ],
  ['record_decision', { title: ' \n', chosen: 'x' }, 'missing:title'],
  ['record_question', [], 'missing:question'],
  ['run_action', {}, 'unknown_tool:run_action'],
])('%s with %j gives %s', (tool, params, expected) => {
  const valid = validateMcpCapture(tool, params);
  const given = valid.ok
    ? valid.draft.kind === 'prediction' && valid.draft.probability
    : valid.error;
  expect(given).toBe(expected);
});

test('the same title waits once, the latest last, and for two weeks', () => {
  const ask = (question: string): CaptureDraft => ({ kind: 'question', question });
  expect(mcpCaptureId(ask('Où  ALLER ?'))).toBe(mcpCaptureId(ask('où aller ?')));
  const now = NOW.getTime();
  let captures = [createCapture('A', ask('old'), now - 14 * DAY)];
  for (let n = 0; n < 21; n++) {
    captures = withCapture(captures, createCapture('A', ask(`n${n}`), now));
  }
  captures = withCapture(captures, createCapture('A', ask('N5'), now));
  const kept = currentCaptures({ items: [...captures, null, { draft: {} }] }, now);
  expect(kept.length).toBeLessThanOrEqual(20);
  expect(kept.at(-1)!.draft).toEqual(ask('N5'));
  expect(currentCaptures({ items: kept }, now + 15 * DAY)).toEqual([]);
});

test('a yes writes a decision with what was weighed', () => {
  const valid = validateMcpCapture('record_decision', {
    title: 'Passer à Linux',
    options: 'A | B\nA',
    chosen: 'A',
    rationale: 'Plus simple.',
    expected: 'Du calme.',
  });
  if (!valid.ok) throw new Error(valid.error);
  const note = buildCaptureNote(createCapture('Moi: "x"', valid.draft, 0), NOW, 'fr', FOLDERS);
  expect(note.path).toBe('Décisions/2026-03-05-passer-a-linux.md');
  expect(note.content).toBe(`---
type: decision
date: 2026-03-05
confidence_min: 60
confidence_max: 80
review_on: 2026-06-03
outcome:
tags: [decision]
source: "Moi: \\"x\\""
---

# Passer à Linux

## Contexte

## Options considérées

- A
- B

## Décision

A

## Pourquoi — et ce qui me ferait changer d’avis

Plus simple.

**Ce que j’en attends** — Du calme.

## Revue — 2026-06-03

Le jour de la revue, remplis \`outcome\` : \`juste\`, \`faux\` ou \`à revoir\`, puis note ce que tu avais sous-estimé.
`);
  const question = createCapture('Claude (x)', { kind: 'question', question: 'Quoi ?' }, 0);
  expect(buildCaptureNote(question, NOW, 'en', FOLDERS)).toEqual({
    path: '00. Inbox/2026-03-05-quoi.md',
    content:
      '---\ntype: question\ndate: 2026-03-05\nsource: Claude (x)\n---\n\n# Quoi ?\n\nOpen question.\n',
  });
});
