// A month's figures as a note, for whoever reads the vault: the assistant, and people years from now.

import { frontmatterField, noteYamlText } from '#vault/common/header/fields.ts';
import type { MetricId } from './ids.ts';
import type { DailyPoint, MetricSeries } from './read.ts';

/** In French in every vault, as all that the main process writes there. */
const METRIC_LABELS: Readonly<Record<MetricId, string>> = {
  revenue: "Chiffre d'affaires",
  mrr: 'MRR',
  expenses: 'Dépenses',
  profit: 'Profit',
  cash: 'Trésorerie',
  ai_costs: 'Coûts IA',
  followers: 'Abonnés',
  reach: 'Portée',
  leads: 'Leads',
  conversion: 'Taux de conversion',
  customers: 'Clients',
  active_users: 'Utilisateurs actifs',
  new_users: 'Nouveaux utilisateurs',
  retention: 'Rétention',
  feature_usage: 'Usage des fonctionnalités',
  critical_bugs: 'Bugs critiques',
};

const GENERATOR = 'orvane-metrics';

export function metricsMonthPath(month: string): string {
  return `tasks/metrics/${month}.md`;
}

/** The note says itself that it is written anew. Any other at its place is somebody's own. */
export function isMonthNote(text: string): boolean {
  return frontmatterField(noteYamlText(text) ?? '', 'generated_by') === GENERATOR;
}

export function renderMonth(month: string, entries: readonly MetricSeries[], today: string) {
  const tables = entries.flatMap(({ metricId, derived, points }) => [
    `## ${METRIC_LABELS[metricId]} (\`${metricId}\`)`,
    '',
    ...(derived ? ['_Métrique calculée — non stockée._', ''] : []),
    '| Date | Valeur | Sources |',
    '| --- | ---: | --- |',
    ...points.map(
      ({ date, value, bySource }) =>
        `| ${date} | ${formatMetricValue(value)} | ${formatSources(bySource)} |`,
    ),
    '',
  ]);
  return [
    '---',
    `month: "${month}"`,
    `generated: "${today}"`,
    `generated_by: ${GENERATOR}`,
    `metrics: [${entries.map(({ metricId }) => metricId).join(', ')}]`,
    '---',
    '',
    `# Métriques · ${month}`,
    '',
    '> Instantané écrit par Orvane depuis `metrics.json` (la source de vérité).',
    '> Ce fichier est RÉÉCRIT en entier à chaque bascule de jour : toute retouche',
    '> manuelle sera perdue. Les métriques marquées « calculée » ne sont stockées',
    '> nulle part — elles sont recalculées à chaque lecture depuis leurs composants.',
    '> Les montants sont en centimes : 200000 veut dire 2 000 €. Une source restée muette un jour',
    '> compte avec son dernier chiffre.',
    '',
    ...(entries.length > 0 ? tables : ['_Aucune métrique renseignée sur ce mois._', '']),
  ].join('\n');
}

/** As stored, but 0.1 + 0.2 is 0.3. */
export function formatMetricValue(value: number): string {
  return Number.isInteger(value) ? String(value) : String(Number(value.toFixed(4)) || 0);
}

function formatSources(bySource: DailyPoint['bySource']): string {
  if (bySource.length === 1) return bySource[0]!.source;
  return bySource.map(({ source, value }) => `${source} ${formatMetricValue(value)}`).join(' · ');
}
