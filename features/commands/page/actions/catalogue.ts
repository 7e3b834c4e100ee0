// All that a user can ask the application to do. The order counts: it is that of every list, and
// decides between actions that fit a request alike.

import {
  type AppAction,
  actionSurfaces,
  hasPort,
  isRunnableAction,
  type RunnableAction,
} from './action.ts';
import { plainAction } from './plain-action.ts';
import type { ActionPorts } from './ports.ts';
import { TOOL_ACTIONS } from './tool-actions.ts';
import { WINDOW_ACTIONS } from './window-actions.ts';
import {
  ingestLink,
  mapFolder,
  moveNote,
  openNote,
  openSettings,
  renameNote,
  startRevision,
  takeQuiz,
  trashNote,
  visualize,
} from './with-params.ts';

const ASKED = actionSurfaces({ kivo: true, voice: true });

export const APP_ACTIONS: readonly AppAction[] = Object.freeze(
  [
    plainAction({
      id: 'revision.open',
      titleKey: 'cmdk.flashcards.title',
      keywords: 'flashcards review srs spaced repetition cards flash deck',
      cmdk: {
        id: 'a:flashcards',
        category: 'Fréquents',
        icon: 'cards',
        words:
          'réviser révision cartes repasar repaso tarjetas apprendre learn aprender quiz qcm mcq questions cuestionario preguntas',
      },
      legacyKivoTool: 'open_panel:flashcards',
      needs: ['openRevision', 'showFlashcards'],
    }),
    startRevision,
    takeQuiz,
    plainAction({
      id: 'tensions.open',
      titleKey: 'cmdk.tensions.title',
      keywords:
        'tensions tension contradiction conflit conflits contradictions paire pairs résoudre resolve fusion fusionner merge reconcile réconcilier vault scanner',
      cmdk: {
        id: 'a:tensions',
        category: 'Fréquents',
        icon: 'bolt',
        words: 'contradicción contradicciones conflicto',
      },
      legacyKivoTool: 'open_panel:tensions',
      needs: ['showTensions'],
    }),
    plainAction({
      id: 'library.open',
      titleKey: 'cmdk.bibliotheque.title',
      keywords:
        'bibliotheque bibliothèque corpus sources livres books author auteur mental models lens projets connexions tensions graphe knowledge brain',
      cmdk: { id: 'a:bibliotheque', category: 'Fréquents', icon: 'brain' },
      legacyKivoTool: 'open_panel:library',
      needs: ['openLibrary', 'showBibliotheque'],
    }),
    plainAction({
      id: 'map.open',
      titleKey: 'actions.map.open.title',
      surfaces: actionSurfaces({ cmdk: true, kivo: true, mcp: true, voice: true }),
      keywords:
        'carte map mapa armillaire armillary 3d explorer explore graphe graph univers universe',
      cmdk: {
        id: 'a:map',
        category: 'Vue',
        icon: 'planet',
        words:
          'vue view vista universo grafo constellation galaxie galaxy galaxia étoiles stars estrellas planètes planets planetas',
      },
      legacyKivoTool: 'open_graph',
      needs: ['openMap'],
    }),
    openNote,
    visualize,
    plainAction({
      id: 'document.add',
      titleKey: 'menu.addDocument',
      keywords: 'ajouter document add añadir documento importer import joindre attach adjuntar',
      cmdk: {
        id: 'a:add-document',
        category: 'Capture',
        icon: 'doc',
        words: 'pdf word docx epub fichier file archivo',
      },
      needs: ['addDocument'],
      done: 'picker',
    }),
    openSettings,
    trashNote,
    plainAction({
      id: 'assistants.open',
      titleKey: 'cmdk.assistants.title',
      caps: ['chat', 'vault'],
      keywords:
        'assistants ia ai claude cursor connecter connect conectar mcp agents externes external propositions',
      cmdk: {
        id: 'a:assistants',
        category: 'Cognition',
        icon: 'chip',
        words: 'asistentes brancher plug externos',
      },
      legacyKivoTool: 'open_panel:process',
      needs: ['showAssistants'],
    }),
    plainAction({
      id: 'resurface.open',
      titleKey: 'cmdk.resurface.title',
      keywords:
        'daily resurface dr matin morning ritual cartes cards 5 swipe past tension srs blindspot connexion rituel quotidien jour',
      cmdk: { id: 'a:resurface', category: 'Fréquents', icon: 'sunrise' },
      legacyKivoTool: 'open_panel:resurface',
      needs: ['showResurface'],
    }),
    plainAction({
      id: 'history.open',
      titleKey: 'actions.history.open.title',
      surfaces: ASKED,
      keywords:
        'historique history historial ecritures écritures annuler annule undo deshacer restaurer restore modifications changes versions revenir reviens arriere revert',
      needs: ['showWriteHistory'],
    }),
    renameNote,
    moveNote,
    plainAction({
      id: 'map.focus',
      titleKey: 'actions.map.focus.title',
      surfaces: ASKED,
      keywords: 'focus enfoque reperes repères anchors hubs',
      needs: ['toggleMapFocus'],
      done: 'mapFocus',
    }),
    mapFolder,
    ingestLink,
    ...WINDOW_ACTIONS,
    ...TOOL_ACTIONS,
  ].map((action) => Object.freeze(action)),
);

