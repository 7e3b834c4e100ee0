// The history of changes to the vault, and taking them back.

import type { Texts } from './lookup.ts';

/**
 * The limits in `registry.retention` are placeholders, so new limits need no new wording;
 * `{{max}}` counts the user's actions and `{{systemMax}}` those of the system, each on its own.
 * `registry.undo` is the command on an entry, while `registry.action.undo` labels an entry that is
 * itself an undo. `registry.action.renamed` speaks of a move, which suits a changed name and a
 * changed folder alike. `registry.conflict` promises that nothing was overwritten, so it fits only
 * a refusal that left the note as it was; `registry.unavailable` makes no such promise and just
 * asks for another try.
 */
export const REGISTRY_TEXTS = {
  'registry.filter': { fr: 'Afficher', en: 'Show', es: 'Mostrar' },
  'registry.view.thought': { fr: 'Ma pensée', en: 'My thinking', es: 'Mi pensamiento' },
  'registry.view.resource': { fr: 'Ressources', en: 'Resources', es: 'Recursos' },
  'registry.view.ai': { fr: 'IA', en: 'AI', es: 'IA' },
  'registry.view.all': { fr: 'Tout', en: 'All', es: 'Todo' },
  'registry.history': { fr: 'Historique', en: 'History', es: 'Historial' },
  'registry.close': { fr: 'Fermer', en: 'Close', es: 'Cerrar' },
  'registry.retention': {
    fr: 'Orvane conserve jusqu’à {{days}} jours d’actions : {{max}} actions utilisateur et {{systemMax}} actions système au plus, selon la taille des sauvegardes.',
    en: 'Orvane keeps up to {{days}} days of actions: at most {{max}} of yours and {{systemMax}} of the system, depending on the size of the backups.',
    es: 'Orvane conserva hasta {{days}} días de acciones: como máximo {{max}} tuyas y {{systemMax}} del sistema, según el tamaño de las copias.',
  },
  'registry.includeSystem': {
    fr: 'Inclure les actions système',
    en: 'Include system actions',
    es: 'Incluir las acciones del sistema',
  },
  'registry.undo': { fr: 'Annuler', en: 'Undo', es: 'Deshacer' },
  'registry.confirmUndo': {
    fr: 'Annuler cette action ? La version précédente sera restaurée.',
    en: 'Undo this action? The previous version will be restored.',
    es: '¿Deshacer esta acción? Se restaurará la versión anterior.',
  },
  'registry.undone': { fr: 'Action annulée.', en: 'Action undone.', es: 'Acción deshecha.' },
  'registry.conflict': {
    fr: 'La note a changé depuis cette action. Rien n’a été écrasé.',
    en: 'The note has changed since this action. Nothing was overwritten.',
    es: 'La nota ha cambiado desde esta acción. No se ha sobrescrito nada.',
  },
  'registry.unavailable': {
    fr: 'Cette action n’a pas pu aboutir. Réessaie.',
    en: 'This action couldn’t be completed. Try again.',
    es: 'No se pudo completar esta acción. Inténtalo de nuevo.',
  },
  'registry.validated': {
    fr: 'Contribution validée : origine mixte.',
    en: 'Contribution validated: mixed origin.',
    es: 'Contribución validada: origen mixto.',
  },
  'registry.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'registry.empty': {
    fr: 'Aucune action récente.',
    en: 'No recent action.',
    es: 'Ninguna acción reciente.',
  },
  'registry.more': {
    fr: 'Afficher les précédentes ({{n}})',
    en: 'Show earlier ones ({{n}})',
    es: 'Mostrar las anteriores ({{n}})',
  },
  'registry.end': {
    fr: 'Fin de l’historique conservé.',
    en: 'End of the kept history.',
    es: 'Fin del historial conservado.',
  },
  'registry.action.created': { fr: 'Création', en: 'Created', es: 'Creación' },
  'registry.action.modified': { fr: 'Modification', en: 'Changed', es: 'Modificación' },
  'registry.action.renamed': { fr: 'Déplacement', en: 'Moved', es: 'Traslado' },
  'registry.action.deleted': { fr: 'Suppression', en: 'Deleted', es: 'Eliminación' },
  'registry.action.validated': { fr: 'Validation', en: 'Validated', es: 'Validación' },
  'registry.action.undo': { fr: 'Annulation', en: 'Undone', es: 'Anulación' },
  'registry.action.maintenance': { fr: 'Maintenance', en: 'Maintenance', es: 'Mantenimiento' },
} as const satisfies Texts;
