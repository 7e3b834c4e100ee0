// Outside assistants: what they ask, and what each of them may do.

import type { Texts } from '#contract/texts/languages.ts';

export const CLIENTS_TEXTS = {
  'assist.title': { fr: 'Assistants IA', en: 'AI assistants', es: 'Asistentes de IA' },
  'assist.todo.title': {
    fr: 'À valider · {{n}}',
    en: 'To approve · {{n}}',
    es: 'Por aprobar · {{n}}',
  },
  'assist.todo.acceptAll': { fr: 'Tout accepter', en: 'Accept all', es: 'Aceptar todo' },
  'assist.accept': { fr: 'Accepter', en: 'Accept', es: 'Aceptar' },
  'assist.refuse': { fr: 'Refuser', en: 'Refuse', es: 'Rechazar' },
  'assist.preview': { fr: "Voir l'aperçu", en: 'See the preview', es: 'Ver la vista previa' },
  'assist.heldWebRead': {
    fr: 'Lu une page web juste avant',
    en: 'Read a web page just before',
    es: 'Ha leído una página web justo antes',
  },
  'assist.request': {
    fr: '{{client}} demande à lire tes notes.',
    en: '{{client}} asks to read your notes.',
    es: '{{client}} pide leer tus notas.',
  },
  'assist.request.auto': {
    fr: 'Tout autoriser (auto)',
    en: 'Allow everything (auto)',
    es: 'Permitir todo (auto)',
  },
  'assist.proposal': {
    fr: '{{client}} propose : {{kind}} « {{title}} »',
    en: '{{client}} proposes: {{kind}} “{{title}}”',
    es: '{{client}} propone: {{kind}} «{{title}}»',
  },
  'assist.capture': {
    fr: "{{client}} propose d'enregistrer une {{kind}} : « {{title}} »",
    en: '{{client}} proposes to record: {{kind}} “{{title}}”',
    es: '{{client}} propone registrar una {{kind}}: «{{title}}»',
  },
  'assist.restartHint': {
    fr: 'Si Claude ne voit pas encore Orvane, redémarre-le ({{mod}}Q).',
    en: 'If Claude does not see Orvane yet, restart it ({{mod}}Q).',
    es: 'Si Claude aún no ve Orvane, reinícialo ({{mod}}Q).',
  },
  'assist.restartHint.dismiss': { fr: 'Masquer', en: 'Hide', es: 'Ocultar' },
  'assist.conn.title': { fr: 'Connectés', en: 'Connected', es: 'Conectados' },
  'assist.conn.until': {
    fr: "✓ connecté jusqu'à {{time}}",
    en: '✓ connected until {{time}}',
    es: '✓ conectado hasta las {{time}}',
  },
  'assist.conn.canPropose': {
    fr: 'Peut proposer des notes',
    en: 'Can propose notes',
    es: 'Puede proponer notas',
  },
  'assist.conn.disconnect': { fr: 'Déconnecter', en: 'Disconnect', es: 'Desconectar' },
  'assist.conn.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'assist.conn.off': { fr: 'non connecté', en: 'not connected', es: 'sin conectar' },
  'assist.conn.ready': {
    fr: '✓ prêt · actif au prochain lancement',
    en: '✓ ready · active at its next start',
    es: '✓ listo · activo en el próximo inicio',
  },
  'assist.conn.shut': {
    fr: 'accès coupé dans les réglages',
    en: 'access is off in the settings',
    es: 'acceso desactivado en los ajustes',
  },
  'assist.conn.asking': {
    fr: 'attend ton accord, plus haut',
    en: 'waits for your consent, above',
    es: 'espera tu permiso, más arriba',
  },
  'assist.conn.failed': {
    fr: "Ça n'a pas marché. Réessaie.",
    en: 'That did not work. Try again.',
    es: 'No ha funcionado. Inténtalo de nuevo.',
  },
  'assist.conn.others': { fr: 'Autres assistants', en: 'Other assistants', es: 'Otros asistentes' },
  'assist.empty': {
    fr: 'Aucun assistant connecté.',
    en: 'No assistant is connected.',
    es: 'Ningún asistente conectado.',
  },
  'assist.empty.connect': { fr: 'Connecter Claude', en: 'Connect Claude', es: 'Conectar Claude' },
  'assist.more': {
    fr: 'Ce que Kivo peut toucher et ses règles',
    en: 'What Kivo can touch, and its rules',
    es: 'Lo que Kivo puede tocar y sus reglas',
  },
  'assist.notify.see': { fr: 'Voir', en: 'See', es: 'Ver' },
  'assist.notify.request': {
    fr: '{{client}} demande à se connecter',
    en: '{{client}} asks to connect',
    es: '{{client}} pide conectarse',
  },
  'assist.notify.notWritten': {
    fr: "Rien n'a été écrit dans « {{title}} » : la note a changé depuis, ou ne peut pas être écrite. Redemande à {{client}}.",
    en: 'Nothing was written to “{{title}}”: the note has changed since, or cannot be written. Ask {{client}} again.',
    es: 'No se ha escrito nada en «{{title}}»: la nota ha cambiado desde entonces o no se puede escribir. Vuelve a pedírselo a {{client}}.',
  },
  'assist.notify.proposal': {
    fr: '{{client}} propose 1 note',
    en: '{{client}} proposes 1 note',
    es: '{{client}} propone 1 nota',
  },
  'assist.notify.capture.decision': {
    fr: '{{client}} propose 1 décision',
    en: '{{client}} proposes 1 decision',
    es: '{{client}} propone 1 decisión',
  },
  'assist.notify.capture.prediction': {
    fr: '{{client}} propose 1 prédiction',
    en: '{{client}} proposes 1 prediction',
    es: '{{client}} propone 1 predicción',
  },
  'assist.notify.capture.question': {
    fr: '{{client}} propose 1 question',
    en: '{{client}} proposes 1 question',
    es: '{{client}} propone 1 pregunta',
  },
  'assist.mode.label': {
    fr: 'Ce que {{client}} peut faire sans te demander',
    en: 'What {{client}} may do without asking you',
    es: 'Lo que {{client}} puede hacer sin preguntarte',
  },
  'assist.mode.off': { fr: 'Demander', en: 'Ask', es: 'Preguntar' },
  'assist.mode.create': { fr: 'Auto', en: 'Auto', es: 'Auto' },
  'assist.mode.all': { fr: 'Auto + réécriture', en: 'Auto + rewriting', es: 'Auto + reescritura' },
  'assist.mode.hint.off': {
    fr: 'Chaque écriture attend ton accord.',
    en: 'Every write waits for your consent.',
    es: 'Cada escritura espera tu permiso.',
  },
  'assist.mode.hint.create': {
    fr: 'Crée des notes et enregistre décisions, prédictions et questions sans te demander. Modifier une note existante demande toujours.',
    en: 'Creates notes and records decisions, predictions and questions without asking you. Changing an existing note always asks.',
    es: 'Crea notas y registra decisiones, predicciones y preguntas sin preguntarte. Cambiar una nota existente siempre pregunta.',
  },
  'assist.mode.hint.all': {
    fr: 'Fait tout sans te demander, y compris modifier tes notes existantes.',
    en: 'Does everything without asking you, changing your existing notes included.',
    es: 'Lo hace todo sin preguntarte, incluso cambiar tus notas existentes.',
  },
  'assist.mode.confirm': {
    fr: 'Deuxième autorisation : {{client}} pourra modifier tes notes existantes sans te demander. Tu pourras revenir à « Demander » à tout moment.',
    en: 'Second permission: {{client}} will be able to change your existing notes without asking. You can go back to “Ask” at any time.',
    es: 'Segundo permiso: {{client}} podrá cambiar tus notas existentes sin preguntarte. Puedes volver a «Preguntar» en cualquier momento.',
  },
  'assist.mode.confirmYes': {
    fr: 'Autoriser la réécriture',
    en: 'Allow rewriting',
    es: 'Permitir la reescritura',
  },
  'assist.auto.applied': {
    fr: '{{client}} a écrit « {{title}} » (auto)',
    en: '{{client}} wrote “{{title}}” (auto)',
    es: '{{client}} ha escrito «{{title}}» (auto)',
  },
  'assist.auto.recorded': {
    fr: '{{client}} a enregistré « {{title}} » (auto)',
    en: '{{client}} recorded “{{title}}” (auto)',
    es: '{{client}} ha registrado «{{title}}» (auto)',
  },

  'assist.notify.card': {
    fr: 'Kivo a appris une routine',
    en: 'Kivo has learned a routine',
    es: 'Kivo ha aprendido una rutina',
  },
  'process.card.proposal': {
    fr: 'Kivo a appris comment tu fais « {{title}} » ({{trigger}}). Valider ?',
    en: 'Kivo has learned how you do “{{title}}” ({{trigger}}). Keep it?',
    es: 'Kivo ha aprendido cómo haces «{{title}}» ({{trigger}}). ¿Lo guardas?',
  },
  'process.touch.title': {
    fr: 'Ce que Kivo peut toucher',
    en: 'What Kivo can touch',
    es: 'Lo que Kivo puede tocar',
  },
  'process.touch.vault': { fr: 'Vault local', en: 'Local vault', es: 'Vault local' },
  'process.touch.webOff': { fr: 'Web désactivé', en: 'Web off', es: 'Web desactivada' },
  'process.touch.webOn': { fr: 'Web autorisé', en: 'Web allowed', es: 'Web permitida' },
  'process.touch.writes.one': {
    fr: '{{n}} écriture validée',
    en: '{{n}} approved write',
    es: '{{n}} escritura aprobada',
  },
  'process.touch.writes.many': {
    fr: '{{n}} écritures validées',
    en: '{{n}} approved writes',
    es: '{{n}} escrituras aprobadas',
  },
  'process.progress.title': { fr: 'Progression', en: 'Progress', es: 'Progreso' },
  'process.progress.idle': {
    fr: 'Aucune tâche en cours',
    en: 'No task running',
    es: 'Ninguna tarea en curso',
  },
  'process.progress.task': { fr: 'Tâche : {{task}}', en: 'Task: {{task}}', es: 'Tarea: {{task}}' },
  'process.progress.line': {
    fr: 'Essai {{i}}/{{max}} — {{verdict}}',
    en: 'Try {{i}}/{{max}} — {{verdict}}',
    es: 'Intento {{i}}/{{max}} — {{verdict}}',
  },
  'process.progress.done': {
    fr: 'Terminé — {{summary}}',
    en: 'Done — {{summary}}',
    es: 'Terminado — {{summary}}',
  },
  'process.progress.ruleAdded': {
    fr: 'Nouvelle règle : {{rule}}',
    en: 'New rule: {{rule}}',
    es: 'Nueva regla: {{rule}}',
  },
  'process.verdict.pass': { fr: 'réussi', en: 'passed', es: 'superado' },
  'process.verdict.fail': { fr: 'à reprendre', en: 'to redo', es: 'por rehacer' },
  'process.steps.title': { fr: 'Étapes', en: 'Steps', es: 'Etapas' },
  'process.steps.atomize': { fr: 'Atomiser', en: 'Atomise', es: 'Atomizar' },
  'process.steps.judge': { fr: 'Juger', en: 'Judge', es: 'Juzgar' },
  'process.steps.connect': { fr: 'Relier', en: 'Connect', es: 'Conectar' },
  'process.steps.resurface': { fr: 'Resurfacer', en: 'Resurface', es: 'Resurgir' },
  'process.auth.hint': {
    fr: '{{reason}}. {{suggestion}}',
    en: '{{reason}}. {{suggestion}}',
    es: '{{reason}}. {{suggestion}}',
  },
  'process.auth.write': {
    fr: 'Autoriser cette écriture',
    en: 'Approve this write',
    es: 'Aprobar esta escritura',
  },
  'process.auth.web': {
    fr: 'Autoriser le web',
    en: 'Allow the web',
    es: 'Permitir la web',
  },
  'process.rules.title': {
    fr: 'Les règles de Kivo',
    en: 'Kivo’s rules',
    es: 'Las reglas de Kivo',
  },
  'process.rules.1': {
    fr: 'Il lit tes notes librement, mais n’y change rien sans ton accord.',
    en: 'It reads your notes freely, but changes nothing without your approval.',
    es: 'Lee tus notas libremente, pero no cambia nada sin tu permiso.',
  },
  'process.rules.2': {
    fr: 'Il n’exécute pas de code et ne va pas sur le web sans ton accord.',
    en: 'It runs no code and does not browse without your consent.',
    es: 'No ejecuta código ni navega sin tu permiso.',
  },
  'process.rules.3': {
    fr: 'Quand il bloque quelque chose, il propose toujours une autre voie.',
    en: 'When it blocks something, it always proposes another way.',
    es: 'Cuando bloquea algo, siempre propone otra vía.',
  },
  'process.rules.4': {
    fr: 'Il essaie trois fois au plus, puis s’arrête.',
    en: 'It tries three times at most, then stops.',
    es: 'Lo intenta tres veces como mucho y luego se detiene.',
  },
  'process.rules.5': {
    fr: 'Après deux fois le même échec, il corrige sa règle, pas le résultat.',
    en: 'After the same failure twice, it mends its rule, not the result.',
    es: 'Tras el mismo fallo dos veces, corrige su regla, no el resultado.',
  },
  'process.rules.6': {
    fr: 'Il n’invente jamais une citation ni une source.',
    en: 'It never makes up a quotation or a source.',
    es: 'Nunca inventa una cita ni una fuente.',
  },
} as const satisfies Texts;
