// The pinned partner, and the dialog that chooses one for a note.

import type { Texts } from '#contract/texts/languages.ts';

export const PARTNER_UI_TEXTS = {
  'partnerBadge.tip': {
    fr: 'Partenaire épinglé — click pour changer ou détacher',
    en: 'Pinned partner — click to change or unpin',
    es: 'Compañero fijado: haz clic para cambiarlo o soltarlo',
  },
  'partnerBadge.menuHead': {
    fr: 'Changer de partenaire',
    en: 'Change partner',
    es: 'Cambiar de compañero',
  },
  'partnerBadge.unpin': { fr: 'Détacher', en: 'Unpin', es: 'Soltar' },
  'partnerBadge.pinnedToast': {
    fr: '{{name}} épinglé',
    en: '{{name}} pinned',
    es: '{{name}} fijado',
  },
  'partnerBadge.defaultName': { fr: 'Partenaire', en: 'Partner', es: 'Compañero' },
  'partnerBadge.unpinnedToast': {
    fr: 'Partenaire détaché',
    en: 'Partner unpinned',
    es: 'Compañero soltado',
  },
  'partnerPicker.title': {
    fr: 'Choisir un partenaire IA',
    en: 'Choose an AI partner',
    es: 'Elegir un compañero de IA',
  },
  'partnerPicker.appliedTo': {
    fr: 'Sera appliqué à : « {{title}} »',
    en: 'Will be applied to “{{title}}”',
    es: 'Se aplicará a «{{title}}»',
  },
  'partnerPicker.sub': {
    fr: "{{count}} modes pour transformer l'IA en partenaire de pensée",
    en: '{{count}} modes to turn the AI into a thinking partner',
    es: '{{count}} modos para convertir la IA en compañera de pensamiento',
  },
  'partnerPicker.pinHint': {
    fr: 'Le partenaire choisi sera épinglé globalement',
    en: 'The chosen partner will be pinned globally',
    es: 'El compañero elegido quedará fijado en todas partes',
  },
  'noteReader.chrome.tip': {
    fr: 'Partenaires et firmwares',
    en: 'Partners and firmwares',
    es: 'Compañeros y firmwares',
  },
  'noteReader.chrome.title': {
    fr: 'Appliquer à cette note',
    en: 'Apply to this note',
    es: 'Aplicar a esta nota',
  },
  'notePane.partner.firmware': { fr: 'Firmware…', en: 'Firmware…', es: 'Firmware…' },
  'notePane.partner.firmwareTip': {
    fr: 'Choisir un modèle mental (firmware) à appliquer à cette note',
    en: 'Pick a mental model (firmware) to apply to this note',
    es: 'Elegir un modelo mental (firmware) que aplicar a esta nota',
  },
  'noteReader.inline.firmwareTip': {
    fr: 'Choisir un firmware pour la sélection',
    en: 'Choose a firmware for the selection',
    es: 'Elegir un firmware para la selección',
  },
} as const satisfies Texts;
