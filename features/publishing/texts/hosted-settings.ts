// Settings: the sites that are online.

import type { Texts } from '#contract/texts/languages.ts';
import { SITES_DOMAIN } from '../common/site-slug.ts';

export const HOSTED_SETTINGS_TEXTS = {
  'publishHosted.settings.intro': {
    fr: `Publie une note, un dossier ou une sélection en un clic : clic droit dans l'arborescence › Publier, ou le menu ⋯ en haut d'une note. Le site est servi sur une adresse en .${SITES_DOMAIN}.`,
    en: `Publish a note, a folder or a selection in one click: right-click in the tree › Publish, or the ⋯ menu at the top of a note. The site is served at a .${SITES_DOMAIN} address.`,
    es: `Publica una nota, una carpeta o una selección con un clic: clic derecho en el árbol › Publicar, o el menú ⋯ en lo alto de una nota. El sitio se sirve en una dirección .${SITES_DOMAIN}.`,
  },
  'publishHosted.settings.mine': {
    fr: 'Mes publications',
    en: 'My publications',
    es: 'Mis publicaciones',
  },
  'publishHosted.settings.empty': {
    fr: "Rien n'est publié pour l'instant.",
    en: 'Nothing is published yet.',
    es: 'Todavía no hay nada publicado.',
  },
  'publishHosted.settings.listUnavailable': {
    fr: 'Liste indisponible pour le moment.',
    en: 'List unavailable for now.',
    es: 'Lista no disponible por ahora.',
  },
  'publishHosted.settings.unreachable': {
    fr: 'Service injoignable : état enregistré sur cet ordinateur',
    en: 'Service unreachable: state saved on this computer',
    es: 'Servicio inaccesible: estado guardado en este ordenador',
  },
  'publishHosted.settings.usage': {
    fr: "{{sites}} site(s) sur {{maxSites}} · {{deploys}} mise(s) en ligne aujourd'hui sur {{maxDeploys}}",
    en: '{{sites}} site(s) of {{maxSites}} · {{deploys}} publication(s) today of {{maxDeploys}}',
    es: '{{sites}} sitio(s) de {{maxSites}} · {{deploys}} publicación(es) hoy de {{maxDeploys}}',
  },
  'publishHosted.settings.usageUnlimited': {
    fr: "{{sites}} site(s) · {{deploys}} mise(s) en ligne aujourd'hui · illimité",
    en: '{{sites}} site(s) · {{deploys}} publication(s) today · unlimited',
    es: '{{sites}} sitio(s) · {{deploys}} publicación(es) hoy · sin límite',
  },
  'publishHosted.settings.status.live': { fr: 'En ligne', en: 'Live', es: 'En línea' },
  'publishHosted.settings.status.disabled': {
    fr: 'Retiré par la modération',
    en: 'Taken down by moderation',
    es: 'Retirado por la moderación',
  },
  'publishHosted.settings.status.missing': {
    fr: 'Introuvable sur le service',
    en: 'Not found on the service',
    es: 'No se encuentra en el servicio',
  },
  'publishHosted.settings.status.unknown': {
    fr: 'Injoignable',
    en: 'Unreachable',
    es: 'Inaccesible',
  },
  'publishHosted.settings.publishedAt': {
    fr: 'publié le {{date}}',
    en: 'published {{date}}',
    es: 'publicado el {{date}}',
  },
  'publishHosted.settings.notesOne': { fr: '1 note', en: '1 note', es: '1 nota' },
  'publishHosted.settings.notesMany': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
  'publishHosted.settings.excludedOne': { fr: '1 exclue', en: '1 excluded', es: '1 excluida' },
  'publishHosted.settings.excludedMany': {
    fr: '{{n}} exclues',
    en: '{{n}} excluded',
    es: '{{n}} excluidas',
  },
  'publishHosted.settings.selection': {
    fr: 'Sélection de {{n}} notes',
    en: 'Selection of {{n}} notes',
    es: 'Selección de {{n}} notas',
  },
  'publishHosted.settings.update': { fr: 'Mettre à jour', en: 'Update', es: 'Actualizar' },
  'publishHosted.settings.copy': { fr: 'Copier le lien', en: 'Copy link', es: 'Copiar el enlace' },
  'publishHosted.settings.open': { fr: 'Ouvrir', en: 'Open', es: 'Abrir' },
  'publishHosted.settings.unpublish': { fr: 'Dépublier', en: 'Unpublish', es: 'Retirar' },
  'publishHosted.settings.report': {
    fr: 'Dernière publication',
    en: 'Last publication',
    es: 'Última publicación',
  },
  'publishHosted.settings.reportNone': {
    fr: "Aucune publication pour l'instant.",
    en: 'No publication yet.',
    es: 'Ninguna publicación por ahora.',
  },
  'publishHosted.report.address': { fr: 'Adresse', en: 'Address', es: 'Dirección' },
  'publishHosted.report.date': { fr: 'Date', en: 'Date', es: 'Fecha' },
  'publishHosted.report.published': {
    fr: 'Notes publiées',
    en: 'Published notes',
    es: 'Notas publicadas',
  },
  'publishHosted.report.excluded': {
    fr: 'Notes exclues',
    en: 'Excluded notes',
    es: 'Notas excluidas',
  },
} as const satisfies Texts;
