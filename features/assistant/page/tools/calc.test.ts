import { expect, test } from 'vitest';
import { evaluateExpression } from './calc.ts';
import { needsComputeTools } from './compute-cues.ts';
import { runDateTool } from './date.ts';

test.each([
  ['17% * 2340', '17%*2340 = 397.8'],
  ['1 234,5 × 2', '1234.5*2 = 2469'],
  ['1,234,567 + 1', '1234567+1 = 1234568'],
  ['0,1 + 0,2', '0.1+0.2 = 0.3'],
  ['0,125 * 8', '0.125*8 = 1'],
  ['1/3', '1/3 = 0.333333333333'],
  ['-2^2', '-2^2 = 4'],
  ['2^3^2', '2^3^2 = 512'],
  ['50+10%', '50+10% = 50.1'],
  ['3x4', '3*4 = 12'],
  ['8 − 3 (2)', 'invalid_expression — caractère inattendu « ( »'],
  ['1.', 'invalid_expression — caractère inattendu « . »'],
  ['12 34', 'invalid_expression — seulement des nombres, + - * / ^ %, et des parenthèses'],
  ['5/0', 'invalid_expression — division par zéro'],
  ['10^400', 'invalid_expression — résultat non fini'],
  ['(1+', 'invalid_expression — nombre attendu à la position 4'],
  [`${'('.repeat(33)}1${')'.repeat(33)}`, 'invalid_expression — trop de parenthèses imbriquées'],
  ['(1)+'.repeat(40) + 1, `${'(1)+'.repeat(40)}1 = 41`],
])('%j gives %j', (expression, expected) => {
  const result = evaluateExpression(expression);
  expect(result.ok ? result.text : result.error).toBe(expected);
});

const NOW = new Date(2024, 2, 1, 23, 30);
test.each([
  ['today', {}, "Aujourd'hui : 2024-03-01 (vendredi)"],
  [
    'add',
    { date: '2024-01-31', days: 1 },
    '2024-01-31 (mercredi) + 1 jour(s) = 2024-02-01 (jeudi)',
  ],
  ['add', { days: -1 }, '2024-03-01 (vendredi) − 1 jour(s) = 2024-02-29 (jeudi)'],
  [
    'diff',
    { date: '2024-03-30', to: '2024-04-01' },
    'De 2024-03-30 (samedi) à 2024-04-01 (lundi) : 2 jour(s)',
  ],
  ['today', { date: '2024-02-30' }, 'invalid_params:date — « date » au format AAAA-MM-JJ'],
  ['add', {}, 'invalid_params:date — « days » : un entier (négatif permis)'],
  ['diff', {}, 'invalid_params:date — « to » au format AAAA-MM-JJ'],
  ['eval', {}, 'invalid_params:date — op doit être un de : today, add, diff, weekday'],
])('the date tool answers %s of %j', (operation, parameters, expected) => {
  const result = runDateTool(operation, parameters, NOW);
  expect(result.ok ? result.text : result.error).toBe(expected);
});

test.each([
  ['combien font 12 x 7', true],
  ['il y a 3 jours', true],
  ['what day is 2024-05-01', true],
  ['¿Cuántos días faltan?', true],
  ['calculer ma retraite', false],
  ['3x4', false],
])('%j needs a computation: %s', (question, needed) => {
  expect(needsComputeTools(question)).toBe(needed);
});
