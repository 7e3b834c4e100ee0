// What the window can do at a word: the rows that the command bar offers wherever one is. An action
// joins the list when what it opens exists.

import type { FRAME_ICONS, UiIcon } from '#base/common/icons.ts';
import type { UiContext } from './ui-context.ts';

/** Answered by whoever put the window together. */
export interface PalettePorts {
  showSettings(): unknown;
  showDashboard(): unknown;
  openMap(): unknown;
  openModeSwitcher(): unknown;
  toggleFolderTree(): unknown;
  toggleLayout(): unknown;
  toggleForce(): unknown;
  toggleHeatmap(): unknown;
  resetView(): unknown;
  showShortcuts(): unknown;
  navBack(): unknown;
  navForward(): unknown;
  showVaultSwitcher(): unknown;
  hasSelection(): boolean;
  clearSelection(): unknown;
  regenerateMoc(): unknown;
  sendFeedback(): unknown;
  showChangelog(): unknown;
}

export interface PaletteAction {
  id: `a:${string}`;
  titleKey: string;
  category: string;
  icon: UiIcon | keyof typeof FRAME_ICONS;
  /** In three languages. */
  keywords: string;
  run(ports: PalettePorts): unknown;
  /** Defaults to always. */
  isAvailable?(ports: PalettePorts, context: UiContext | null): boolean;
}

/** In a hub the scene would change unseen. */
const showsScene: PaletteAction['isAvailable'] = (_ports, context) => context?.shell !== 'hub';
const hasSelection: PaletteAction['isAvailable'] = (ports) => ports.hasSelection();

export const PALETTE_ACTIONS: readonly PaletteAction[] = [
  {
    id: 'a:settings',
    titleKey: 'cmdk.settings.title',
    category: 'Fréquents',
    icon: 'settings',
    keywords: 'settings préférences config api keys',
    run: (ports) => ports.showSettings(),
  },
  {
    id: 'a:dashboard',
    titleKey: 'cmdk.dashboard.title',
    category: 'Vue',
    icon: 'dashboard',
    keywords:
      'dashboard metrics stats vault analytics cockpit orvane health miroir flags diagnostic notebooks decks streak xp brain',
    run: (ports) => ports.showDashboard(),
  },
  {
    id: 'a:mode',
    titleKey: 'cmdk.mode.title',
    category: 'Vue',
    icon: 'layers',
    keywords: 'mode interface explore hub map switch preset layout',
    run: (ports) => ports.openModeSwitcher(),
  },
  {
    id: 'a:foldertree',
    titleKey: 'cmdk.foldertree.title',
    category: 'Vue',
    icon: 'folder',
    keywords: 'folder tree sidebar dossiers arborescence univers list nav navigation',
    run: (ports) => ports.toggleFolderTree(),
  },
  {
    id: 'a:planetary',
    titleKey: 'cmdk.planetary.title',
    category: 'Vue',
    icon: 'planet',
    keywords: 'planetary structured spheres',
    run: (ports) => ports.toggleLayout(),
    isAvailable: showsScene,
  },
  {
    id: 'a:force',
    titleKey: 'cmdk.force.title',
    category: 'Vue',
    icon: 'galaxy',
    keywords: 'force free libre layout disposition disposición graphe graph',
    run: (ports) => ports.toggleForce(),
    isAvailable: showsScene,
  },
  {
    id: 'a:terrain',
    titleKey: 'cmdk.terrain.title',
    category: 'Vue',
    icon: 'flame',
    keywords: 'terrain heat heatmap chaleur calor relief activité activity actividad',
    run: (ports) => ports.toggleHeatmap(),
    isAvailable: showsScene,
  },
  {
    id: 'a:reset',
    titleKey: 'cmdk.reset.title',
    category: 'Vue',
    icon: 'reset',
    keywords: 'reset camera home center',
    run: (ports) => ports.resetView(),
    isAvailable: showsScene,
  },
  {
    id: 'a:shortcuts',
    titleKey: 'cmdk.shortcuts.title',
    category: 'Système',
    icon: 'question',
    keywords: 'raccourcis clavier shortcuts keyboard keys touches aide help atajos',
    run: (ports) => ports.showShortcuts(),
  },
  {
    id: 'a:feedback',
    titleKey: 'cmdk.feedback.title',
    category: 'Système',
    icon: 'chat',
    keywords: 'feedback retour bug idée idea error comentario report signaler contact support',
    run: (ports) => ports.sendFeedback(),
  },
  {
    id: 'a:changelog',
    titleKey: 'cmdk.changelog.title',
    category: 'Système',
    icon: 'news',
    keywords: 'changelog release notes version mise à jour update nouveautés novedades',
    run: (ports) => ports.showChangelog(),
  },
  {
    id: 'a:nav-back',
    titleKey: 'cmdk.navBack.title',
    category: 'Vue',
    icon: 'back',
    keywords: 'précédent retour back history historique atrás',
    run: (ports) => ports.navBack(),
  },
  {
    id: 'a:nav-forward',
    titleKey: 'cmdk.navForward.title',
    category: 'Vue',
    icon: 'chevron',
    keywords: 'suivant forward avancer history historique adelante',
    run: (ports) => ports.navForward(),
  },
  {
    id: 'a:vaultswitch',
    titleKey: 'cmdk.vaultswitch.title',
    category: 'Système',
    icon: 'files',
    keywords:
      'switch vault vaults univers changer gérer manage récents recent ouvrir créer primaire primary dossier folder coffre',
    run: (ports) => ports.showVaultSwitcher(),
  },
  {
    id: 'a:map',
    titleKey: 'actions.map.open.title',
    category: 'Vue',
    icon: 'planet',
    keywords:
      'carte map mapa armillaire armillary 3d explorer explore graphe graph univers universe',
    run: (ports) => ports.openMap(),
  },
  {
    id: 'a:clearsel',
    titleKey: 'cmdk.clearsel.title',
    category: 'Vue',
    icon: 'close',
    keywords: 'deselect clear unfocus selected',
    run: (ports) => ports.clearSelection(),
    isAvailable: hasSelection,
  },
  {
    id: 'a:regen-moc',
    titleKey: 'cmdk.regenMoc.title',
    category: 'Système',
    icon: 'map',
    keywords:
      'moc regenerer regenerate carte navigation sommaire dossier cluster table of contents reconstruire livre book article sections ordre lecture connexions manquantes',
    run: (ports) => ports.regenerateMoc(),
    isAvailable: hasSelection,
  },
];
