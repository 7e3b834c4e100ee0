// What Kivo does with tools of its own: found like any action, and run by the tool.

import { actionSurfaces, type ToolAction } from './action.ts';
import { toolParamsSchema } from './params.ts';

export const TOOL_ACTIONS: readonly ToolAction[] = [
  toolAction(
    'note.create',
    'propose_note',
    'create',
    'E1',
    ['create'],
    'créer create crear note nota nouvelle new nueva écrire write rédiger',
  ),
  toolAction(
    'note.edit',
    'propose_edit',
    'modify',
    'E2',
    ['vault', 'create'],
    'modifier edit editar reformuler rephrase corriger correct ajouter add traduire translate réécrire rewrite passage',
  ),
  toolAction(
    'links.add',
    'propose_links',
    'modify',
    'E2',
    ['create'],
    'lier link enlazar relier connecter connect liens links wikilinks',
  ),
  toolAction(
    'tension.note',
    'propose_tension_note',
    'create',
    'E2',
    ['create'],
    'réconcilier reconcile reconciliar contradiction tension deux notes two notes',
  ),
  toolAction(
    'flashcards.create',
    'propose_flashcards',
    'create',
    'E2',
    ['create'],
    'flashcards cartes cards tarjetas créer create générer generate réviser review',
  ),
  toolAction(
    'quiz.add',
    'propose_quiz',
    'modify',
    'E2',
    ['create'],
    'quiz qcm mcq créer create crear ajouter add questions cuestionario',
  ),
  toolAction(
    'profile.remember',
    'propose_identity',
    'create',
    'E1',
    ['chat', 'vault'],
    'retenir remember recordar profil profile perfil souviens préférence preference',
  ),
  toolAction(
    'web.search',
    'web_search',
    'external',
    'E2',
    ['chat', 'vault'],
    'web internet chercher search buscar recherche research en ligne online',
  ),
  toolAction(
    'url.read',
    'read_url',
    'external',
    'E1',
    ['chat', 'vault'],
    'lien link enlace url youtube github reddit page lire read leer vidéo video',
  ),
];

function toolAction(
  id: string,
  kivoTool: string,
  trust: ToolAction['trust'],
  effort: ToolAction['effort'],
  caps: ToolAction['caps'],
  keywords: string,
): ToolAction {
  return {
    kind: 'tool',
    id,
    titleKey: `actions.${id}.title`,
    descKey: `actions.${id}.desc`,
    params: toolParamsSchema(kivoTool),
    trust,
    caps,
    effort,
    surfaces: actionSurfaces({ kivo: true }),
    keywords,
    kivoTool,
  };
}
