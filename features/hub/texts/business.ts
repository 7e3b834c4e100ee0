// What the cards on figures and priorities say.

import type { Texts } from '#contract/texts/languages.ts';

export const BUSINESS_TEXTS = {
  'dashgrid.w.bizFinance.connect': {
    fr: 'Connecter une source',
    en: 'Connect a source',
    es: 'Conectar una fuente',
  },
  'dashgrid.w.bizFinance.mrr': {
    fr: 'par mois, récurrent',
    en: 'a month, recurring',
    es: 'al mes, recurrente',
  },
  'dashgrid.w.bizFinance.vs30d': { fr: 'sur 30 jours', en: 'in 30 days', es: 'en 30 días' },
  'dashgrid.w.bizFinance.revenue': { fr: 'Chiffre d’affaires', en: 'Revenue', es: 'Ingresos' },
  'dashgrid.w.bizFinance.profit': { fr: 'Résultat', en: 'Profit', es: 'Resultado' },
  'dashgrid.w.bizFinance.cash': { fr: 'Trésorerie', en: 'Cash', es: 'Tesorería' },
  'dashgrid.w.bizAiCosts.total': { fr: 'ce mois-ci', en: 'this month', es: 'este mes' },
  'dashgrid.w.bizAiCosts.anthropicShare': {
    fr: 'Anthropic {{pct}}',
    en: 'Anthropic {{pct}}',
    es: 'Anthropic {{pct}}',
  },
  'dashgrid.w.bizAiCosts.openaiShare': {
    fr: 'OpenAI {{pct}}',
    en: 'OpenAI {{pct}}',
    es: 'OpenAI {{pct}}',
  },
  'dashgrid.w.bizAiCosts.ofRevenue': {
    fr: '{{pct}} du chiffre d’affaires du mois',
    en: '{{pct}} of this month’s revenue',
    es: '{{pct}} de los ingresos del mes',
  },
  'dashgrid.w.bizAiCosts.noRevenue': {
    fr: 'Pas encore de chiffre d’affaires ce mois-ci.',
    en: 'No revenue yet this month.',
    es: 'Aún no hay ingresos este mes.',
  },
  'dashgrid.w.bizGrowth.connect': {
    fr: 'Connecter une source',
    en: 'Connect a source',
    es: 'Conectar una fuente',
  },
  'dashgrid.w.bizGrowth.leads': { fr: 'Contacts', en: 'Leads', es: 'Contactos' },
  'dashgrid.w.bizGrowth.customers': { fr: 'Clients', en: 'Customers', es: 'Clientes' },
  'dashgrid.w.bizGrowth.conversion': { fr: 'Conversion', en: 'Conversion', es: 'Conversión' },
  'dashgrid.w.bizGrowth.followers': { fr: 'Abonnés', en: 'Followers', es: 'Seguidores' },
  'dashgrid.w.bizGrowth.reach': { fr: 'Portée', en: 'Reach', es: 'Alcance' },
  'dashgrid.w.bizGrowth.audienceEmpty': {
    fr: 'Pas encore d’audience mesurée.',
    en: 'No audience measured yet.',
    es: 'Aún no se ha medido la audiencia.',
  },
  'dashgrid.w.ceoCap.week': { fr: 'Semaine', en: 'Week', es: 'Semana' },
  'dashgrid.w.ceoCap.weekHint': {
    fr: 'lue chaque matin',
    en: 'read every morning',
    es: 'leída cada mañana',
  },
  'dashgrid.w.ceoCap.month': { fr: 'Mois', en: 'Month', es: 'Mes' },
  'dashgrid.w.ceoCap.quarter': { fr: 'Trimestre', en: 'Quarter', es: 'Trimestre' },
  'dashgrid.w.ceoCap.projects': {
    fr: 'Projets en cours',
    en: 'Current projects',
    es: 'Proyectos en curso',
  },
  'dashgrid.w.ceoCap.placeholder': {
    fr: '- [ ] Une priorité par ligne',
    en: '- [ ] One priority a line',
    es: '- [ ] Una prioridad por línea',
  },
  'dashgrid.w.ceoCap.saving': { fr: 'Enregistrement…', en: 'Saving…', es: 'Guardando…' },
  'dashgrid.w.ceoCap.saved': { fr: '✓ Enregistré', en: '✓ Saved', es: '✓ Guardado' },
  'dashgrid.w.ceoCap.saveError': {
    fr: 'Non enregistré : {{reason}}',
    en: 'Not saved: {{reason}}',
    es: 'No guardado: {{reason}}',
  },
  'dashgrid.w.ceoCap.legacy': {
    fr: 'Ce fichier suit une ancienne forme. Sa conversion ne perd rien.',
    en: 'This file has an earlier form. Converting it loses nothing.',
    es: 'Este archivo tiene una forma anterior. Convertirlo no pierde nada.',
  },
  'dashgrid.w.ceoCap.legacyCta': { fr: 'Convertir', en: 'Convert', es: 'Convertir' },
  'dashgrid.w.ceoCap.converting': { fr: 'Conversion…', en: 'Converting…', es: 'Convirtiendo…' },
  'dashgrid.w.ceoCap.unstructured': {
    fr: 'tasks/objectives.md ne contient que du texte libre. Orvane n’y écrit pas.',
    en: 'tasks/objectives.md holds only free text. Orvane doesn’t write there.',
    es: 'tasks/objectives.md solo contiene texto libre. Orvane no escribe ahí.',
  },
  'dashgrid.w.bizIntelligence.noMetrics': {
    fr: 'Les signaux apparaîtront ici avec tes premiers chiffres.',
    en: 'Signals will show here with your first figures.',
    es: 'Las señales aparecerán aquí con tus primeras cifras.',
  },
  'dashgrid.w.bizIntelligence.noInsights': {
    fr: 'Rien de plus à dire de tes chiffres aujourd’hui.',
    en: 'Nothing more to say of your figures today.',
    es: 'Nada más que decir de tus cifras hoy.',
  },
  'dashgrid.w.bizIntelligence.generating': {
    fr: 'Un modèle lit tes chiffres…',
    en: 'A model is reading your figures…',
    es: 'Un modelo lee tus cifras…',
  },
  'dashgrid.w.bizIntelligence.llmOff': {
    fr: 'Les alertes seules : aucun modèle n’a répondu aujourd’hui.',
    en: 'Alerts only: no model answered today.',
    es: 'Solo las alertas: ningún modelo ha respondido hoy.',
  },
  'dashgrid.w.bizIntelligence.regen': { fr: 'Régénérer', en: 'Regenerate', es: 'Regenerar' },
  'dashgrid.w.bizIntelligence.alertCashRunway': {
    fr: 'La trésorerie couvre {{months}} mois de charges : {{cash}} pour {{monthly}} par mois.',
    en: 'Cash covers {{months}} months of expenses: {{cash}} for {{monthly}} a month.',
    es: 'La tesorería cubre {{months}} meses de gastos: {{cash}} para {{monthly}} al mes.',
  },
  'dashgrid.w.bizIntelligence.alertMrrDecline': {
    fr: 'Le revenu récurrent baisse depuis deux semaines : {{w2}}, {{w1}}, {{w0}}.',
    en: 'Recurring revenue has fallen for two weeks: {{w2}}, {{w1}}, {{w0}}.',
    es: 'Los ingresos recurrentes bajan desde hace dos semanas: {{w2}}, {{w1}}, {{w0}}.',
  },
  'dashgrid.w.bizIntelligence.alertAiCosts': {
    fr: 'Les modèles coûtent {{pct}} de ton chiffre d’affaires.',
    en: 'Models cost {{pct}} of your revenue.',
    es: 'Los modelos cuestan el {{pct}} de tus ingresos.',
  },
  'dashgrid.w.bizIntelligence.alertStaleObjective': {
    fr: '« {{objective}} » : aucune note n’en parle depuis deux semaines.',
    en: '“{{objective}}”: no note has mentioned it for two weeks.',
    es: '«{{objective}}»: ninguna nota lo menciona desde hace dos semanas.',
  },
} as const satisfies Texts;
