// Programs that work with Orvane: servers of tools, and the door for outside assistants.

import type { Texts } from '#contract/texts/languages.ts';

export const SETTINGS_MCP_TEXTS = {
  'settings.tab.mcp': { fr: 'MCP', en: 'MCP', es: 'MCP' },
  'settings.mcp.intro': {
    fr: 'Serveurs MCP (Model Context Protocol) configurés. Chaque serveur fournit des outils qu’Orvane peut appeler. Ils sont gardés dans la liste « mcp » des réglages.',
    en: 'Configured MCP (Model Context Protocol) servers. Each server provides tools that Orvane can call. They are kept in the list “mcp” of the settings.',
    es: 'Servidores MCP (Model Context Protocol) configurados. Cada servidor ofrece herramientas que Orvane puede usar. Se guardan en la lista «mcp» de los ajustes.',
  },
  'mcp.card.title': { fr: 'Connexions MCP', en: 'MCP connections', es: 'Conexiones MCP' },
  'mcp.serverCount.one': { fr: '{{n}} serveur', en: '{{n}} server', es: '{{n}} servidor' },
  'mcp.serverCount.many': { fr: '{{n}} serveurs', en: '{{n}} servers', es: '{{n}} servidores' },
  'mcp.empty': {
    fr: 'Aucun serveur configuré.',
    en: 'No server configured.',
    es: 'Ningún servidor configurado.',
  },
  'mcp.addServer': {
    fr: '+ Ajouter un serveur',
    en: '+ Add a server',
    es: '+ Añadir un servidor',
  },
  'mcp.field.name': { fr: 'Nom', en: 'Name', es: 'Nombre' },
  'mcp.field.command': { fr: 'Commande', en: 'Command', es: 'Comando' },
  'mcp.field.args': {
    fr: 'Arguments (séparés par des espaces)',
    en: 'Arguments (space-separated)',
    es: 'Argumentos (separados por espacios)',
  },
  'mcp.form.save': { fr: 'Enregistrer', en: 'Save', es: 'Guardar' },
  'mcp.form.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'mcp.state.connected': { fr: 'connecté', en: 'connected', es: 'conectado' },
  'mcp.state.disconnected': { fr: 'déconnecté', en: 'disconnected', es: 'desconectado' },
  'mcp.action.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'mcp.action.disconnect': { fr: 'Déconnecter', en: 'Disconnect', es: 'Desconectar' },
  'mcp.action.removeTitle': {
    fr: 'Retirer ce serveur',
    en: 'Remove this server',
    es: 'Quitar este servidor',
  },
  'mcp.action.removeAria': { fr: 'Retirer', en: 'Remove', es: 'Quitar' },
  'mcp.confirm.remove': {
    fr: 'Retirer ce serveur MCP ?',
    en: 'Remove this MCP server?',
    es: '¿Quitar este servidor MCP?',
  },
  'mcp.confirm.removeBody': {
    fr: 'Orvane l’arrête et oublie ses réglages. Le programme reste sur ta machine.',
    en: 'Orvane stops it and forgets its settings. The program stays on your machine.',
    es: 'Orvane lo detiene y olvida sus ajustes. El programa sigue en tu máquina.',
  },
  'mcp.error.nameRequired': { fr: 'Nom requis', en: 'Name required', es: 'Falta el nombre' },
  'mcp.error.commandRequired': {
    fr: 'Commande requise',
    en: 'Command required',
    es: 'Falta el comando',
  },
  'mcp.error.commandMissing': {
    fr: 'Le serveur n’a pas démarré : sa commande est introuvable sur cette machine.',
    en: 'The server did not start: its command was not found on this machine.',
    es: 'El servidor no se inició: su comando no está en este equipo.',
  },
  'mcp.error.failed': {
    fr: 'Ça n’a pas marché : {{reason}}',
    en: 'That did not work: {{reason}}',
    es: 'No ha funcionado: {{reason}}',
  },
  'mcp.error.bridgeUnavailable': {
    fr: 'Pont MCP indisponible',
    en: 'MCP bridge unavailable',
    es: 'Puente MCP no disponible',
  },

  'settings.privacy.mcpBridge': {
    fr: 'Exposer mes outils en MCP',
    en: 'Offer my tools over MCP',
    es: 'Ofrecer mis herramientas por MCP',
  },
  'settings.privacy.mcpBridgeDesc': {
    fr: 'Les assistants de cette machine, comme Claude ou Cursor, peuvent demander à lire tes notes. Chacun attend ton accord, et chaque écriture aussi.',
    en: 'Assistants on this machine, such as Claude or Cursor, may ask to read your notes. Each of them waits for your consent, and so does each write.',
    es: 'Los asistentes de esta máquina, como Claude o Cursor, pueden pedir leer tus notas. Cada uno espera tu permiso, y cada escritura también.',
  },
  'settings.privacy.mcpBridgeFailed': {
    fr: "Le réglage est enregistré, mais le pont n'a pas pu s'ouvrir. Relance ORVANE, puis réessaie.",
    en: 'The setting is saved, but the bridge could not open. Restart ORVANE, then try again.',
    es: 'El ajuste está guardado, pero el puente no se ha podido abrir. Reinicia ORVANE e inténtalo de nuevo.',
  },
} as const satisfies Texts;
