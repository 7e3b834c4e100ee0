// Why notes did not go online.

import type { Texts } from '#contract/texts/languages.ts';

export const HOSTED_ERROR_TEXTS = {
  'publishHosted.error.unavailable': {
    fr: "Service indisponible — rien n'a été publié.",
    en: 'Service unavailable — nothing was published.',
    es: 'Servicio no disponible — no se ha publicado nada.',
  },
  'publishHosted.error.updateUnsure': {
    fr: 'Service indisponible — la mise à jour n’est peut-être pas passée.',
    en: 'Service unavailable — the update may not have gone through.',
    es: 'Servicio no disponible — puede que la actualización no haya llegado.',
  },
  'publishHosted.error.updateUnsureSub': {
    fr: 'Ton site reste en ligne, peut-être dans sa version d’avant. Réessaie dans un moment.',
    en: 'Your site stays online, perhaps as it was before. Try again in a moment.',
    es: 'Tu sitio sigue en línea, quizá en su versión anterior. Inténtalo dentro de un momento.',
  },
  'publishHosted.error.stillOnline': {
    fr: 'Ce qui était en ligne y reste.',
    en: 'What was online stays online.',
    es: 'Lo que estaba en línea sigue en línea.',
  },
  'publishHosted.error.offlineSub': {
    fr: 'Vérifie ta connexion, puis réessaie.',
    en: 'Check your connection, then try again.',
    es: 'Comprueba tu conexión y vuelve a intentarlo.',
  },
  'publishHosted.error.serviceSub': {
    fr: 'Le service de publication ne répond pas. Réessaie dans un moment.',
    en: 'The publishing service is not responding. Try again in a moment.',
    es: 'El servicio de publicación no responde. Inténtalo dentro de un momento.',
  },
  'publishHosted.error.makeHere': {
    fr: 'Créer le site sur cet ordinateur',
    en: 'Make the site on this computer',
    es: 'Crear el sitio en este ordenador',
  },
  'publishHosted.error.unauthenticated': {
    fr: 'Le service n’a pas accepté ton compte — rien n’a été publié.',
    en: 'The service did not accept your account — nothing was published.',
    es: 'El servicio no ha aceptado tu cuenta — no se ha publicado nada.',
  },
  'publishHosted.error.invalidSlug': {
    fr: 'Adresse invalide : 3 à 40 caractères, minuscules, chiffres et tirets.',
    en: 'Invalid address: 3 to 40 characters, lowercase letters, digits and hyphens.',
    es: 'Dirección no válida: de 3 a 40 caracteres, minúsculas, cifras y guiones.',
  },
  'publishHosted.error.slugReserved': {
    fr: 'Cette adresse est réservée. Choisis-en une autre.',
    en: 'This address is reserved. Choose another one.',
    es: 'Esta dirección está reservada. Elige otra.',
  },
  'publishHosted.error.slugTaken': {
    fr: 'Cette adresse est déjà prise. Choisis-en une autre.',
    en: 'This address is already taken. Choose another one.',
    es: 'Esta dirección ya está ocupada. Elige otra.',
  },
  'publishHosted.error.siteDisabled': {
    fr: "Ce site a été retiré par la modération — rien n'a été publié.",
    en: 'This site was taken down by moderation — nothing was published.',
    es: 'La moderación ha retirado este sitio — no se ha publicado nada.',
  },
  'publishHosted.error.tooLarge': {
    fr: "Site trop volumineux (50 Mo ou 2 000 fichiers au plus) — rien n'a été publié.",
    en: 'Site too large (50 MB or 2,000 files at most) — nothing was published.',
    es: 'Sitio demasiado grande (50 MB o 2000 archivos como máximo) — no se ha publicado nada.',
  },
  'publishHosted.error.tooLargeBytes': {
    fr: "Site trop volumineux (50 Mo au plus) — rien n'a été publié.",
    en: 'Site too large (50 MB at most) — nothing was published.',
    es: 'Sitio demasiado grande (50 MB como máximo) — no se ha publicado nada.',
  },
  'publishHosted.error.tooLargeFiles': {
    fr: "Trop de fichiers (2 000 au plus) — rien n'a été publié.",
    en: 'Too many files (2,000 at most) — nothing was published.',
    es: 'Demasiados archivos (2000 como máximo) — no se ha publicado nada.',
  },
  'publishHosted.error.unsupportedType': {
    fr: "Type de fichier refusé : {{path}} — rien n'a été publié.",
    en: 'File type refused: {{path}} — nothing was published.',
    es: 'Tipo de archivo rechazado: {{path}} — no se ha publicado nada.',
  },
  'publishHosted.error.unsupportedTypeBare': {
    fr: "Un type de fichier est refusé — rien n'a été publié.",
    en: 'A file type was refused — nothing was published.',
    es: 'Se ha rechazado un tipo de archivo — no se ha publicado nada.',
  },
  'publishHosted.error.quotaSites': {
    fr: 'Nombre maximal de sites atteint — dépublie un site pour en publier un autre.',
    en: 'Maximum number of sites reached — unpublish a site to publish another.',
    es: 'Has alcanzado el número máximo de sitios — retira uno para publicar otro.',
  },
  'publishHosted.error.quotaDeploys': {
    fr: "Trop de mises en ligne aujourd'hui — réessaie demain.",
    en: 'Too many publications today — try again tomorrow.',
    es: 'Demasiadas publicaciones hoy — inténtalo mañana.',
  },
  'publishHosted.error.rateLimited': {
    fr: 'Trop de demandes — réessaie dans quelques minutes.',
    en: 'Too many requests — try again in a few minutes.',
    es: 'Demasiadas solicitudes — inténtalo dentro de unos minutos.',
  },
  'publishHosted.error.nothing': {
    fr: 'Rien à publier : aucune note éligible, ou toutes exclues.',
    en: 'Nothing to publish: no eligible note, or all were excluded.',
    es: 'Nada que publicar: ninguna nota apta, o todas excluidas.',
  },
  'publishHosted.error.emptyFolder': {
    fr: 'Ce dossier ne contient aucune note.',
    en: 'This folder contains no note.',
    es: 'Esta carpeta no contiene ninguna nota.',
  },
  'publishHosted.error.blocked': {
    fr: "Publication bloquée par le contrôle anti-fuite — rien n'a été publié.",
    en: 'Publication blocked by the leak check — nothing was published.',
    es: 'Publicación bloqueada por el control de fugas — no se ha publicado nada.',
  },
  'publishHosted.error.invalidResponse': {
    fr: "Réponse inattendue du service — rien n'a été ouvert ni copié.",
    en: 'Unexpected response from the service — nothing was opened or copied.',
    es: 'Respuesta inesperada del servicio — no se ha abierto ni copiado nada.',
  },
  'publishHosted.error.unknown': {
    fr: "La publication a échoué — rien n'a été publié.",
    en: 'Publishing failed — nothing was published.',
    es: 'La publicación ha fallado — no se ha publicado nada.',
  },
} as const satisfies Texts;