/** The rows of the command bar, in their order. */
export const PALETTE_ORDER: readonly string[] = [
  'a:resurface',
  'a:bibliotheque',
  'a:tensions',
  'a:flashcards',
  'a:settings',
  'a:askkivo',
  'a:review',
  'a:assistants',
  'a:weave-links',
  'a:firmware',
  'a:inboxtriage',
  'a:reorg',
  'a:feedback',
  'a:dashboard',
  'a:wrapped',
  'a:mode',
  'a:filters',
  'a:foldertree',
  'a:planetary',
  'a:reset',
  'a:regen-obj',
  'a:tour',
  'a:tourfull',
  'a:changelog',
  'a:shortcuts',
  'a:nav-back',
  'a:nav-forward',
  'a:vaultswitch',
  'a:revision-start',
  'a:map',
  'a:add-document',
  'a:clearsel',
  'a:regen-moc',
];

/** What opens the panels that Kivo's older tool names. */
export const PANEL_ACTION_IDS: Readonly<Record<string, string>> = {
  process: 'assistants.open',
  tensions: 'tensions.open',
  flashcards: 'revision.open',
  library: 'library.open',
  resurface: 'resurface.open',
  ingest: 'ingest.link',
  settings: 'settings.open',
};

const byId = new Map(APP_ACTIONS.map((action) => [action.id, action]));
let passing: readonly AppAction[] = [];

/** Takes the place of those before: actions that come and go, such as the tools of connected servers. */
export function setPassingActions(actions: readonly AppAction[]): void {
  passing = actions;
}

export function knownActions(): readonly AppAction[] {
  return [...APP_ACTIONS, ...passing];
}

export function findAction(id: unknown): AppAction | null {
  if (typeof id !== 'string') return null;
  const wanted = id.trim();
  return byId.get(wanted) ?? passing.find((action) => action.id === wanted) ?? null;
}

/** What the command bar offers; without ports, what it offers whatever the window shows. */
export function paletteActions(ports?: ActionPorts): RunnableAction[] {
  const rank = ({ cmdk }: RunnableAction) => PALETTE_ORDER.indexOf(cmdk?.id ?? '');
  return APP_ACTIONS.filter(isRunnableAction)
    .filter((action) => action.surfaces.cmdk && rank(action) >= 0)
    .filter((action) => !ports || hasPort(action, ports))
    .filter(({ available }) => !available || (ports !== undefined && available(ports)))
    .sort((a, b) => rank(a) - rank(b));
}
