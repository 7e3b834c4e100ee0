// What a model is told of the user's day when it proposes objectives. Names, subjects and reasons are
// data: they stand behind fences.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import type { Language } from '#contract/texts/languages.ts';
import { fenceVaultData } from '#features/models/common/fences.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import type { DailyObjective } from './objectives.ts';

export interface SignalsSnapshot {
  /** Notes changed within a week. */
  recent7Count: number;
  topRecentPaths: string[];
  projectsInMotion: { name: string; touched7d: number }[];
  srDue: number;
  srDueLarge: boolean;
  streak: number;
  streakBest: number;
  inboxCount: number;
  longTermObjectives: string;
  yesterdayObjectives: readonly DailyObjective[];
  pendingTensions: { a: string; b: string; reason: string }[];
  blindspotClusters: { cluster: string; daysSince: number; noteCount: number }[];
  todayEvents: CalendarEvent[];
  overdueTasks: { id: string; title: string; deferredCount: number }[];
  recentEmails: { from: string; subject: string; receivedAt: string; unread: boolean }[];
  unreadEmailCount: number;
}

export interface CalendarEvent {
  title: string;
  start: string;
  allDay: boolean;
  source: 'google' | 'eventkit';
}

const MAX_PROMPT_EMAILS = 5;
const LONG_TERM_CHARS = 1200;
const CHRONIC_DAYS = 3;

export function dailyObjectivesPrompt(
  signals: SignalsSnapshot,
  lang: Language = 'fr',
): { system: string; user: string } {
  const system = `Tu es l'agent stratégie d'orvane, un système d'intelligence personnelle avec une vue 3D.
Ton rôle : proposer 3 objectifs concrets pour aujourd'hui, tirés de l'activité réelle de l'utilisateur.

CONTRAINTES STRICTES :
- Les champs text et why : ${outputLanguageDirective(lang)} Les clés JSON restent en anglais.
- Chaque objectif se fait en 30 à 60 minutes.
- Il s'appuie sur ce qui bouge déjà : aucun nouveau projet.
- Ne répète pas les objectifs d'hier qui sont faits, et ne t'accroche pas à ceux qui ne le sont pas : au plus un est relancé.
- text : un impératif court, 80 caractères au plus.
- keywords : des fragments des chemins ou des titres qui seront modifiés quand l'objectif sera fait.
- JSON strict, aucune autre prose.

FORMAT JSON ATTENDU :
{"objectives":[{"text":"…","why":"…","keywords":["…"]},{"text":"…","why":"…","keywords":["…"]},{"text":"…","why":"…","keywords":["…"]}]}`;
  const blocks = [
    stateBlock(signals),
    ...signalBlocks(signals),
    `OBJECTIFS LONG-TERME (tasks/objectives.md, contexte uniquement) :\n${
      signals.longTermObjectives.trim() === ''
        ? '(aucun fichier tasks/objectives.md)'
        : fenceVaultData(cutText(signals.longTermObjectives, LONG_TERM_CHARS))
    }`,
    `OBJECTIFS D'HIER :\n${listed(
      signals.yesterdayObjectives.map(({ done, text }) => `${done ? '✓' : '✕'} ${text}`),
      "  (premier jour ou pas d'historique)",
    )}`,
    "Propose 3 objectifs pour aujourd'hui, en JSON strict. Si un signal Daily Resurface (tension, angle mort, dette SRS, rendez-vous, tâche externe reportée, email non lu) figure ci-dessus, au moins un objectif s'y rapporte directement.",
  ];
  return { system, user: blocks.join('\n\n') };
}

function stateBlock(signals: SignalsSnapshot): string {
  const projects = signals.projectsInMotion.map(
    ({ name, touched7d: n }) => `${name} (${n} note${n > 1 ? 's' : ''} 7j)`,
  );
  return [
    'ÉTAT ACTUEL DU VAULT :',
    `Notes modifiées sur 7 jours : ${signals.recent7Count}`,
    'Notes récentes :',
    listed(signals.topRecentPaths, '  (aucune activité récente détectée)'),
    'Projets en mouvement :',
    listed(projects, '  (aucun projet actif)'),
    'SRS / gamification :',
    `  Cartes dues : ${signals.srDue}`,
    `  Série : ${signals.streak} jours (record ${signals.streakBest})`,
    `  Notes dans l'inbox : ${signals.inboxCount}`,
  ].join('\n');
}

/** Only those that have something to say; each tells how an objective on it is phrased. */
function signalBlocks(signals: SignalsSnapshot): string[] {
  const tensions = signals.pendingTensions.map(
    ({ a, b, reason }) => `"${a}" vs "${b}" : ${reason}`,
  );
  const quiet = signals.blindspotClusters.map(
    ({ cluster, daysSince, noteCount }) => `${cluster} (${daysSince} jours, ${noteCount} notes)`,
  );
  const events = signals.todayEvents.map(
    ({ title, start, allDay }) => `${allDay ? '(journée)' : localTime(start)} ${title}`,
  );
  const deferred = signals.overdueTasks
    .filter(({ deferredCount }) => deferredCount >= CHRONIC_DAYS)
    .map(({ title, deferredCount }) => `${title} (${deferredCount} jours)`);
  const emails = signals.recentEmails
    .filter(({ unread }) => unread)
    .slice(0, MAX_PROMPT_EMAILS)
    .map(({ from, subject }) => `${from} : ${subject}`);
  const blocks: readonly [title: string, lines: readonly string[], phrasing: string][] = [
    ['TENSIONS DÉTECTÉES', tensions, 'à formuler : « Résoudre la tension X vs Y »'],
    ['ANGLES MORTS', quiet, 'à formuler : « Écrire 1 note sur [cluster] »'],
    [
      'DETTE SRS IMPORTANTE',
      signals.srDueLarge ? [`${signals.srDue} cartes dues`] : [],
      'à formuler : « Réviser au moins 10 cartes »',
    ],
    ["RENDEZ-VOUS AUJOURD'HUI", events, 'un objectif peut préparer un rendez-vous structurant'],
    [
      'TÂCHES EXTERNES CHRONIQUEMENT REPORTÉES (Reminders)',
      deferred,
      'à formuler : « Traiter enfin : X »',
    ],
    [
      `EMAILS NON LUS (${signals.unreadEmailCount} en tout)`,
      emails,
      "seuls les sujets sont connus : n'invente jamais le contenu d'un mail",
    ],
  ];
  return blocks.flatMap(([title, lines, phrasing]) =>
    lines.length === 0 ? [] : `${title} :\n${listed(lines, '')}\n→ ${phrasing}`,
  );
}

function listed(lines: readonly string[], none: string): string {
  if (lines.length === 0) return none;
  return fenceVaultData(lines.map((line) => `  - ${oneLine(line)}`).join('\n'));
}

function localTime(start: string): string {
  const date = new Date(start);
  if (Number.isNaN(date.getTime())) return '(journée)';
  return [date.getHours(), date.getMinutes()].map((n) => String(n).padStart(2, '0')).join(':');
}
