/*
 * Holds the catalogues of models, partners and decision aids to the rules that the rendering code
 * relies on. The first tests walk the real data: how many lines each model has, and where each
 * prompt takes the user's words. The next ones feed small made-up prompts to the template helpers,
 * both for filling the place and for removing it. The last follow a person's own model from draft
 * to chat role and back to its id, and look up a lens. The tests share no state and can run in any
 * order.
 */
import { expect, test } from 'vitest';
import { AUTHOR_LENSES, lensOf } from '#features/library/common/persona/lenses.ts';
import { AID_TEXTS } from '../texts/aids.ts';
import { MODEL_TEXTS } from '../texts/models.ts';
import { PARTNER_TEXTS } from '../texts/partners.ts';
import { DECISION_AIDS } from './aids.ts';
import { customFirmwareId, firmwareOfDraft } from './custom-models.ts';
import { BUILTIN_FIRMWARES, FIRMWARE_CATEGORIES } from './models.ts';
import { PARTNERS, renderPartnerOneshot } from './partners.ts';
import { mentalModelRole, modelIdOfRole } from './roles.ts';
import { fillContext, withoutContextPlace } from './template.ts';

// The three numbers after each id count its `when` lines, pitfalls and links. The order of the
// rows matters as well, because the Council falls back on catalogue order when scores are equal.
test('each model says as much as its card and its role need', () => {
  expect(
    BUILTIN_FIRMWARES.map(({ id, when, pitfalls, links }) =>
      [id, when.length, pitfalls.length, links.length].join(' '),
    ),
  ).toEqual([
    'inversion 5 3 3',
    'first-principles 4 3 2',
    'circle-of-competence 4 3 2',
    'second-order 5 4 5',
    'cout-opportunite 5 3 4',
    'antifragile 4 3 4',
    'bayes 4 3 3',
    'pareto 4 3 4',
    'ooda 4 3 3',
  ]);
  expect(FIRMWARE_CATEGORIES).toEqual(['Décision', 'Création', 'Analyse', 'Tactique']);
  expect(MODEL_TEXTS['firmware.model.bayes.title']?.en).toBe('Bayesian Updating');
  expect(PARTNER_TEXTS['firmware.partner.red-team.when4']?.es).toBeTruthy();
  expect(AID_TEXTS['decision.aid.kpi-auditor.inputHint']?.en).toBeTruthy();
});

test('every prompt ends with the place of what the user says, and has no other', () => {
  const prompts = [
    ...BUILTIN_FIRMWARES.map(({ prompt }) => prompt),
    ...PARTNERS.map(({ oneshotPrompt }) => oneshotPrompt),
    ...DECISION_AIDS.map(({ prompt }) => prompt),
  ];
  // Without the `m` flag, `$` means the end of the whole prompt, so nothing may follow the place.
  // Splitting on the place gives two parts when it occurs once, three when it occurs twice. The
  // faulty prompts are collected so that a failure prints their text.
  const faulty = prompts.filter(
    (prompt) => !/ :\n\n\{\{context\}\}$/.test(prompt) || prompt.split('{{context}}').length !== 2,
  );
  expect(faulty).toEqual([]);
  for (const model of BUILTIN_FIRMWARES) {
    // Taking away the place also takes its lead-in. What is left has to be the first paragraph, so
    // a built-in model's prompt is one paragraph of role and one of lead-in.
    expect(withoutContextPlace(model.prompt)).toBe(model.prompt.split('\n\n')[0]);
  }
});

test.each([
  ['signs that replacements know', '  Coût $& $1 ', 'Coût $& $1'],
  ['a place of its own', '{{context}}', '{{context}}'],
  ['nothing', ' \n', '(pas de contexte fourni)'],
])('a prompt takes %s as it is', (_case, context, filled) => {
  expect(renderPartnerOneshot({ oneshotPrompt: 'Voici :\n\n{{context}}' }, context)).toBe(
    `Voici :\n\n${filled}`,
  );
  expect(fillContext('{{context}} {{context}}', context)).toBe(`${filled} {{context}}`);
});

// Shows what counts as a lead-in: a short last paragraph before the place goes with it, but one of
// 200 letters is content and loses the place alone.
test.each([
  ['no place', ' Sois bref. ', 'Sois bref.'],
  ['only a lead-in', 'Voici :\n\n{{context}}', 'Voici :'],
  ['a long last paragraph', `A\n\n${'b'.repeat(200)}:\n{{context}}`, `A\n\n${'b'.repeat(200)}:`],
  ['words after the place', 'A\n\nVoici :\n\n{{context}}\n\nMerci', 'A\n\nMerci'],
])('a prompt with %s as a standing role', (_case, prompt, role) => {
  expect(withoutContextPlace(prompt)).toBe(role);
});

test('a model of one’s own becomes a role, and refuses what would not work', () => {
  const draft = { name: 'Effet de réseau', oneLiner: 'x', prompt: 'Tu es X.' };
  expect(firmwareOfDraft(draft, 0.5)).toMatchObject({ fault: 'firmware.creator.errContext' });
  // The second argument is a fixed number in place of chance, which makes the four-character end
  // of the id repeatable.
  const made = firmwareOfDraft({ ...draft, prompt: 'Tu es X.\n\nVoici :\n{{context}}' }, 0.123456);
  if (!made.ok) throw new Error(made.fault);
  expect(made.firmware).toMatchObject({ icon: 'brain', category: 'Décision', source: 'Personnel' });
  expect(made.firmware.id).toMatch(/^custom-effet-de-reseau-[0-9a-z]{4}$/);
  // A name without letters or digits leaves nothing for the id, so 'firmware' takes its place.
  expect(customFirmwareId('!?', 0.123456)).toMatch(/^custom-firmware-/);
  const role = mentalModelRole(made.firmware);
  expect(role.systemPromptAddendum.split('\n\n')).toHaveLength(3);
  expect(modelIdOfRole(role.id)).toBe(made.firmware.id);
  // The bare prefix carries no model id, which gives null and not an empty string.
  expect(modelIdOfRole('fw-')).toBeNull();
});

test('a lens is found by its author, and asks for a whole note', () => {
  expect(AUTHOR_LENSES).toHaveLength(3);
  const lens = lensOf('Nicolas Machiavel');
  expect(lens?.clusterPath).toBe('01. Knowledge/LENS/Nicolas Machiavel/Nicolas Lens');
  expect(lens?.systemPrompt).toContain('FORMAT DE SORTIE OBLIGATOIRE');
});
