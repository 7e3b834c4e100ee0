// Outside services that people connect: their keys, what they may read, and how that went.

import type { Texts } from '#contract/texts/languages.ts';

export const SETTINGS_CONNECTORS_TEXTS = {
  'settings.tab.connectors': { fr: 'Connecteurs', en: 'Connectors', es: 'Conectores' },
  'settings.connectors.intro': {
    fr: 'Connecte des sources externes en LECTURE SEULE — elles nourrissent les objectifs du jour, jamais un gestionnaire de tâches séparé.',
    en: "Connect external sources in READ-ONLY mode — they feed today's objectives, never a separate task manager.",
    es: 'Conecta fuentes externas en modo SOLO LECTURA: alimentan los objetivos del día, nunca un gestor de tareas aparte.',
  },
  'settings.connectors.manage': { fr: 'Gérer', en: 'Manage', es: 'Gestionar' },
  'settings.connectors.google.title': {
    fr: 'Google Calendar',
    en: 'Google Calendar',
    es: 'Google Calendar',
  },
  'settings.connectors.gmail.title': {
    fr: 'Gmail (lecture seule)',
    en: 'Gmail (read-only)',
    es: 'Gmail (solo lectura)',
  },
  'settings.connectors.gumroad.title': { fr: 'Gumroad', en: 'Gumroad', es: 'Gumroad' },
  'settings.connectors.stripe.title': { fr: 'Stripe', en: 'Stripe', es: 'Stripe' },
  'settings.connectors.instagram.title': { fr: 'Instagram', en: 'Instagram', es: 'Instagram' },
  'settings.connectors.tiktok.title': { fr: 'TikTok', en: 'TikTok', es: 'TikTok' },
  'settings.connectors.aiCosts.title': { fr: 'Coûts IA', en: 'AI Costs', es: 'Costes de IA' },
  'settings.connectors.fixedExpenses.title': {
    fr: 'Charges fixes',
    en: 'Fixed expenses',
    es: 'Gastos fijos',
  },
  'settings.connectors.eventkit.title': {
    fr: 'Reminders / Calendrier (macOS)',
    en: 'Reminders / Calendar (macOS)',
    es: 'Reminders / Calendario (macOS)',
  },
  'settings.connectors.google.notConnected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.google.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'settings.connectors.google.disconnect': {
    fr: 'Déconnecter',
    en: 'Disconnect',
    es: 'Desconectar',
  },
  'settings.connectors.gmail.notConnected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.gmail.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'settings.connectors.gmail.disconnect': {
    fr: 'Déconnecter',
    en: 'Disconnect',
    es: 'Desconectar',
  },
  'settings.connectors.gumroad.notConnected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.gumroad.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'settings.connectors.gumroad.disconnect': {
    fr: 'Déconnecter',
    en: 'Disconnect',
    es: 'Desconectar',
  },
  'settings.connectors.stripe.notConnected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.stripe.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'settings.connectors.stripe.disconnect': {
    fr: 'Déconnecter',
    en: 'Disconnect',
    es: 'Desconectar',
  },
  'settings.connectors.instagram.notConnected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.instagram.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'settings.connectors.instagram.disconnect': {
    fr: 'Déconnecter',
    en: 'Disconnect',
    es: 'Desconectar',
  },
  'settings.connectors.tiktok.notConnected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.tiktok.connect': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'settings.connectors.tiktok.disconnect': {
    fr: 'Déconnecter',
    en: 'Disconnect',
    es: 'Desconectar',
  },
  'settings.connectors.reconnect': { fr: 'Reconnecter', en: 'Reconnect', es: 'Reconectar' },
  'settings.connectors.google.connectedAs': {
    fr: 'Connecté — {{email}}',
    en: 'Connected — {{email}}',
    es: 'Conectado — {{email}}',
  },
  'settings.connectors.google.connecting': {
    fr: 'Connexion en cours… (navigateur ouvert)',
    en: 'Connecting… (browser opened)',
    es: 'Conectando… (navegador abierto)',
  },
  'settings.connectors.gmail.connectedAs': {
    fr: 'Connecté — {{email}}',
    en: 'Connected — {{email}}',
    es: 'Conectado — {{email}}',
  },
  'settings.connectors.gmail.connecting': {
    fr: 'Connexion en cours… (navigateur ouvert)',
    en: 'Connecting… (browser opened)',
    es: 'Conectando… (navegador abierto)',
  },
  'settings.connectors.google.clientIdPlaceholder': {
    fr: 'Client ID (Google Cloud Console)',
    en: 'Client ID (Google Cloud Console)',
    es: 'Client ID (Google Cloud Console)',
  },
  'settings.connectors.google.clientSecretPlaceholder': {
    fr: 'Client Secret',
    en: 'Client Secret',
    es: 'Client Secret',
  },
  'settings.connectors.google.enableRead': {
    fr: 'Utiliser mes rendez-vous du jour dans les objectifs',
    en: "Use today's events in my objectives",
    es: 'Usar mis citas del día en los objetivos',
  },
  'settings.connectors.google.error.access_denied': {
    fr: 'Autorisation refusée',
    en: 'Authorization denied',
    es: 'Autorización denegada',
  },
  'settings.connectors.google.error.already_in_progress': {
    fr: 'Une connexion est déjà en cours',
    en: 'A connection is already in progress',
    es: 'Ya hay una conexión en curso',
  },
  'settings.connectors.google.error.bad_callback': {
    fr: 'Réponse invalide de Google',
    en: 'Invalid response from Google',
    es: 'Respuesta no válida de Google',
  },
  'settings.connectors.google.error.exchange_failed': {
    fr: "Échec de l'échange de jetons",
    en: 'Token exchange failed',
    es: 'Falló el intercambio de tokens',
  },
  'settings.connectors.google.error.loopback_failed': {
    fr: "Impossible d'ouvrir le serveur local",
    en: 'Could not open the local server',
    es: 'No se pudo abrir el servidor local',
  },
  'settings.connectors.google.error.missing_client': {
    fr: 'Client ID / Secret manquant',
    en: 'Missing Client ID / Secret',
    es: 'Falta el Client ID / Secret',
  },
  'settings.connectors.google.error.timeout': {
    fr: 'Délai dépassé — réessaie',
    en: 'Timed out — try again',
    es: 'Tiempo agotado: inténtalo de nuevo',
  },
  'settings.connectors.gmail.byokNote': {
    fr: "Utilise le Client ID / Secret saisis pour Google Calendar ci-dessus (même application Google Cloud). L'autorisation demandée ne donne accès qu'aux en-têtes — expéditeur, objet, date : Google refuse le contenu des messages, même à Orvane.",
    en: 'Uses the Client ID / Secret you entered for Google Calendar above (same Google Cloud app). The scope requested only grants headers — sender, subject, date: Google refuses message contents, even to Orvane.',
    es: 'Usa el Client ID / Secret que introdujiste arriba para Google Calendar (la misma aplicación de Google Cloud). El permiso solicitado solo da acceso a las cabeceras (remitente, asunto, fecha): Google niega el contenido de los mensajes, incluso a Orvane.',
  },
  'settings.connectors.gmail.enableRead': {
    fr: 'Utiliser mes emails non lus dans les objectifs',
    en: 'Use my unread emails in daily objectives',
    es: 'Usar mis correos no leídos en los objetivos',
  },
  'settings.connectors.gmail.enableReadHint': {
    fr: "Objets et expéditeurs des 7 derniers jours uniquement, lus au moment de générer les objectifs du jour. Jamais le contenu, jamais d'écriture (pas d'envoi, pas d'archivage, pas de libellés), et rien n'est enregistré dans ton vault.",
    en: "Subjects and senders from the last 7 days only, read when today's objectives are generated. Never the contents, never any writing (no sending, no archiving, no labels), and nothing is saved to your vault.",
    es: 'Solo asuntos y remitentes de los últimos 7 días, leídos al generar los objetivos del día. Nunca el contenido, nunca se escribe nada (ni envíos, ni archivado, ni etiquetas), y nada se guarda en tu vault.',
  },
  'settings.connectors.gumroad.tokenPlaceholder': {
    fr: 'Access Token (Gumroad → Settings → Advanced)',
    en: 'Access Token (Gumroad → Settings → Advanced)',
    es: 'Access Token (Gumroad → Settings → Advanced)',
  },
  'settings.connectors.gumroad.enable': {
    fr: 'Suivre mes revenus Gumroad',
    en: 'Track my Gumroad revenue',
    es: 'Seguir mis ingresos de Gumroad',
  },
  'settings.connectors.gumroad.connected': { fr: 'Connecté', en: 'Connected', es: 'Conectado' },
  'settings.connectors.gumroad.connecting': {
    fr: 'Vérification du jeton…',
    en: 'Verifying token…',
    es: 'Verificando el token…',
  },
  'settings.connectors.gumroad.error': {
    fr: 'Jeton invalide ou requête refusée',
    en: 'Invalid token or request refused',
    es: 'Token no válido o solicitud rechazada',
  },
  'settings.connectors.stripe.dormantNote': {
    fr: "Dormant tant qu'aucune clé n'est saisie et connectée — rien ne tourne en arrière-plan.",
    en: 'Dormant until a key is entered and connected — nothing runs in the background.',
    es: 'Inactivo hasta que se introduzca y conecte una clave: nada se ejecuta en segundo plano.',
  },
  'settings.connectors.stripe.keyPlaceholder': {
    fr: 'Clé secrète (sk_live_… ou sk_test_…)',
    en: 'Secret key (sk_live_… or sk_test_…)',
    es: 'Clave secreta (sk_live_… o sk_test_…)',
  },
  'settings.connectors.stripe.enable': {
    fr: 'Suivre mes revenus Stripe',
    en: 'Track my Stripe revenue',
    es: 'Seguir mis ingresos de Stripe',
  },
  'settings.connectors.stripe.connected': { fr: 'Connecté', en: 'Connected', es: 'Conectado' },
  'settings.connectors.stripe.connecting': {
    fr: 'Vérification de la clé…',
    en: 'Verifying key…',
    es: 'Verificando la clave…',
  },
  'settings.connectors.stripe.error': {
    fr: 'Clé invalide ou requête refusée',
    en: 'Invalid key or request refused',
    es: 'Clave no válida o solicitud rechazada',
  },
  'settings.connectors.instagram.byokNote': {
    fr: "Compte professionnel requis (business ou créateur). Crée ton app Meta, ajoute « Business Login for Instagram », enregistre l'URI ci-dessous, puis colle App ID et App Secret.",
    en: 'A professional account is required (business or creator). Create your Meta app, add “Business Login for Instagram”, register the URI below, then paste App ID and App Secret.',
    es: 'Se necesita una cuenta profesional (empresa o creador). Crea tu app de Meta, añade «Business Login for Instagram», registra la URI de abajo y pega App ID y App Secret.',
  },
  'settings.connectors.instagram.docLink': {
    fr: 'Créer mon app Meta →',
    en: 'Create my Meta app →',
    es: 'Crear mi app de Meta →',
  },
  'settings.connectors.instagram.appIdPlaceholder': {
    fr: 'Instagram App ID',
    en: 'Instagram App ID',
    es: 'Instagram App ID',
  },
  'settings.connectors.instagram.appSecretPlaceholder': {
    fr: 'Instagram App Secret',
    en: 'Instagram App Secret',
    es: 'Instagram App Secret',
  },
  'settings.connectors.instagram.enable': {
    fr: 'Suivre mon audience Instagram (abonnés + portée)',
    en: 'Track my Instagram audience (followers + reach)',
    es: 'Seguir mi audiencia de Instagram (seguidores + alcance)',
  },
  'settings.connectors.instagram.connectedAs': {
    fr: 'Connecté : @{{handle}}',
    en: 'Connected: @{{handle}}',
    es: 'Conectado: @{{handle}}',
  },
  'settings.connectors.instagram.connectedUnknown': {
    fr: 'Connecté',
    en: 'Connected',
    es: 'Conectado',
  },
  'settings.connectors.instagram.expiresOn': {
    fr: "Jeton valide jusqu'au {{date}}, prolongé automatiquement.",
    en: 'Token valid until {{date}}, renewed automatically.',
    es: 'Token válido hasta el {{date}}, renovado automáticamente.',
  },
  'settings.connectors.instagram.connecting': {
    fr: 'Autorisation en cours…',
    en: 'Authorising…',
    es: 'Autorizando…',
  },
  'settings.connectors.social.readOnlyNote': {
    fr: "Lecture seule : aucun scope de publication n'est demandé.",
    en: 'Read-only: no publishing scope is requested.',
    es: 'Solo lectura: no se solicita ningún permiso de publicación.',
  },
  'settings.connectors.social.redirectHint': {
    fr: 'URI de redirection à enregistrer dans la console : {{uri}}',
    en: 'Redirect URI to register in the console: {{uri}}',
    es: 'URI de redirección que debes registrar en la consola: {{uri}}',
  },
  'settings.connectors.social.needsReconnect': {
    fr: 'Reconnexion requise — les chiffres ne sont plus à jour.',
    en: 'Reconnection required — the numbers are no longer up to date.',
    es: 'Hay que reconectar: las cifras ya no están al día.',
  },
  'settings.connectors.tiktok.byokNote': {
    fr: "Crée ton app sur TikTok for Developers, ajoute le produit « Login Kit » (desktop), enregistre l'URI ci-dessous, puis colle Client Key et Client Secret.",
    en: 'Create your app on TikTok for Developers, add the “Login Kit” product (desktop), register the URI below, then paste Client Key and Client Secret.',
    es: 'Crea tu app en TikTok for Developers, añade el producto «Login Kit» (desktop), registra la URI de abajo y pega Client Key y Client Secret.',
  },
  'settings.connectors.tiktok.docLink': {
    fr: 'Créer mon app TikTok →',
    en: 'Create my TikTok app →',
    es: 'Crear mi app de TikTok →',
  },
  'settings.connectors.tiktok.clientKeyPlaceholder': {
    fr: 'Client Key',
    en: 'Client Key',
    es: 'Client Key',
  },
  'settings.connectors.tiktok.clientSecretPlaceholder': {
    fr: 'Client Secret',
    en: 'Client Secret',
    es: 'Client Secret',
  },
  'settings.connectors.tiktok.enable': {
    fr: 'Suivre mon audience TikTok (abonnés)',
    en: 'Track my TikTok audience (followers)',
    es: 'Seguir mi audiencia de TikTok (seguidores)',
  },
  'settings.connectors.tiktok.noReachNote': {
    fr: 'TikTok ne publie aucune portée : seuls les abonnés remontent.',
    en: 'TikTok publishes no reach figure: only followers come through.',
    es: 'TikTok no publica el alcance: solo llegan los seguidores.',
  },
  'settings.connectors.tiktok.connectedAs': {
    fr: 'Connecté : {{handle}}',
    en: 'Connected: {{handle}}',
    es: 'Conectado: {{handle}}',
  },
  'settings.connectors.tiktok.connectedUnknown': {
    fr: 'Connecté',
    en: 'Connected',
    es: 'Conectado',
  },
  'settings.connectors.tiktok.connecting': {
    fr: 'Autorisation en cours…',
    en: 'Authorising…',
    es: 'Autorizando…',
  },
  'settings.connectors.oauthError.access_denied': {
    fr: 'Autorisation refusée',
    en: 'Authorisation denied',
    es: 'Autorización denegada',
  },
  'settings.connectors.oauthError.already_in_progress': {
    fr: 'Une connexion est déjà en cours',
    en: 'A connection is already in progress',
    es: 'Ya hay una conexión en curso',
  },
  'settings.connectors.oauthError.bad_callback': {
    fr: "Réponse d'autorisation invalide",
    en: 'Invalid authorisation response',
    es: 'Respuesta de autorización no válida',
  },
  'settings.connectors.oauthError.disabled': {
    fr: 'Connecteur désactivé',
    en: 'Connector disabled',
    es: 'Conector desactivado',
  },
  'settings.connectors.oauthError.exchange_failed': {
    fr: "Échec de l'échange de jetons",
    en: 'Token exchange failed',
    es: 'Falló el intercambio de tokens',
  },
  'settings.connectors.oauthError.fetch_failed': {
    fr: "L'API n'a pas répondu",
    en: 'The API did not respond',
    es: 'La API no respondió',
  },
  'settings.connectors.oauthError.long_lived_exchange_failed': {
    fr: "Impossible d'obtenir un jeton longue durée",
    en: 'Could not obtain a long-lived token',
    es: 'No se pudo obtener un token de larga duración',
  },
  'settings.connectors.oauthError.loopback_failed': {
    fr: "Impossible d'ouvrir le serveur local (port déjà pris ?)",
    en: 'Could not open the local server (port already in use?)',
    es: 'No se pudo abrir el servidor local (¿puerto ocupado?)',
  },
  'settings.connectors.oauthError.missing_client': {
    fr: "Identifiants d'app manquants",
    en: 'Missing app credentials',
    es: 'Faltan las credenciales de la app',
  },
  'settings.connectors.oauthError.no_refresh_token': {
    fr: 'Aucun jeton durable renvoyé',
    en: 'No durable token returned',
    es: 'No se devolvió ningún token duradero',
  },
  'settings.connectors.oauthError.not_connected': {
    fr: 'Non connecté',
    en: 'Not connected',
    es: 'No conectado',
  },
  'settings.connectors.oauthError.reconnect_required': {
    fr: 'Reconnexion requise',
    en: 'Reconnection required',
    es: 'Hay que reconectar',
  },
  'settings.connectors.oauthError.timeout': {
    fr: 'Délai dépassé — réessaie',
    en: 'Timed out — try again',
    es: 'Tiempo agotado: inténtalo de nuevo',
  },
  'settings.connectors.oauthError.token_exchange_failed': {
    fr: "Échec de l'échange de jetons",
    en: 'Token exchange failed',
    es: 'Falló el intercambio de tokens',
  },
  'settings.connectors.oauthError.unknown': {
    fr: 'Connexion impossible',
    en: 'Could not connect',
    es: 'No se pudo conectar',
  },
  'settings.connectors.aiCosts.localNote': {
    fr: "Métrage LOCAL automatique (deepseek, kimi, qwen, glm, gemini…) : calculé depuis les tokens déjà consommés, aucun appel réseau. Les clés Admin ci-dessous activent en plus l'usage HORS Orvane pour Anthropic et OpenAI (le métrage local s'efface alors pour ces deux-là, pas de double compte).",
    en: 'Automatic LOCAL metering (deepseek, kimi, qwen, glm, gemini…): computed from tokens already used, no network call. The Admin keys below additionally enable usage OUTSIDE Orvane for Anthropic and OpenAI (local metering then steps aside for those two — no double count).',
    es: 'Medición LOCAL automática (deepseek, kimi, qwen, glm, gemini…): se calcula con los tokens ya consumidos, sin llamadas de red. Las claves Admin de abajo añaden el uso FUERA de Orvane para Anthropic y OpenAI (la medición local se aparta entonces para estos dos: nada se cuenta dos veces).',
  },
  'settings.connectors.aiCosts.anthropicPlaceholder': {
    fr: 'Clé Admin Anthropic (sk-ant-admin…) — optionnel',
    en: 'Anthropic Admin key (sk-ant-admin…) — optional',
    es: 'Clave Admin de Anthropic (sk-ant-admin…) — opcional',
  },
  'settings.connectors.aiCosts.openaiPlaceholder': {
    fr: 'Clé Admin OpenAI — optionnel',
    en: 'OpenAI Admin key — optional',
    es: 'Clave Admin de OpenAI — opcional',
  },
  'settings.connectors.aiCosts.localMetering': {
    fr: 'Compter le coût des appels faits depuis Orvane',
    en: 'Count the cost of calls made from Orvane',
    es: 'Contar el coste de las llamadas hechas desde Orvane',
  },
  'settings.connectors.aiCosts.enable': {
    fr: 'Suivre les coûts IA',
    en: 'Track AI costs',
    es: 'Seguir los costes de IA',
  },
  'settings.connectors.aiCosts.refreshNow': {
    fr: 'Rafraîchir maintenant',
    en: 'Refresh now',
    es: 'Actualizar ahora',
  },
  'settings.connectors.aiCosts.enabledStatus': { fr: 'Activé', en: 'Enabled', es: 'Activado' },
  'settings.connectors.aiCosts.disabledStatus': {
    fr: 'Désactivé',
    en: 'Disabled',
    es: 'Desactivado',
  },
  'settings.connectors.aiCosts.refreshOk': { fr: '✓ à jour', en: '✓ up to date', es: '✓ al día' },
  'settings.connectors.aiCosts.refreshFailed': {
    fr: '✗ échec du rafraîchissement',
    en: '✗ refresh failed',
    es: '✗ falló la actualización',
  },
  'settings.connectors.fixedExpenses.intro': {
    fr: 'Saisies une fois, sommées automatiquement à chaque rafraîchissement.',
    en: 'Entered once, automatically summed on every refresh.',
    es: 'Se introducen una vez y se suman automáticamente en cada actualización.',
  },
  'settings.connectors.fixedExpenses.add': {
    fr: '+ Ajouter une charge',
    en: '+ Add an expense',
    es: '+ Añadir un gasto',
  },
  'settings.connectors.fixedExpenses.labelPlaceholder': {
    fr: 'Loyer, SaaS, hébergement…',
    en: 'Rent, SaaS, hosting…',
    es: 'Alquiler, SaaS, alojamiento…',
  },
  'settings.connectors.fixedExpenses.amount': {
    fr: 'Montant par mois',
    en: 'Amount per month',
    es: 'Importe al mes',
  },
  'settings.connectors.fixedExpenses.remove': {
    fr: 'Supprimer cette charge',
    en: 'Remove this expense',
    es: 'Eliminar este gasto',
  },
  'settings.connectors.fixedExpenses.total': {
    fr: 'Total : {{total}} / mois',
    en: 'Total: {{total}} / month',
    es: 'Total: {{total}} / mes',
  },
  'settings.connectors.eventkit.macOnly': {
    fr: 'macOS uniquement — indisponible sur cette plateforme.',
    en: 'macOS only — unavailable on this platform.',
    es: 'Solo macOS: no disponible en esta plataforma.',
  },
  'settings.connectors.eventkit.enableRead': {
    fr: 'Utiliser mes tâches et rendez-vous macOS dans les objectifs',
    en: 'Use my macOS tasks and events in my objectives',
    es: 'Usar mis tareas y citas de macOS en los objetivos',
  },
  'settings.connectors.eventkit.enableWrite': {
    fr: 'Autoriser Orvane à modifier mes rappels',
    en: 'Let Orvane change my reminders',
    es: 'Permitir que Orvane modifique mis recordatorios',
  },
  'settings.connectors.eventkit.enableWriteHint': {
    fr: 'Uniquement depuis le rituel matinal, sur une tâche que tu reportes depuis au moins 3 jours, et seulement après ton clic : cocher fait, ou reporter à demain. Jamais de création ni de suppression.',
    en: "Only from the morning ritual, only on a task you've deferred for at least 3 days, and only after you click: check it off, or move it to tomorrow. Never creates or deletes anything.",
    es: 'Solo desde el ritual matinal, en una tarea que llevas aplazando al menos 3 días, y solo tras tu clic: marcarla como hecha o pasarla a mañana. Nunca crea ni elimina nada.',
  },
  'settings.connectors.eventkit.testAccess': {
    fr: "Tester l'accès",
    en: 'Test access',
    es: 'Probar el acceso',
  },
  'settings.connectors.eventkit.enabledStatus': { fr: 'Activé', en: 'Enabled', es: 'Activado' },
  'settings.connectors.eventkit.disabledStatus': {
    fr: 'Désactivé',
    en: 'Disabled',
    es: 'Desactivado',
  },
  'settings.connectors.eventkit.activate': { fr: 'Activer', en: 'Turn on', es: 'Activar' },
  'settings.connectors.eventkit.testOk': {
    fr: '✓ accès OK — {{count}} tâche(s) en retard',
    en: '✓ access OK — {{count}} overdue task(s)',
    es: '✓ acceso correcto — {{count}} tarea(s) con retraso',
  },
  'settings.connectors.eventkit.permissionDenied': {
    fr: '✗ accès refusé — Réglages Système → Confidentialité → Automatisation',
    en: '✗ access denied — System Settings → Privacy → Automation',
    es: '✗ acceso denegado — Ajustes del Sistema → Privacidad → Automatización',
  },
  'settings.connectors.eventkit.testFailed': {
    fr: '✗ échec du test',
    en: '✗ test failed',
    es: '✗ falló la prueba',
  },
} as const satisfies Texts;
