// What a web research does, in words.

import type { Texts } from '#contract/texts/languages.ts';

export const CRAWLER_STEP_TEXTS = {
  'crawler.reason.fetch_failed': {
    fr: 'lecture impossible',
    en: 'could not be read',
    es: 'lectura imposible',
  },
  'crawler.reason.empty': {
    fr: 'page sans texte',
    en: 'page without text',
    es: 'página sin texto',
  },
  'crawler.reason.blocked': {
    fr: 'refusée par le cadre',
    en: 'refused by the permissions',
    es: 'rechazada por los permisos',
  },
  'crawler.reason.invalid_url': {
    fr: 'adresse invalide',
    en: 'invalid address',
    es: 'dirección no válida',
  },
  'crawler.reason.not_selected': {
    fr: 'non retenue par Kivo',
    en: 'not chosen by Kivo',
    es: 'no elegida por Kivo',
  },
  'crawler.reason.low_score': {
    fr: 'score trop bas',
    en: 'score too low',
    es: 'puntuación demasiado baja',
  },
  'crawler.reason.junk_domain': {
    fr: 'domaine sans contenu',
    en: 'site without content',
    es: 'dominio sin contenido',
  },
  'crawler.reason.junk_botwall': {
    fr: 'page anti-robot',
    en: 'anti-robot page',
    es: 'página antirrobots',
  },
  'crawler.reason.junk_error': { fr: "page d'erreur", en: 'error page', es: 'página de error' },
  'crawler.reason.junk_cookie': { fr: 'mur de cookies', en: 'cookie wall', es: 'muro de cookies' },
  'crawler.reason.junk_short': {
    fr: 'page trop courte',
    en: 'page too short',
    es: 'página demasiado corta',
  },
  'crawler.live.idle': {
    fr: 'En attente d’une recherche web',
    en: 'Waiting for a web research',
    es: 'A la espera de una búsqueda web',
  },
  'crawler.live.plan': {
    fr: 'prépare la recherche',
    en: 'prepares the research',
    es: 'prepara la búsqueda',
  },
  'crawler.live.search': {
    fr: 'cherche « {{query}} »',
    en: 'searches for “{{query}}”',
    es: 'busca «{{query}}»',
  },
  'crawler.live.results': {
    fr: 'reçoit {{n}} résultat(s)',
    en: 'gets {{n}} result(s)',
    es: 'recibe {{n}} resultado(s)',
  },
  'crawler.live.select': {
    fr: 'retient {{n}} source(s)',
    en: 'keeps {{n}} source(s)',
    es: 'elige {{n}} fuente(s)',
  },
  'crawler.live.open': { fr: 'ouvre {{host}}', en: 'opens {{host}}', es: 'abre {{host}}' },
  'crawler.live.read': { fr: 'lit {{host}}', en: 'reads {{host}}', es: 'lee {{host}}' },
  'crawler.live.skip': {
    fr: 'ignore {{host}} — {{reason}}',
    en: 'skips {{host}} — {{reason}}',
    es: 'omite {{host}} — {{reason}}',
  },
  'crawler.live.extract': {
    fr: 'extrait {{n}} passage(s) de {{host}}',
    en: 'extracts {{n}} passage(s) from {{host}}',
    es: 'extrae {{n}} pasaje(s) de {{host}}',
  },
  'crawler.live.evidence': {
    fr: 'vérifie {{n}} preuve(s)',
    en: 'checks {{n}} piece(s) of evidence',
    es: 'comprueba {{n}} prueba(s)',
  },
  'crawler.live.synth': {
    fr: 'rédige la synthèse',
    en: 'writes the synthesis',
    es: 'redacta la síntesis',
  },
  'crawler.live.verify': {
    fr: 'contrôle les citations ({{ok}}/{{total}})',
    en: 'checks the citations ({{ok}}/{{total}})',
    es: 'comprueba las citas ({{ok}}/{{total}})',
  },
  'crawler.live.done': { fr: 'recherche terminée', en: 'research done', es: 'búsqueda terminada' },
  'crawler.live.stopped': {
    fr: 'recherche arrêtée',
    en: 'research stopped',
    es: 'búsqueda detenida',
  },
  'crawler.live.error': {
    fr: 'la recherche a échoué',
    en: 'the research failed',
    es: 'la búsqueda ha fallado',
  },
  'crawler.live.waiting': {
    fr: 'attend la suite',
    en: 'waits for what comes next',
    es: 'espera lo que sigue',
  },
  'crawler.live.typing': {
    fr: 'tape « {{text}} »',
    en: 'types “{{text}}”',
    es: 'escribe «{{text}}»',
  },
  'crawler.live.touching': {
    fr: 'parcourt les résultats',
    en: 'goes through the results',
    es: 'recorre los resultados',
  },
  'crawler.live.selecting': {
    fr: 'sélectionne un passage',
    en: 'selects a passage',
    es: 'selecciona un pasaje',
  },
  'crawler.live.sealing': {
    fr: 'retient un extrait',
    en: 'keeps an extract',
    es: 'elige un extracto',
  },
  'crawler.live.keyword': {
    fr: 'repère « {{word}} »',
    en: 'spots “{{word}}”',
    es: 'detecta «{{word}}»',
  },
  'crawler.live.linking': {
    fr: 'relie les extraits',
    en: 'links the extracts',
    es: 'enlaza los extractos',
  },
  'crawler.log.plan': { fr: 'Recherche lancée', en: 'Research started', es: 'Búsqueda iniciada' },
  'crawler.log.querySent': {
    fr: 'Requête « {{query}} »',
    en: 'Query “{{query}}”',
    es: 'Consulta «{{query}}»',
  },
  'crawler.log.queryResults': {
    fr: '{{n}} résultat(s) en {{ms}} ms',
    en: '{{n}} result(s) in {{ms}} ms',
    es: '{{n}} resultado(s) en {{ms}} ms',
  },
  'crawler.log.fetchStart': {
    fr: 'Lecture de {{host}}',
    en: 'Reading {{host}}',
    es: 'Lectura de {{host}}',
  },
  'crawler.log.fetchRead': {
    fr: '{{host}} lue : {{n}} extrait(s), {{ms}} ms',
    en: '{{host}} read: {{n}} extract(s), {{ms}} ms',
    es: '{{host}} leída: {{n}} extracto(s), {{ms}} ms',
  },
  'crawler.log.fetchSkip': {
    fr: '{{host}} ignorée : {{reason}}',
    en: '{{host}} skipped: {{reason}}',
    es: '{{host}} omitida: {{reason}}',
  },
  'crawler.log.extract': {
    fr: '{{n}} extrait(s) découpé(s)',
    en: '{{n}} extract(s) cut out',
    es: '{{n}} extracto(s) recortado(s)',
  },
  'crawler.log.select': {
    fr: 'Sélection : {{kept}} retenue(s), {{dropped}} écartée(s)',
    en: 'Selection: {{kept}} kept, {{dropped}} dropped',
    es: 'Selección: {{kept}} elegida(s), {{dropped}} descartada(s)',
  },
  'crawler.log.evidence': {
    fr: '{{n}} preuve(s) vérifiée(s), {{rejected}} citation(s) non retrouvée(s)',
    en: '{{n}} piece(s) of evidence checked, {{rejected}} quotation(s) not found',
    es: '{{n}} prueba(s) comprobada(s), {{rejected}} cita(s) no encontrada(s)',
  },
  'crawler.log.synth': {
    fr: 'Synthèse en cours',
    en: 'Writing the synthesis',
    es: 'Síntesis en curso',
  },
  'crawler.log.citecheck': {
    fr: 'Vérification : {{ok}}/{{total}} citation(s) tiennent, {{fixes}} corrigée(s)',
    en: 'Check: {{ok}}/{{total}} citation(s) hold, {{fixes}} corrected',
    es: 'Comprobación: {{ok}}/{{total}} cita(s) válidas, {{fixes}} corregida(s)',
  },
  'crawler.log.done': { fr: 'Recherche terminée', en: 'Research done', es: 'Búsqueda terminada' },
  'crawler.log.doneDegraded': {
    fr: 'Recherche terminée (dégradée : {{reason}})',
    en: 'Research done (degraded: {{reason}})',
    es: 'Búsqueda terminada (degradada: {{reason}})',
  },
  'crawler.log.stopped': {
    fr: 'Recherche arrêtée',
    en: 'Research stopped',
    es: 'Búsqueda detenida',
  },
  'crawler.log.error': {
    fr: 'Échec : {{message}}',
    en: 'Failed: {{message}}',
    es: 'Error: {{message}}',
  },
} as const satisfies Texts;
