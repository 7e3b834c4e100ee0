// The menus and the tray icon that the system shows.

import type { Texts } from '#contract/texts/languages.ts';

export const MENU_TEXTS = {
  'menu.open': { fr: 'Menu', en: 'Menu', es: 'Menú' },
  'menu.askKivo': { fr: 'Parler à Kivo', en: 'Talk to Kivo', es: 'Hablar con Kivo' },
  'menu.addDocument': {
    fr: 'Ajouter un document',
    en: 'Add a document',
    es: 'Añadir un documento',
  },
  'dashgrid.quick.newNote': { fr: 'Nouvelle note', en: 'New note', es: 'Nueva nota' },
  'rail.settings.label': { fr: 'Réglages', en: 'Settings', es: 'Ajustes' },
  'editMenu.cut': { fr: 'Couper', en: 'Cut', es: 'Cortar' },
  'editMenu.copy': { fr: 'Copier', en: 'Copy', es: 'Copiar' },
  'editMenu.paste': { fr: 'Coller', en: 'Paste', es: 'Pegar' },
  'editMenu.spelling': { fr: 'Orthographe…', en: 'Spelling…', es: 'Ortografía…' },
  'editMenu.addToDictionary': {
    fr: 'Ajouter au dictionnaire',
    en: 'Add to dictionary',
    es: 'Añadir al diccionario',
  },
  'editMenu.noSuggestions': {
    fr: 'Aucune suggestion',
    en: 'No suggestions',
    es: 'Sin sugerencias',
  },
  'tray.open': { fr: 'Ouvrir Orvane', en: 'Open Orvane', es: 'Abrir Orvane' },
  'tray.quit': { fr: 'Quitter', en: 'Quit', es: 'Salir' },
  'tray.status': {
    fr: 'Orvane tourne en arrière-plan',
    en: 'Orvane is running in the background',
    es: 'Orvane se ejecuta en segundo plano',
  },
} as const satisfies Texts;
