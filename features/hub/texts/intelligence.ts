// What the figures of a vault say of whoever writes in it.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Maps each message key of the vault intelligence page to its French, English and Spanish wording;
 * it is plain data and computes nothing. The keys form families that code can reach by suffix: an
 * axis id such as acquisition gives both the axis name and its archetype title, and a figure under
 * dash.intel.sub has a short label plus a sentence under the same key with .desc added. Marks like
 * {{domain}} or {{n}} are ordinary characters here, to be replaced by whoever displays the text.
 * The closing satisfies clause checks the table against Texts, while as const keeps the exact keys
 * and strings in its type.
 */
export const INTELLIGENCE_TEXTS = {
  'dash.intel.qualifier': { fr: 'en {{domain}}', en: 'in {{domain}}', es: 'en {{domain}}' },
  'dash.intel.axis.acquisition': { fr: 'Acquisition', en: 'Acquisition', es: 'Adquisición' },
  'dash.intel.axis.structuration': { fr: 'Structuration', en: 'Structuring', es: 'Estructuración' },
  'dash.intel.axis.application': { fr: 'Application', en: 'Application', es: 'Aplicación' },
  'dash.intel.axis.connexion': { fr: 'Connexion', en: 'Connection', es: 'Conexión' },
  'dash.intel.axis.consolidation': {
    fr: 'Consolidation',
    en: 'Consolidation',
    es: 'Consolidación',
  },
  'dash.intel.archetype.acquisition': { fr: 'L’Éclaireur', en: 'The Scout', es: 'El Explorador' },
  'dash.intel.archetype.structuration': {
    fr: 'L’Architecte',
    en: 'The Architect',
    es: 'El Arquitecto',
  },
  'dash.intel.archetype.application': { fr: 'L’Artisan', en: 'The Craftsman', es: 'El Artesano' },
  'dash.intel.archetype.connexion': { fr: 'Le Tisserand', en: 'The Weaver', es: 'El Tejedor' },
  'dash.intel.archetype.consolidation': { fr: 'Le Gardien', en: 'The Keeper', es: 'El Guardián' },
  'dash.intel.archetype.polymath': { fr: 'Le Polymathe', en: 'The Polymath', es: 'El Polímata' },
  'dash.intel.title': {
    fr: 'Intelligence du vault',
    en: 'Vault intelligence',
    es: 'Inteligencia del vault',
  },
  'dash.intel.back': { fr: '← Tableau de bord', en: '← Dashboard', es: '← Tablero' },
  'dash.intel.pending': {
    fr: 'Lecture en cours…',
    en: 'Reading in progress…',
    es: 'Lectura en curso…',
  },
  'dash.intel.noDomain': {
    fr: 'Pas encore de domaine dominant',
    en: 'No dominant domain yet',
    es: 'Aún no hay dominio dominante',
  },
  'dash.intel.was': {
    fr: 'était {{title}} le {{date}}',
    en: 'was {{title}} on {{date}}',
    es: 'era {{title}} el {{date}}',
  },
  'dash.intel.note': {
    fr: 'Cinq façons de travailler, aucune meilleure qu’une autre. Le titre décrit la forme de ton vault aujourd’hui — il change quand ton vault change.',
    en: 'Five ways of working, none better than another. The title describes the shape of your vault today — it changes when your vault changes.',
    es: 'Cinco formas de trabajar, ninguna mejor que otra. El título describe la forma de tu vault hoy: cambia cuando tu vault cambia.',
  },
  'dash.intel.pickAxis': {
    fr: 'Choisis un axe pour en voir le détail.',
    en: 'Pick an axis to see its detail.',
    es: 'Elige un eje para ver su detalle.',
  },
  'dash.intel.subStats': {
    fr: 'Ce qui nourrit {{noun}}',
    en: 'What feeds {{noun}}',
    es: 'Lo que alimenta a {{noun}}',
  },
  'dash.intel.byDomain': { fr: 'Par domaine', en: 'By domain', es: 'Por dominio' },
  'dash.intel.noBreakdown': {
    fr: 'Cet axe ne se détaille pas par domaine.',
    en: 'This axis has no per-domain breakdown.',
    es: 'Este eje no se desglosa por dominio.',
  },
  'dash.intel.moreDomains': {
    fr: '+{{n}} autres domaines non affichés',
    en: '+{{n}} more domains not shown',
    es: '+{{n}} dominios más sin mostrar',
  },
  'dash.intel.sub.rhythm': {
    fr: 'Jours actifs (30 j)',
    en: 'Active days (30 d)',
    es: 'Días activos (30 d)',
  },
  'dash.intel.sub.rhythm.desc': {
    fr: 'Jours où au moins une note a bougé.',
    en: 'Days on which at least one note changed.',
    es: 'Días en los que cambió al menos una nota.',
  },
  'dash.intel.sub.inboxFlow': {
    fr: 'Inbox qui s’écoule',
    en: 'Inbox flowing through',
    es: 'Inbox que fluye',
  },
  'dash.intel.sub.inboxFlow.desc': {
    fr: 'Notes récentes face à celles qui attendent un tri.',
    en: 'Recent notes against those that wait to be sorted.',
    es: 'Notas recientes frente a las que esperan ser ordenadas.',
  },
  'dash.intel.sub.touchedRecently': {
    fr: 'Notes touchées récemment',
    en: 'Recently touched notes',
    es: 'Notas tocadas hace poco',
  },
  'dash.intel.sub.touchedRecently.desc': {
    fr: 'Notes modifiées depuis 30 jours.',
    en: 'Notes changed in the last 30 days.',
    es: 'Notas modificadas en los últimos 30 días.',
  },
  'dash.intel.sub.orphanFree': { fr: 'Notes reliées', en: 'Linked notes', es: 'Notas enlazadas' },
  'dash.intel.sub.orphanFree.desc': {
    fr: 'Notes qu’au moins un lien rattache aux autres.',
    en: 'Notes that at least one link joins to the others.',
    es: 'Notas unidas a las demás por al menos un enlace.',
  },
  'dash.intel.sub.mocCoverage': {
    fr: 'Couverture des MOC',
    en: 'MOC coverage',
    es: 'Cobertura de los MOC',
  },
  'dash.intel.sub.mocCoverage.desc': {
    fr: 'Notes qu’une carte de contenu rassemble.',
    en: 'Notes that a map of content gathers.',
    es: 'Notas que un mapa de contenido reúne.',
  },
  'dash.intel.sub.linkIntegrity': { fr: 'Liens valides', en: 'Valid links', es: 'Enlaces válidos' },
  'dash.intel.sub.linkIntegrity.desc': {
    fr: 'Liens qui mènent bien à une note.',
    en: 'Links that do lead to a note.',
    es: 'Enlaces que llevan de verdad a una nota.',
  },
  'dash.intel.sub.capturesHandled': {
    fr: 'Captures traitées',
    en: 'Captures handled',
    es: 'Capturas tratadas',
  },
  'dash.intel.sub.capturesHandled.desc': {
    fr: 'Ce que tu as noté ces 30 derniers jours et terminé.',
    en: 'What you noted in the last 30 days and finished.',
    es: 'Lo que anotaste en los últimos 30 días y terminaste.',
  },
  'dash.intel.sub.processActive': {
    fr: 'Routines apprises',
    en: 'Learned routines',
    es: 'Rutinas aprendidas',
  },
  'dash.intel.sub.processActive.desc': {
    fr: 'Ce que Kivo sait de ta façon de travailler.',
    en: 'What Kivo knows of how you work.',
    es: 'Lo que Kivo sabe de tu forma de trabajar.',
  },
  'dash.intel.sub.interDomain': {
    fr: 'Liens entre domaines',
    en: 'Cross-domain links',
    es: 'Enlaces entre dominios',
  },
  'dash.intel.sub.interDomain.desc': {
    fr: 'Liens qui sortent de leur domaine.',
    en: 'Links that leave their domain.',
    es: 'Enlaces que salen de su dominio.',
  },
  'dash.intel.sub.bridges': {
    fr: 'Ponts distincts',
    en: 'Distinct bridges',
    es: 'Puentes distintos',
  },
  'dash.intel.sub.bridges.desc': {
    fr: 'Paires de domaines qu’au moins un lien relie.',
    en: 'Pairs of domains that at least one link joins.',
    es: 'Pares de dominios unidos por al menos un enlace.',
  },
  'dash.intel.sub.srUpToDate': {
    fr: 'Révisions à jour',
    en: 'Schedule up to date',
    es: 'Repasos al día',
  },
  'dash.intel.sub.srUpToDate.desc': {
    fr: 'Cartes et notes dont la révision n’attend pas.',
    en: 'Cards and notes whose review is not waiting.',
    es: 'Tarjetas y notas cuyo repaso no está pendiente.',
  },
  'dash.intel.sub.revisited': {
    fr: 'Notes revues (90 j)',
    en: 'Notes revisited (90 d)',
    es: 'Notas revisadas (90 d)',
  },
  'dash.intel.sub.revisited.desc': {
    fr: 'Notes modifiées depuis moins de 90 jours.',
    en: 'Notes changed in the last 90 days.',
    es: 'Notas modificadas en los últimos 90 días.',
  },
} as const satisfies Texts;
