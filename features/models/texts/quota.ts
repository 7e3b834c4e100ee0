// The limits of the hosted AI, once they are reached.

import type { Texts } from '#contract/texts/languages.ts';

export const QUOTA_TEXTS = {
  'quota.network.title': {
    fr: 'Protection de l’IA offerte atteinte sur ce réseau',
    en: 'Free AI limit reached on this network',
    es: 'Límite de la IA gratuita alcanzado en esta red',
  },
  'quota.network.sub': {
    fr: 'Plusieurs appareils partagent cette limite. Réessayez après sa réinitialisation, ou utilisez votre fournisseur IA ou un modèle local.',
    en: 'Several devices share this limit. Try again after it resets, or use your own AI provider or a local model.',
    es: 'Varios dispositivos comparten este límite. Inténtalo de nuevo tras su restablecimiento, o usa tu propio proveedor de IA o un modelo local.',
  },
  'quota.daily.title': {
    fr: 'Limite IA journalière atteinte',
    en: 'Daily AI limit reached',
    es: 'Límite diario de IA alcanzado',
  },
  'quota.daily.sub': {
    fr: 'Réessaie demain, ou ajoute ta propre clé API dans les réglages.',
    en: 'Try again tomorrow, or add your own API key in the settings.',
    es: 'Inténtalo mañana o añade tu propia clave API en los ajustes.',
  },
  'quota.monthly.title': {
    fr: 'Limite IA mensuelle atteinte',
    en: 'Monthly AI limit reached',
    es: 'Límite mensual de IA alcanzado',
  },
  'quota.monthly.sub': {
    fr: 'Ton quota mensuel gratuit est épuisé. Ajoute ta propre clé API pour continuer.',
    en: 'Your free monthly quota is used up. Add your own API key to go on.',
    es: 'Tu cuota mensual gratuita se ha agotado. Añade tu propia clave API para continuar.',
  },
  'quota.global.title': {
    fr: 'Service IA momentanément saturé',
    en: 'AI service at full capacity for now',
    es: 'Servicio de IA saturado por el momento',
  },
  'quota.global.sub': {
    fr: 'La capacité globale est atteinte. Réessaie plus tard, ou ajoute ta propre clé API.',
    en: 'Its overall capacity is reached. Try again later, or add your own API key.',
    es: 'Se ha alcanzado la capacidad global. Inténtalo más tarde o añade tu propia clave API.',
  },
  'quota.generic.title': {
    fr: 'Limite IA atteinte',
    en: 'AI limit reached',
    es: 'Límite de IA alcanzado',
  },
  'quota.generic.sub': {
    fr: 'Réessaie plus tard, ou ajoute ta propre clé API dans les réglages.',
    en: 'Try again later, or add your own API key in the settings.',
    es: 'Inténtalo más tarde o añade tu propia clave API en los ajustes.',
  },
  'quota.resetAt': {
    fr: 'Crédits épuisés — réinitialisation le {{date}}.',
    en: 'Credits used up — resets on {{date}}.',
    es: 'Créditos agotados: se restablecen el {{date}}.',
  },
} as const satisfies Texts;
