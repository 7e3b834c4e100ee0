// Notes that go online with one click: menus, questions and outcomes.

import type { Texts } from '#contract/texts/languages.ts';
import { SITES_DOMAIN } from '../common/site-slug.ts';

export const HOSTED_SITE_TEXTS = {
  'publishHosted.menu.publish': { fr: 'Publier', en: 'Publish', es: 'Publicar' },
  'publishHosted.menu.publishSub': {
    fr: `Mettre cette note en ligne sur ${SITES_DOMAIN}`,
    en: `Put this note online on ${SITES_DOMAIN}`,
    es: `Poner esta nota en línea en ${SITES_DOMAIN}`,
  },
  'publishHosted.menu.copyLink': {
    fr: 'Publié · Copier le lien',
    en: 'Published · Copy link',
    es: 'Publicado · Copiar el enlace',
  },
  'publishHosted.menu.update': { fr: 'Mettre à jour', en: 'Update', es: 'Actualizar' },
  'publishHosted.menu.updateSub': {
    fr: 'Republier le site avec la version actuelle',
    en: 'Republish the site with the current version',
    es: 'Volver a publicar el sitio con la versión actual',
  },
  'publishHosted.menu.unpublish': { fr: 'Dépublier', en: 'Unpublish', es: 'Retirar' },
  'publishHosted.menu.unpublishSub': {
    fr: "Retirer le site ; l'adresse reste à toi",
    en: 'Take the site down; the address stays yours',
    es: 'Retirar el sitio; la dirección sigue siendo tuya',
  },
  'publishHosted.tree.publishNote': {
    fr: 'Publier la note…',
    en: 'Publish note…',
    es: 'Publicar la nota…',
  },
  'publishHosted.tree.publishFolder': {
    fr: 'Publier le dossier…',
    en: 'Publish folder…',
    es: 'Publicar la carpeta…',
  },
  'publishHosted.tree.publishSelection': {
    fr: 'Publier la sélection…',
    en: 'Publish selection…',
    es: 'Publicar la selección…',
  },
  'publishHosted.tree.copyLink': { fr: 'Copier le lien', en: 'Copy link', es: 'Copiar el enlace' },
  'publishHosted.tree.update': { fr: 'Mettre à jour…', en: 'Update…', es: 'Actualizar…' },
  'publishHosted.tree.unpublish': { fr: 'Dépublier…', en: 'Unpublish…', es: 'Retirar…' },
  'publishHosted.tree.live': {
    fr: 'En ligne · {{address}}',
    en: 'Live · {{address}}',
    es: 'En línea · {{address}}',
  },
  'publishHosted.address.title': {
    fr: `Adresse du site (….${SITES_DOMAIN})`,
    en: `Site address (….${SITES_DOMAIN})`,
    es: `Dirección del sitio (….${SITES_DOMAIN})`,
  },
  'publishHosted.address.placeholder': { fr: 'mon-jardin', en: 'my-garden', es: 'mi-jardin' },
  'publishHosted.address.ok': { fr: 'Continuer', en: 'Continue', es: 'Continuar' },

  'publishHosted.confirm.title': {
    fr: 'Publier sur {{domain}}',
    en: 'Publish on {{domain}}',
    es: 'Publicar en {{domain}}',
  },
  'publishHosted.confirm.message': {
    fr: 'Publier {{count}} note(s) sur {{address}} ?',
    en: 'Publish {{count}} note(s) to {{address}}?',
    es: '¿Publicar {{count}} nota(s) en {{address}}?',
  },
  'publishHosted.confirm.messageUpdate': {
    fr: 'Mettre à jour {{address}} ({{count}} note(s)) ?',
    en: 'Update {{address}} ({{count}} note(s))?',
    es: '¿Actualizar {{address}} ({{count}} nota(s))?',
  },
  'publishHosted.confirm.detailPublic': {
    fr: "Toute personne disposant de l'adresse pourra lire ces notes.",
    en: 'Anyone with the address will be able to read these notes.',
    es: 'Cualquiera que tenga la dirección podrá leer estas notas.',
  },
  'publishHosted.confirm.detailExcluded': {
    fr: '{{excluded}} note(s) exclue(s), motif privé détecté : {{list}}',
    en: '{{excluded}} note(s) excluded, private pattern detected: {{list}}',
    es: '{{excluded}} nota(s) excluida(s), contenido privado detectado: {{list}}',
  },
  'publishHosted.confirm.detailLinks': {
    fr: '{{links}} lien(s) vers des notes non publiées convertis en texte.',
    en: '{{links}} link(s) to unpublished notes turned into plain text.',
    es: '{{links}} enlace(s) a notas no publicadas convertidos en texto.',
  },
  'publishHosted.confirm.editAddress': {
    fr: "Modifier l'adresse…",
    en: 'Edit address…',
    es: 'Cambiar la dirección…',
  },
  'publishHosted.confirm.publish': { fr: 'Publier', en: 'Publish', es: 'Publicar' },
  'publishHosted.confirm.update': { fr: 'Mettre à jour', en: 'Update', es: 'Actualizar' },
  'publishHosted.unpublish.title': { fr: 'Dépublier', en: 'Unpublish', es: 'Retirar' },
  'publishHosted.unpublish.message': {
    fr: 'Dépublier {{address}} ?',
    en: 'Unpublish {{address}}?',
    es: '¿Retirar {{address}}?',
  },
  'publishHosted.unpublish.detail': {
    fr: "Le site ne répondra plus. L'adresse reste réservée à toi : tu pourras republier plus tard.",
    en: 'The site will stop responding. The address stays reserved for you: you can republish later.',
    es: 'El sitio dejará de responder. La dirección queda reservada para ti: podrás volver a publicar más tarde.',
  },
  'publishHosted.unpublish.confirm': { fr: 'Dépublier', en: 'Unpublish', es: 'Retirar' },

  'publishHosted.toast.published': {
    fr: 'Site publié — lien copié',
    en: 'Site published — link copied',
    es: 'Sitio publicado — enlace copiado',
  },
  'publishHosted.toast.updated': {
    fr: 'Site mis à jour — lien copié',
    en: 'Site updated — link copied',
    es: 'Sitio actualizado — enlace copiado',
  },
  'publishHosted.toast.excludedOne': {
    fr: '1 note exclue (motif privé)',
    en: '1 note excluded (private pattern)',
    es: '1 nota excluida (contenido privado)',
  },
  'publishHosted.toast.excludedMany': {
    fr: '{{n}} notes exclues (motif privé)',
    en: '{{n}} notes excluded (private pattern)',
    es: '{{n}} notas excluidas (contenido privado)',
  },
  'publishHosted.toast.report': { fr: 'Voir le rapport', en: 'View report', es: 'Ver el informe' },
  'publishHosted.toast.copied': { fr: 'Lien copié', en: 'Link copied', es: 'Enlace copiado' },
  'publishHosted.toast.copyFailed': {
    fr: "Le lien n'a pas pu être copié.",
    en: 'The link could not be copied.',
    es: 'No se ha podido copiar el enlace.',
  },
  'publishHosted.toast.openFailed': {
    fr: "Le site n'a pas pu être ouvert.",
    en: 'The site could not be opened.',
    es: 'No se ha podido abrir el sitio.',
  },
  'publishHosted.toast.unpublished': {
    fr: "Site dépublié — l'adresse reste à toi.",
    en: 'Site unpublished — the address stays yours.',
    es: 'Sitio retirado — la dirección sigue siendo tuya.',
  },
  'publishHosted.unpublishError.unavailable': {
    fr: 'Service indisponible — le site est toujours en ligne.',
    en: 'Service unavailable — the site is still online.',
    es: 'Servicio no disponible — el sitio sigue en línea.',
  },
  'publishHosted.unpublishError.failed': {
    fr: 'La dépublication a échoué — le site est toujours en ligne.',
    en: 'Unpublishing failed — the site is still online.',
    es: 'No se ha podido retirar — el sitio sigue en línea.',
  },

  'publishHosted.excluded.title': {
    fr: "Exclue : {{note}} — cite le titre d'une note privée « {{term}} »",
    en: 'Excluded: {{note}} — mentions the title of a private note “{{term}}”',
    es: 'Excluida: {{note}} — cita el título de una nota privada «{{term}}»',
  },
  'publishHosted.excluded.path': {
    fr: "Exclue : {{note}} — cite le chemin d'une note privée « {{term}} »",
    en: 'Excluded: {{note}} — mentions the path of a private note “{{term}}”',
    es: 'Excluida: {{note}} — cita la ruta de una nota privada «{{term}}»',
  },
  'publishHosted.excluded.passage': {
    fr: 'Exclue : {{note}} — recopie un passage de la note privée « {{term}} »',
    en: 'Excluded: {{note}} — copies a passage from the private note “{{term}}”',
    es: 'Excluida: {{note}} — copia un pasaje de la nota privada «{{term}}»',
  },
  'publishHosted.excluded.unpublished.title': {
    fr: "Exclue : {{note}} — cite le titre d'une note non publiée « {{term}} »",
    en: 'Excluded: {{note}} — mentions the title of an unpublished note “{{term}}”',
    es: 'Excluida: {{note}} — cita el título de una nota no publicada «{{term}}»',
  },
  'publishHosted.excluded.unpublished.path': {
    fr: "Exclue : {{note}} — cite le chemin d'une note non publiée « {{term}} »",
    en: 'Excluded: {{note}} — mentions the path of an unpublished note “{{term}}”',
    es: 'Excluida: {{note}} — cita la ruta de una nota no publicada «{{term}}»',
  },
  'publishHosted.excluded.unpublished.passage': {
    fr: 'Exclue : {{note}} — recopie un passage de la note non publiée « {{term}} »',
    en: 'Excluded: {{note}} — copies a passage from the unpublished note “{{term}}”',
    es: 'Excluida: {{note}} — copia un pasaje de la nota no publicada «{{term}}»',
  },
  'publishHosted.excluded.reason': {
    fr: 'Exclue : {{note}} — {{reason}}',
    en: 'Excluded: {{note}} — {{reason}}',
    es: 'Excluida: {{note}} — {{reason}}',
  },
  'publishHosted.excluded.more': { fr: '+{{n}}', en: '+{{n}}', es: '+{{n}}' },
} as const satisfies Texts;
