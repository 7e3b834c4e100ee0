// The native questions in front of what no page may do alone.

import type { Texts } from '#contract/texts/languages.ts';

export const CONSENT_TEXTS = {
  'consent.vaultTitle': {
    fr: 'Changer le dossier de ton univers ?',
    en: 'Change the folder of your universe?',
    es: '¿Cambiar la carpeta de tu universo?',
  },
  'consent.vaultDetail': {
    fr: 'ORVANE pourra lire, modifier et supprimer les fichiers de ce dossier :\n\n{{path}}\n\nL’app redémarrera dessus. Si tu n’as pas demandé ce changement, annule.',
    en: 'ORVANE will be able to read, change and delete the files in this folder:\n\n{{path}}\n\nThe app will restart on it. If you did not ask for this change, cancel.',
    es: 'ORVANE podrá leer, modificar y borrar los archivos de esta carpeta:\n\n{{path}}\n\nLa app se reiniciará en ella. Si no pediste este cambio, cancela.',
  },
  'consent.vaultConfirm': {
    fr: 'Utiliser ce dossier',
    en: 'Use this folder',
    es: 'Usar esta carpeta',
  },
  'consent.serverTitle': {
    fr: 'Autoriser ORVANE à lancer ce programme ?',
    en: 'Allow ORVANE to run this program?',
    es: '¿Permitir que ORVANE ejecute este programa?',
  },
  'consent.serverDetail': {
    fr: 'Le serveur MCP « {{name}} » lancera :\n\n{{command}}\n\nVariables d’environnement :\n{{environment}}\n\nCe programme tournera sur ton ordinateur avec tes droits. Si tu n’as pas ajouté ce serveur toi-même, refuse.',
    en: 'The MCP server “{{name}}” will run:\n\n{{command}}\n\nEnvironment variables:\n{{environment}}\n\nThis program will run on your computer with your permissions. If you did not add this server yourself, deny.',
    es: 'El servidor MCP «{{name}}» ejecutará:\n\n{{command}}\n\nVariables de entorno:\n{{environment}}\n\nEste programa se ejecutará en tu ordenador con tus permisos. Si no añadiste este servidor tú mismo, deniega.',
  },
  'consent.serverNoEnvironment': { fr: 'aucune', en: 'none', es: 'ninguna' },
  'consent.serverSecrets': {
    fr: '(•••• = valeur secrète masquée, sa longueur entre parenthèses)',
    en: '(•••• = secret value hidden, its length in brackets)',
    es: '(•••• = valor secreto oculto, su longitud entre paréntesis)',
  },
  'consent.bridgeTitle': {
    fr: 'Laisser les assistants IA de cet ordinateur se connecter à ORVANE ?',
    en: 'Let AI assistants on this computer connect to ORVANE?',
    es: '¿Dejar que los asistentes de IA de este ordenador se conecten a ORVANE?',
  },
  'consent.bridgeDetail': {
    fr: 'ORVANE ouvrira un pont local (127.0.0.1). Les assistants que tu connectes (Claude, Cursor…) pourront lire tes notes et te proposer des changements, que tu valides dans ORVANE.\n\nSi tu n’as pas demandé ce changement, refuse.',
    en: 'ORVANE will open a local bridge (127.0.0.1). Assistants you connect (Claude, Cursor…) will be able to read your notes and propose changes, which you approve in ORVANE.\n\nIf you did not ask for this change, deny.',
    es: 'ORVANE abrirá un puente local (127.0.0.1). Los asistentes que conectes (Claude, Cursor…) podrán leer tus notas y proponerte cambios, que validas en ORVANE.\n\nSi no pediste este cambio, deniega.',
  },
  'consent.clientTitle': {
    fr: 'Connecter {{client}} à ORVANE ?',
    en: 'Connect {{client}} to ORVANE?',
    es: '¿Conectar {{client}} a ORVANE?',
  },
  'consent.clientDetail': {
    fr: 'ORVANE ajoutera son serveur (« orvane ») à la configuration de {{client}} :\n\n{{config}}\n\n{{bridge}}{{client}} pourra lire tes notes et te proposer des changements, que tu valides dans ORVANE. Si tu n’as pas cliqué « Connecter », refuse.',
    en: 'ORVANE will add its server (“orvane”) to {{client}}’s configuration:\n\n{{config}}\n\n{{bridge}}{{client}} will be able to read your notes and propose changes, which you approve in ORVANE. If you did not click “Connect”, deny.',
    es: 'ORVANE añadirá su servidor («orvane») a la configuración de {{client}}:\n\n{{config}}\n\n{{bridge}}{{client}} podrá leer tus notas y proponerte cambios, que validas en ORVANE. Si no hiciste clic en «Conectar», deniega.',
  },
  'consent.clientBridge': {
    fr: 'Le pont local de ORVANE sera ouvert (127.0.0.1).\n\n',
    en: 'ORVANE’s local bridge will be opened (127.0.0.1).\n\n',
    es: 'Se abrirá el puente local de ORVANE (127.0.0.1).\n\n',
  },
  'consent.clientConfirm': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'consent.resetTitle': {
    fr: 'Tout réinitialiser dans ORVANE ?',
    en: 'Reset everything in ORVANE?',
    es: '¿Restablecer todo en ORVANE?',
  },
  'consent.resetDetail': {
    fr: 'Tes réglages seront effacés : clés API, connexions (Google, Stripe…) et serveurs MCP. Tes notes ne sont pas touchées.\n\nSi tu n’as pas demandé cette réinitialisation, annule.',
    en: 'Your settings will be erased: API keys, connections (Google, Stripe…) and MCP servers. Your notes are not touched.\n\nIf you did not ask for this reset, cancel.',
    es: 'Se borrarán tus ajustes: claves API, conexiones (Google, Stripe…) y servidores MCP. Tus notas no se tocan.\n\nSi no pediste este restablecimiento, cancela.',
  },
  'consent.resetConfirm': {
    fr: 'Tout réinitialiser',
    en: 'Reset everything',
    es: 'Restablecer todo',
  },
  'consent.unreadableTitle': {
    fr: 'Tes réglages n’ont pas pu être lus',
    en: 'Your settings could not be read',
    es: 'No se han podido leer tus ajustes',
  },
  'consent.unreadableDetail': {
    fr: '{{reason}}\n\n{{path}}\n\nTant qu’il reste en place, ORVANE utilise les réglages par défaut et n’en enregistre aucun. Tu peux repartir de réglages neufs : ce fichier reste alors à côté, sous un autre nom. Tes notes ne sont pas touchées.',
    en: '{{reason}}\n\n{{path}}\n\nWhile it stays in place, ORVANE uses the default settings and saves none. You can begin with new settings: this file then stays beside them under another name. Your notes are not touched.',
    es: '{{reason}}\n\n{{path}}\n\nMientras siga en su sitio, ORVANE usa los ajustes por defecto y no guarda ninguno. Puedes empezar con ajustes nuevos: este archivo se queda al lado, con otro nombre. Tus notas no se tocan.',
  },
  'consent.damaged': {
    fr: 'Ce fichier est endommagé ou illisible :',
    en: 'This file is damaged or cannot be read:',
    es: 'Este archivo está dañado o no se puede leer:',
  },
  'consent.newer': {
    fr: 'Ce fichier vient d’une version plus récente de ORVANE :',
    en: 'This file comes from a newer version of ORVANE:',
    es: 'Este archivo viene de una versión más reciente de ORVANE:',
  },
  'consent.unreadableConfirm': {
    fr: 'Réglages neufs',
    en: 'Begin anew',
    es: 'Empezar de nuevo',
  },
  'consent.unreadableKeep': {
    fr: 'Laisser ce fichier',
    en: 'Leave this file',
    es: 'Dejar este archivo',
  },
  'consent.remindersTitle': {
    fr: 'Laisser ORVANE modifier tes rappels ?',
    en: 'Let ORVANE change your reminders?',
    es: '¿Dejar que ORVANE modifique tus recordatorios?',
  },
  'consent.remindersDetail': {
    fr: 'ORVANE pourra cocher et repousser des rappels de l’app Rappels.\n\nSi tu n’as pas demandé ce changement, refuse.',
    en: 'ORVANE will be able to complete and postpone reminders in the Reminders app.\n\nIf you did not ask for this change, deny.',
    es: 'ORVANE podrá completar y aplazar recordatorios de la app Recordatorios.\n\nSi no pediste este cambio, deniega.',
  },
  'consent.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'consent.deny': { fr: 'Refuser', en: 'Deny', es: 'Denegar' },
  'consent.allow': { fr: 'Autoriser', en: 'Allow', es: 'Permitir' },
} as const satisfies Texts;
