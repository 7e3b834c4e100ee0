// Decisions as small models should write them. The others never see these.

import type { Language } from '#contract/texts/languages.ts';
import type { ToolCall } from '#features/commands/common/tool-records.ts';
import type { AssistantTool } from '#features/commands/common/tools.ts';
import type { AgentLoopInput } from './types.ts';

type Route = AgentLoopInput['route'];
type Example = readonly [request: string, thought: string, ...calls: ToolCall[]];

const MOST_EXAMPLES = 3;

const LABELS: Readonly<Record<Language, readonly [header: string, request: string]>> = {
  fr: ['EXEMPLES (la FORME seulement — n’en recopie jamais le contenu) :', 'Demande'],
  en: ['EXAMPLES (the FORM only — never copy their content):', 'Request'],
  es: ['EJEMPLOS (solo la FORMA — nunca copies su contenido):', 'Petición'],
};

const EXAMPLES: Readonly<Record<Language, Readonly<Record<Route, readonly Example[]>>>> = {
  fr: {
    vault: [
      [
        'que disent mes notes sur le sommeil ?',
        'trouver les notes sur le sommeil',
        search('sommeil'),
      ],
      [
        'compare ma note sur la méditation à celle sur la course',
        'trouver les deux notes, séparément',
        search('méditation'),
        search('course'),
      ],
      ['lis Inbox/idees.md', 'le chemin est donné', read('Inbox/idees.md')],
      ['merci, c’est clair', 'rien à chercher'],
    ],
    chat: [
      ['c’est quoi l’entropie ?', 'une note à lier ?', search('entropie')],
      ['salut, ça va ?', 'simple échange'],
      ['combien font 17 % de 2340 ?', 'un calcul exact', sum('17% * 2340')],
    ],
    create: [
      [
        'crée une note sur la répétition espacée',
        'voir d’abord ce qui existe',
        search('répétition espacée'),
      ],
      ['quelle date dans 45 jours ? note-la', 'une date exacte', inDays(45)],
      ['parfait, merci', 'rien à faire'],
    ],
  },
  en: {
    vault: [
      ['what do my notes say about sleep?', 'find the notes on sleep', search('sleep')],
      [
        'compare my note on meditation with the one on running',
        'find both notes, separately',
        search('meditation'),
        search('running'),
      ],
      ['read Inbox/ideas.md', 'the path is given', read('Inbox/ideas.md')],
      ['thanks, that is clear', 'nothing to look up'],
    ],
    chat: [
      ['what is entropy?', 'a note to link?', search('entropy')],
      ['hi, how are you?', 'small talk'],
      ['what is 17% of 2340?', 'an exact sum', sum('17% * 2340')],
    ],
    create: [
      ['create a note on spaced repetition', 'see what exists first', search('spaced repetition')],
      ['what date is it in 45 days? note it', 'an exact date', inDays(45)],
      ['perfect, thanks', 'nothing to do'],
    ],
  },
  es: {
    vault: [
      [
        '¿qué dicen mis notas sobre el sueño?',
        'encontrar las notas sobre el sueño',
        search('sueño'),
      ],
      [
        'compara mi nota sobre la meditación con la de correr',
        'encontrar las dos notas, por separado',
        search('meditación'),
        search('correr'),
      ],
      ['lee Inbox/ideas.md', 'la ruta está dada', read('Inbox/ideas.md')],
      ['gracias, está claro', 'nada que buscar'],
    ],
    chat: [
      ['¿qué es la entropía?', '¿una nota que enlazar?', search('entropía')],
      ['hola, ¿qué tal?', 'simple charla'],
      ['¿cuánto es el 17 % de 2340?', 'un cálculo exacto', sum('17% * 2340')],
    ],
    create: [
      [
        'crea una nota sobre la repetición espaciada',
        'ver primero lo que existe',
        search('repetición espaciada'),
      ],
      ['¿qué fecha es dentro de 45 días? anótala', 'una fecha exacta', inDays(45)],
      ['perfecto, gracias', 'nada que hacer'],
    ],
  },
};

/** Undefined when no example calls a tool that is offered. */
export function decideFewShotBlock(
  { route, lang }: Pick<AgentLoopInput, 'route' | 'lang'>,
  offered: readonly AssistantTool[],
): string | undefined {
  const names = offered.map(({ name }) => name);
  const examples = EXAMPLES[lang][route]
    .filter(([, , ...calls]) => calls.every(({ tool }) => names.includes(tool)))
    .slice(0, MOST_EXAMPLES);
  if (!examples.some(([, , call]) => call)) return undefined;
  const [header, label] = LABELS[lang];
  const lines = examples.flatMap(([request, thought, ...calls]) => [
    `${label} : « ${request} »`,
    JSON.stringify({ thought, done: calls.length === 0, calls }),
  ]);
  return [header, ...lines].join('\n');
}

function search(query: string): ToolCall {
  return { tool: 'search_vault', params: { query } };
}

function read(path: string): ToolCall {
  return { tool: 'read_note', params: { path } };
}

function sum(expression: string): ToolCall {
  return { tool: 'calc', params: { expression } };
}

function inDays(days: number): ToolCall {
  return { tool: 'date', params: { op: 'add', days } };
}
