// The modal that applies a thinking tool to a text.

import type { Texts } from '#contract/texts/languages.ts';

export const PROMPT_TEXTS = {
  'pm.dialog.aria': {
    fr: 'Activation de modèle',
    en: 'Model activation',
    es: 'Activación de modelo',
  },
  'pm.meta.when': { fr: 'Quand', en: 'When', es: 'Cuándo' },
  'pm.meta.vault': { fr: 'Vault', en: 'Vault', es: 'Vault' },
  'pm.pitfalls.summary': {
    fr: 'Pièges à éviter',
    en: 'Pitfalls to avoid',
    es: 'Trampas que evitar',
  },
  'pm.input.placeholder': {
    fr: 'Tape ton contexte ici… ({{mod}}↵ pour exécuter)',
    en: 'Type your context here… ({{mod}}↵ to run)',
    es: 'Escribe tu contexto aquí… ({{mod}}↵ para ejecutar)',
  },
  'pm.firmware.inputHint': {
    fr: 'Décris ton idée, plan, ou contexte. Plus tu donnes (chiffres, horizon, ressources), meilleur le résultat. {{mod}}Enter pour exécuter.',
    en: 'Describe your idea, plan, or context. The more you give (numbers, timeframe, resources), the better the result. {{mod}}Enter to run.',
    es: 'Describe tu idea, plan o contexto. Cuanto más des (cifras, plazo, recursos), mejor será el resultado. {{mod}}Enter para ejecutar.',
  },
  'pm.firmware.outputHint': {
    fr: "L'IA va appliquer ce modèle mental à ton contexte et produire une analyse structurée.",
    en: 'The AI will apply this mental model to your context and produce a structured analysis.',
    es: 'La IA aplicará este modelo mental a tu contexto y producirá un análisis estructurado.',
  },
  'pm.partner.source': { fr: 'Mode partenaire', en: 'Partner mode', es: 'Modo compañero' },
  'pm.partner.inputHint': {
    fr: 'Décris ce que tu veux que ce mode partenaire challenge / explore. {{mod}}Enter pour exécuter.',
    en: 'Describe what you want this partner mode to challenge / explore. {{mod}}Enter to run.',
    es: 'Describe lo que quieres que este modo compañero cuestione o explore. {{mod}}Enter para ejecutar.',
  },
  'pm.partner.outputHint': {
    fr: "L'IA répondra dans le rôle {{role}} — pas en assistant standard.",
    en: 'The AI will respond in the {{role}} role — not as a standard assistant.',
    es: 'La IA responderá en el papel {{role}}, no como un asistente corriente.',
  },
  'pm.decision.source': {
    fr: 'Outil décisionnel',
    en: 'Decision tool',
    es: 'Herramienta de decisión',
  },
  'pm.askKivo.name': { fr: 'Demander à Kivo', en: 'Ask Kivo', es: 'Preguntar a Kivo' },
  'pm.askKivo.oneLiner': {
    fr: 'Une question, une réponse ancrée sur ton coffre — {{target}}.',
    en: 'One question, one answer anchored on your vault — {{target}}.',
    es: 'Una pregunta, una respuesta anclada en tu vault — {{target}}.',
  },
  'pm.askKivo.inputHint': {
    fr: 'Ta question — Kivo répond depuis tes notes, avec citations',
    en: 'Your question — Kivo answers from your notes, with citations',
    es: 'Tu pregunta: Kivo responde desde tus notas, con citas',
  },
  'pm.askKivo.outputHint': {
    fr: 'Réponse ancrée : chaque affirmation cite ses notes en [[wiki-liens]]. Absent du coffre → Kivo le dit.',
    en: 'Anchored answer: every claim cites its notes as [[wiki-links]]. Not in the vault → Kivo says so.',
    es: 'Respuesta anclada: cada afirmación cita sus notas con [[wiki-enlaces]]. Si no está en el vault, Kivo lo dice.',
  },
  'pm.vault.toggle': {
    fr: 'Avec contexte univers',
    en: 'With universe context',
    es: 'Con contexto del universo',
  },
  'pm.vault.hintOn': {
    fr: 'Les 5 notes les plus pertinentes seront injectées avant le prompt',
    en: 'The 5 most relevant notes will be injected before the prompt',
    es: 'Las 5 notas más pertinentes se añadirán antes del prompt',
  },
  'pm.vault.hintOff': {
    fr: "Active pour enrichir le prompt avec les 5 notes pertinentes de l'univers",
    en: 'Turn on to enrich the prompt with the 5 relevant notes from the universe',
    es: 'Actívalo para enriquecer el prompt con las 5 notas pertinentes del universo',
  },
  'pm.vault.hintNoIpc': {
    fr: 'IPC indisponible — recherche univers inaccessible en mode preview',
    en: 'IPC unavailable — universe search inaccessible in preview mode',
    es: 'IPC no disponible: búsqueda en el universo inaccesible en modo de vista previa',
  },
  'pm.vault.loaded': {
    fr: '{{n}} notes univers chargées',
    en: '{{n}} universe notes loaded',
    es: '{{n}} notas del universo cargadas',
  },
  'pm.vault.none': {
    fr: 'Aucune note univers trouvée',
    en: 'No universe note found',
    es: 'No se encontró ninguna nota del universo',
  },
  'pm.vault.failed': {
    fr: 'Recherche univers échouée — exécution sans contexte',
    en: 'Universe search failed — running without context',
    es: 'La búsqueda en el universo falló: se ejecuta sin contexto',
  },
  'pm.pin.btnTitle': {
    fr: 'Épingler ce partenaire pour toutes les futures exécutions (visible en HUD top-right)',
    en: 'Pin this partner for all future runs (shown in the top-right HUD)',
    es: 'Fijar este compañero para todas las ejecuciones futuras (visible arriba a la derecha)',
  },
  'pm.pin.pin': { fr: 'Épingler', en: 'Pin', es: 'Fijar' },
  'pm.pin.unpin': { fr: 'Détacher', en: 'Unpin', es: 'Soltar' },
  'pm.copy.label': { fr: 'Copier', en: 'Copy', es: 'Copiar' },
  'pm.copy.btnTitle': {
    fr: 'Copier le prompt + contexte dans le presse-papier ({{mod}}{{shift}}C)',
    en: 'Copy the prompt + context to the clipboard ({{mod}}{{shift}}C)',
    es: 'Copiar el prompt y el contexto al portapapeles ({{mod}}{{shift}}C)',
  },
  'pm.copy.done': { fr: 'Copié!', en: 'Copied!', es: '¡Copiado!' },
  'pm.copy.error': { fr: 'Erreur', en: 'Error', es: 'Error' },
  'pm.execute.label': { fr: "Exécuter l'IA", en: 'Run AI', es: 'Ejecutar la IA' },
  'pm.execute.title': {
    fr: "Exécuter avec l'IA ({{mod}}↵)",
    en: 'Run with AI ({{mod}}↵)',
    es: 'Ejecutar con la IA ({{mod}}↵)',
  },
  'pm.execute.titleNoIpc': {
    fr: 'IPC indisponible — utilise Copier pour exécuter ailleurs',
    en: 'IPC unavailable — use Copy to run elsewhere',
    es: 'IPC no disponible: usa Copiar para ejecutarlo en otro sitio',
  },
  'pm.action.stop': { fr: 'Stop', en: 'Stop', es: 'Parar' },
  'pm.status.ready': { fr: 'Prêt', en: 'Ready', es: 'Listo' },
  'pm.status.streaming': { fr: 'Streaming…', en: 'Streaming…', es: 'Recibiendo…' },
  'pm.status.searching': {
    fr: "Recherche dans l'univers…",
    en: 'Searching the universe…',
    es: 'Buscando en el universo…',
  },
  'pm.status.done': { fr: 'Terminé', en: 'Done', es: 'Terminado' },
  'pm.status.error': { fr: 'Erreur', en: 'Error', es: 'Error' },
  'pm.status.aborted': { fr: 'Arrêté', en: 'Stopped', es: 'Detenido' },
  'pm.output.charCount': { fr: '{{n}} car.', en: '{{n}} chars', es: '{{n}} car.' },
  'pm.output.streamError': {
    fr: '\n\n[Erreur de streaming : {{msg}}]\nFallback : utilise Copier pour exécuter ailleurs.',
    en: '\n\n[Streaming error: {{msg}}]\nFallback: use Copy to run elsewhere.',
    es: '\n\n[Error de recepción: {{msg}}]\nAlternativa: usa Copiar para ejecutarlo en otro sitio.',
  },
  'pm.history.btnLabel': { fr: 'Historique', en: 'History', es: 'Historial' },
  'pm.history.btnTitle': {
    fr: 'Historique des contextes récents (5 derniers)',
    en: 'History of recent contexts (last 5)',
    es: 'Historial de contextos recientes (los 5 últimos)',
  },
  'pm.history.head': { fr: 'Contextes récents', en: 'Recent contexts', es: 'Contextos recientes' },
  'pm.history.empty': {
    fr: "Aucun contexte récent — exécute un prompt pour démarrer l'historique.",
    en: 'No recent context — run a prompt to start the history.',
    es: 'Ningún contexto reciente: ejecuta un prompt para empezar el historial.',
  },
  'pm.chain.label': {
    fr: '→ Enchaîner avec un partenaire :',
    en: '→ Chain with a partner:',
    es: '→ Encadenar con un compañero:',
  },
  'pm.chain.chipTitle': {
    fr: "Pipeliner l'output dans {{name}}",
    en: 'Pipe the output into {{name}}',
    es: 'Pasar el resultado a {{name}}',
  },
  'pm.chain.toast': {
    fr: '→ Enchaîné dans {{name}}',
    en: '→ Chained into {{name}}',
    es: '→ Encadenado en {{name}}',
  },
  'pm.chain.firmwareLabel': { fr: 'Firmware…', en: 'Firmware…', es: 'Firmware…' },
  'pm.chain.firmwareTitle': {
    fr: 'Choisir un firmware (ouvre la grille)',
    en: 'Pick a firmware (opens the grid)',
    es: 'Elegir un firmware (abre la cuadrícula)',
  },
  'pm.foot.execute': { fr: 'exécuter', en: 'run', es: 'ejecutar' },
  'pm.foot.copy': { fr: 'copier prompt', en: 'copy prompt', es: 'copiar prompt' },
  'pm.foot.close': { fr: 'fermer', en: 'close', es: 'cerrar' },
} as const satisfies Texts;
