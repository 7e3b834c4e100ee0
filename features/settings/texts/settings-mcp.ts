// Programs that work with Orvane: servers of tools, and the door for outside assistants.

import type { Texts } from '#contract/texts/languages.ts';

export const SETTINGS_MCP_TEXTS = {
  'settings.tab.mcp': { fr: 'MCP', en: 'MCP', es: 'MCP' },
  'settings.mcp.intro': {
    fr: 'Serveurs MCP (Model Context Protocol) configurés. Chaque serveur fournit des outils que Kivo peut appeler, avec ton accord : nomme le serveur dans ta demande. Ils sont gardés dans la liste « mcp » des réglages.',
    en: 'Configured MCP (Model Context Protocol) servers. Each server provides tools that Kivo can call with your consent: name the server in your request. They are kept in the list “mcp” of the settings.',
    es: 'Servidores MCP (Model Context Protocol) configurados. Cada servidor ofrece herramientas que Kivo puede usar con tu permiso: nombra el servidor en tu petición. Se guardan en la lista «mcp» de los ajustes.',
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
  'settings.privacy.agentEntry': {
    fr: 'Signaler le contexte ORVANE aux agents (AGENTS.md, CLAUDE.md)',
    en: 'Point agents to the ORVANE context (AGENTS.md, CLAUDE.md)',
    es: 'Indicar el contexto de ORVANE a los agentes (AGENTS.md, CLAUDE.md)',
  },
  'settings.privacy.agentEntryDesc': {
    fr: 'Ajoute quelques lignes à ces deux fichiers, à la racine de l’univers. Le reste de leur texte ne change pas.',
    en: 'Adds a few lines to these two files, at the root of the universe. The rest of their text stays as it is.',
    es: 'Añade unas líneas a estos dos archivos, en la raíz del universo. El resto de su texto no cambia.',
  },
  'settings.privacy.agentEntryWritten': {
    fr: 'Bloc ORVANE posé dans {{files}}.',
    en: 'ORVANE block written to {{files}}.',
    es: 'Bloque ORVANE escrito en {{files}}.',
  },
  'settings.privacy.agentEntryRemoved': {
    fr: 'Bloc ORVANE retiré de {{files}} ; le reste du fichier est conservé.',
    en: 'ORVANE block removed from {{files}}; the rest of the file is kept.',
    es: 'Bloque ORVANE quitado de {{files}}; el resto del archivo se conserva.',
  },
  'settings.privacy.agentEntryTrashed': {
    fr: '{{files}} ne contenait que le bloc ORVANE : placé dans la corbeille.',
    en: '{{files}} held only the ORVANE block: moved to the trash.',
    es: '{{files}} solo contenía el bloque ORVANE: movido a la papelera.',
  },
  'settings.privacy.agentEntryPartial': {
    fr: 'Réglage enregistré, mais {{files}} n’a pas pu être mis à jour (fichier modifié ailleurs ou marqueurs ORVANE abîmés). Rien n’a été écrasé.',
    en: 'Setting saved, but {{files}} could not be updated (file changed elsewhere, or damaged ORVANE markers). Nothing was overwritten.',
    es: 'Ajuste guardado, pero no se ha podido actualizar {{files}} (archivo cambiado en otra parte o marcas ORVANE dañadas). No se ha sobrescrito nada.',
  },
  'settings.privacy.mcpBridgeFailed': {
    fr: "Le réglage est enregistré, mais le pont n'a pas pu s'ouvrir. Relance ORVANE, puis réessaie.",
    en: 'The setting is saved, but the bridge could not open. Restart ORVANE, then try again.',
    es: 'El ajuste está guardado, pero el puente no se ha podido abrir. Reinicia ORVANE e inténtalo de nuevo.',
  },
} as const satisfies Texts;
