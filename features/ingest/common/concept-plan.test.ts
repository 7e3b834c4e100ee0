import { expect, test, vi } from 'vitest';
import { runConceptPlan, validateConceptPlan } from './concept-plan.ts';
import { claim, planOf } from './testing.ts';

const concept = (id: string, title: string, claimIds: string[], more = {}) => ({
  id,
  title,
  aliases: [],
  claimIds,
  family: null,
  sections: [],
  relations: [],
  ambiguities: [],
  ...more,
});
const batch = [
  { id: 'c2', claim: claim('Deux') },
  { id: 'c3', claim: claim('Trois') },
];
const answer = (concepts: unknown[], exclusions: unknown[] = []) =>
  JSON.stringify({ concepts, exclusions });

test('an answer extends the plan, and its concepts may speak of each other', () => {
  const relation = { to: 'new-b', kind: 'contradicts', claimIds: ['c2'] };
  const result = validateConceptPlan(
    planOf('Un'),
    batch,
    answer([
      concept('n-c1', 'Un', ['c2'], { relations: [relation], family: 'Autre' }),
      concept('new-b', 'B', ['c3']),
    ]),
  );
  expect(result).toMatchObject({
    plan: {
      concepts: [
        { id: 'n-c1', claimIds: ['c1', 'c2'], family: null, relations: [{ to: 'n-c3' }] },
        { id: 'n-c3', title: 'B' },
      ],
    },
  });
});

test.each([
  ['nonsense', 'Bonjour', 'answer is not readable JSON with a "concepts" array'],
  [
    'an idea of before',
    answer([concept('new-a', 'A', ['c1'])]),
    'claim id "c1" in concept new-a is unknown or already assigned elsewhere',
  ],
  [
    'an idea left out',
    answer([concept('new-a', 'A', ['c2'])]),
    'claim ids c3 appear in no concept and no exclusion',
  ],
  [
    'a title changed',
    answer([concept('n-c1', 'Une', ['c2', 'c3'])]),
    'existing concept n-c1 title was changed',
  ],
  [
    'the same title twice',
    answer([concept('new-a', 'Le thé', ['c2']), concept('new-b', 'le thé !', ['c3'])]),
    'two concepts share the title "le thé !"',
  ],
  [
    'a title that would break links',
    answer([concept('new-a', 'A [b]', ['c2', 'c3'])]),
    'concept new-a title is empty, malformed, or the source title',
  ],
  [
    'a concept that leads to itself',
    answer([
      concept('new-a', 'A', ['c2', 'c3'], {
        relations: [{ to: 'new-a', kind: 'related', claimIds: ['c2'] }],
      }),
    ]),
    'a relation of new-a points to "new-a", which is not another concept',
  ],
])('%s goes back with its reason', (_case, text, reason) => {
  expect(validateConceptPlan(planOf('Un'), batch, text)).toEqual({ reason });
});

test('nonsense is asked for once more, then the ideas get a place of their own', async () => {
  const claims = Array.from({ length: 200 }, (_, at) => claim(`Idée ${at}`));
  const complete = vi.fn(async () => 'non');
  const plan = await runConceptPlan({ claims, lang: 'fr', sourceTitle: 'Essai', complete });
  expect(complete).toHaveBeenCalledTimes(8);
  expect(plan.concepts).toHaveLength(200);
  expect(plan.notices).toEqual([...Array(4).fill('planning-invalid'), 'planning-budget']);
  expect(plan.concepts[199]).toMatchObject({ title: 'Idée 199', claimIds: ['c200'] });
});

test('the ideas of a long book are all planned, and each is sent once', async () => {
  const claims = Array.from({ length: 270 }, (_, at) => {
    const one = claim(`Idée ${at}`, { body: `Corps ${at}. ${'mot '.repeat(150)}` });
    return { ...one, statements: [one] };
  });
  const sent: string[] = [];
  const plan = await runConceptPlan({
    claims,
    lang: 'fr',
    sourceTitle: 'Essai',
    async complete(_system, payload) {
      expect(payload.length).toBeLessThanOrEqual(48_000);
      sent.push(payload);
      const ids: string[] = JSON.parse(payload).incoming.map(({ id }: { id: string }) => id);
      return answer(ids.map((id) => concept(`new-${id}`, `Notion ${id}`, [id])));
    },
  });
  expect(plan.notices).toEqual([]);
  expect(plan.concepts.map(({ title }) => title)).toEqual(
    claims.map((_, at) => `Notion c${at + 1}`),
  );
  expect(sent.join().split('Corps 7.')).toHaveLength(2);
});

test('a run that is stopped, or whose vault is gone, does not go on', async () => {
  const input = { claims: [claim('Un')], lang: 'fr', sourceTitle: '' } as const;
  const complete = () => Promise.reject(new Error('VAULT_CHANGED'));
  await expect(runConceptPlan({ ...input, complete, stopped: () => true })).rejects.toThrow(
    'INGEST_STOPPED',
  );
  await expect(runConceptPlan({ ...input, complete, isFatal: () => true })).rejects.toThrow(
    'VAULT_CHANGED',
  );
  expect((await runConceptPlan({ ...input, complete })).notices).toEqual(['planning-failed']);
});
