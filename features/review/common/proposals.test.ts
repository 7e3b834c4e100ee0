import { expect, test } from 'vitest';
import {
  type AssistantProposal,
  actionRiskClass,
  proposalRiskOp,
  proposalTargets,
  type RiskOp,
} from './proposals.ts';

const NOTE: AssistantProposal = {
  tool: 'propose_note',
  kind: 'note',
  summary: '',
  target: { kind: 'vault', path: 'A.md' },
};

test.each<[RiskOp, string]>([
  [{ op: 'move', target: 'note', count: 3 }, 'destructive'],
  [{ op: 'move', target: 'note', count: 2 }, 'review'],
  [{ op: 'rename', target: 'note' }, 'review'],
  [{ op: 'rename', target: 'folder' }, 'destructive'],
  [{ op: 'create', target: 'folder' }, 'safe'],
  [proposalRiskOp({ ...NOTE, baseHash: 'h' }), 'review'],
  [proposalRiskOp({ ...NOTE, baseHash: null }), 'safe'],
])('%j is %s', (operation, expected) => {
  expect(actionRiskClass(operation)).toBe(expected);
});

test('a proposal names what it touches, and a tool that is not known nothing', () => {
  const said = (proposal: AssistantProposal, params = {}) =>
    proposalTargets(proposal, params).map(({ role, value }) => `${role}:${value}`);
  expect(said(NOTE)).toEqual(['note:A.md', 'dir:/']);
  expect(said({ ...NOTE, tool: 'other' })).toEqual([]);
  const links = { ...NOTE, tool: 'propose_links', summary: '[[Un Mot]] · [[b]]' };
  expect(said(links)).toEqual(['src:A.md', 'dst:un mot', 'dst:b']);
  const tension = { ...NOTE, tool: 'propose_tension_note' };
  expect(said(tension, { a: ' x.md ', b: '' })).toEqual(['a:x.md', 'note:A.md']);
});
