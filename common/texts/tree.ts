// The folder tree.

import type { Texts } from './lookup.ts';

/**
 * Neither text holds a placeholder, so both can be shown as they stand.
 */
export const TREE_TEXTS = {
  'tree.create.untitledNote': { fr: 'Sans titre', en: 'Untitled', es: 'Sin título' },
  'tree.ctx.rename': { fr: 'Renommer', en: 'Rename', es: 'Renombrar' },
} as const satisfies Texts;
