// The actions that take parameters, or whose answer depends on what they find.

import {
  type ActionPlace,
  actionDone,
  actionSurfaces,
  actionUnavailable,
  noteNotFound,
  openWith,
  PLAIN_ACTION,
  type RunnableAction,
} from './action.ts';
import { notePathParam, type ParamValues, paramsSchema } from './params.ts';
import { SETTINGS_TAB_IDS } from './settings-tabs.ts';

const ASKED = actionSurfaces({ kivo: true, voice: true });

/** Also in the command bar, without parameters. */
export const startRevision: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'revision.start',
  titleKey: 'actions.revision.start.title',
  descKey: 'actions.revision.start.desc',
  caps: ['vault'],
  surfaces: actionSurfaces({ cmdk: true, kivo: true, voice: true }),
  keywords:
    'commencer démarrer lancer start begin empezar réviser review repasar révision cartes dues due flashcards session',
  cmdk: { id: 'a:revision-start', category: 'Fréquents', icon: 'cards' },
  needs: ['startRevision'],
  run(_values, { ports }) {
    if (!ports.startRevision) return actionUnavailable(this.id);
    const isStarted = ports.startRevision();
    return actionDone(isStarted ? 'actions.done.revisionStarted' : 'actions.done.nothingDue');
  },
};

export const takeQuiz: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'quiz.take',
  titleKey: 'actions.quiz.take.title',
  descKey: 'actions.quiz.take.desc',
  params: paramsSchema({ path: notePathParam('la note (.md) qui contient le quiz') }, ['path']),
  caps: ['vault'],
  surfaces: ASKED,
  keywords: 'quiz qcm mcq faire passer take test questions cuestionario examen',
  needs: ['takeQuiz'],
  async run(values, { ports }) {
    const path = textOf(values, 'path');
    const answer = await ports.takeQuiz?.(path);
    if (answer === 'ok') return actionDone('actions.done.quizStarted');
    if (answer === 'not-found') return noteNotFound(this.id, path);
    if (answer !== 'no-quiz') return actionUnavailable(this.id);
    return {
      ok: false,
      error: `no_quiz:${path} — cette note n'a pas encore de quiz`,
      hint: 'propose_quiz peut en ajouter un (avec son accord)',
    };
  },
};

export const openNote: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'note.open',
  titleKey: 'actions.note.open.title',
  descKey: 'actions.note.open.desc',
  params: paramsSchema({ path: notePathParam('chemin vault-relatif de la note') }, ['path']),
  caps: ['vault'],
  surfaces: actionSurfaces({ kivo: true, mcp: true, voice: true }),
  keywords: 'ouvrir ouvre open abrir abre note nota lire read leer lecteur reader',
  legacyKivoTool: 'open_note',
  needs: ['openNote'],
  run(values, { ports }) {
    const path = textOf(values, 'path');
    if (!ports.openNote) return actionUnavailable(this.id);
    if (isMissing(path, ports)) return noteNotFound(this.id, path);
    ports.openNote(path);
    return actionDone('actions.done.noteOpened');
  },
};

export const visualize: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'visualize',
  titleKey: 'actions.visualize.title',
  descKey: 'actions.visualize.desc',
  trust: 'external',
  effort: 'E1',
  params: paramsSchema(
    {
      path: notePathParam('la note à visualiser'),
      passage: {
        type: 'string',
        maxLength: 4000,
        description: 'le passage EXACT à visualiser, copié de la note (absent : toute la note)',
      },
    },
    ['path'],
  ),
  caps: ['create', 'page'],
  surfaces: actionSurfaces({ kivo: true }),
  keywords:
    'visualiser visualize visualizar schéma diagramme diagram image figure dessin visuel visual',
  kivoKeywords: 'dessiner draw dibujar dibujo esquema',
  supersedesPage: true,
  needs: ['visualize'],
  async run(values, { ports }) {
    const path = textOf(values, 'path');
    const passage = textOf(values, 'passage');
    const answer = await ports.visualize?.(path, passage.trim() === '' ? undefined : passage);
    if (answer === 'ok') return actionDone('actions.done.visualizeStarted');
    if (answer === 'not-found') return noteNotFound(this.id, path);
    if (answer !== 'passage-not-found') return actionUnavailable(this.id);
    return {
      ok: false,
      error: `passage_not_found:${path} — ce passage n'est pas dans la note ; copie-le MOT POUR MOT`,
    };
  },
};

export const openSettings: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'settings.open',
  titleKey: 'cmdk.settings.title',
  descKey: 'actions.settings.open.desc',
  params: paramsSchema({
    section: {
      type: 'string',
      enum: SETTINGS_TAB_IDS,
      description: "l'onglet des Réglages à ouvrir (absent : le premier)",
    },
  }),
  caps: ['chat', 'vault'],
  surfaces: actionSurfaces({ cmdk: true, kivo: true, voice: true }),
  keywords: 'settings préférences config api keys',
  kivoKeywords: 'changer change cambiar cambio mode modo',
  cmdk: {
    id: 'a:settings',
    category: 'Fréquents',
    icon: 'settings',
    words:
      'paramètres réglages options configuration preferences ajustes preferencias opciones configuración changer change cambiar',
  },
  needs: ['openSettings', 'showSettings'],
  run(values, { ports }) {
    if (!ports.openSettings) return openWith(this.id, ports.showSettings, 'actions.done.opened');
    const section = textOf(values, 'section');
    ports.openSettings(section || undefined);
    if (section === '') return actionDone('actions.done.opened');
    return actionDone('actions.done.settingsTab', { tabKey: `settings.tab.${section}` });
  },
};

export const trashNote: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'note.trash',
  titleKey: 'actions.note.trash.title',
  descKey: 'actions.note.trash.desc',
  trust: 'destructive',
  params: paramsSchema({ path: notePathParam('la note à mettre à la corbeille') }, ['path']),
  caps: ['vault'],
  surfaces: actionSurfaces({ kivo: true }),
  keywords: 'supprimer delete eliminar borrar effacer corbeille trash papelera jeter remove',
  needs: ['trashNote'],
  check(values, ports) {
    return missingNote(this.id, values, ports);
  },
  async run(values, { ports, surface }) {
    const path = textOf(values, 'path');
    if (!ports.trashNote) return actionUnavailable(this.id);
    const tool = surface === 'kivo' ? 'kivo-action' : 'action';
    if (await ports.trashNote(path, { tool })) return actionDone('actions.done.trashed');
    return {
      ok: false,
      error: `trash_failed:${path} — la note n'a pas pu être mise à la corbeille`,
    };
  },
};

export const renameNote: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'note.rename',
  titleKey: 'actions.note.rename.title',
  descKey: 'actions.note.rename.desc',
  trust: 'modify',
  params: paramsSchema(
    {
      path: notePathParam('la note à renommer'),
      name: { type: 'string', maxLength: 200, description: 'le nouveau nom, sans .md' },
    },
    ['path', 'name'],
  ),
  caps: ['vault'],
  surfaces: ASKED,
  keywords: 'renommer renomme rename renombrar renombra nom name nombre',
  needs: ['renameNote'],
  check(values, ports) {
    if (textOf(values, 'name').trim() === '') return invalid(this.id, 'nom vide');
    return missingNote(this.id, values, ports);
  },
  async run(values, { ports }) {
    const name = await ports.renameNote?.(textOf(values, 'path'), textOf(values, 'name').trim());
    return name ? actionDone('actions.done.noteRenamed', { name }) : actionUnavailable(this.id);
  },
};

export const moveNote: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'note.move',
  titleKey: 'actions.note.move.title',
  descKey: 'actions.note.move.desc',
  trust: 'modify',
  params: paramsSchema(
    {
      path: notePathParam('la note à déplacer'),
      folder: {
        type: 'string',
        maxLength: 300,
        description: 'le dossier vault-relatif EXISTANT où la ranger (ex. « Decisions »)',
      },
    },
    ['path', 'folder'],
  ),
  caps: ['vault'],
  surfaces: ASKED,
  keywords:
    'deplacer déplacer deplace déplace move mover mueve ranger range dossier folder carpeta',
  needs: ['moveNote'],
  async check(values, ports) {
    const folder = folderOf(values);
    if (isHiddenFolder(folder)) return invalid(this.id, `dossier invalide : ${folder}`);
    if (folder === '' || (await ports.folderExists?.(folder)) !== false) {
      return missingNote(this.id, values, ports);
    }
    return {
      ok: false,
      error: `not_found:${folder} — ce dossier n'existe pas (action ${this.id}) ; Kivo ne crée pas de dossier`,
    };
  },
  async run(values, { ports }) {
    const folder = folderOf(values);
    const answer = await ports.moveNote?.(textOf(values, 'path'), folder);
    return answer === 'ok'
      ? actionDone('actions.done.noteMoved', { folder: folder || '/' })
      : actionUnavailable(this.id);
  },
};

export const mapFolder: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'moc.folder',
  titleKey: 'actions.moc.folder.title',
  descKey: 'actions.moc.folder.desc',
  trust: 'modify',
  effort: 'E1',
  params: paramsSchema(
    {
      folder: {
        type: 'string',
        maxLength: 300,
        description: 'le dossier vault-relatif dont la MOC est régénérée (ex. « Trading »)',
      },
    },
    ['folder'],
  ),
  caps: ['vault', 'create'],
  surfaces: ASKED,
  keywords:
    'moc sommaire map of content index table des matieres regenerer régénérer regenere regenerate regenerar regenera dossier folder carpeta',
  needs: ['regenerateMocInFolder'],
  check(values, ports) {
    const folder = folderOf(values);
    if (folder === '' || isHiddenFolder(folder)) {
      return invalid(this.id, `dossier invalide : ${folder}`);
    }
    if (ports.holdsNotes?.(folder) !== false) return undefined;
    return {
      ok: false,
      error: `not_found:${folder} — ce dossier n'existe pas ou ne contient aucune note (action ${this.id})`,
    };
  },
  run(values, { ports }) {
    const folder = folderOf(values);
    if (!ports.regenerateMocInFolder) return actionUnavailable(this.id);
    ports.regenerateMocInFolder(folder);
    return actionDone('actions.done.mocStarted', { folder });
  },
};

export const ingestLink: RunnableAction = {
  ...PLAIN_ACTION,
  id: 'ingest.link',
  titleKey: 'ingest.link.name',
  descKey: 'actions.ingest.link.desc',
  params: paramsSchema({
    url: {
      type: 'string',
      maxLength: 2048,
      description:
        "l'adresse http(s) à pré-remplir (la récupération attend le clic sur « Récupérer »)",
    },
  }),
  caps: ['vault'],
  surfaces: ASKED,
  keywords:
    'lien link enlace url article analyser analyze analizar atomiser ingest importer web page',
  legacyKivoTool: 'open_panel:ingest',
  needs: ['openIngestLink'],
  run(values, { ports }) {
    const url = textOf(values, 'url').trim();
    if (url !== '' && !/^https?:\/\/\S+$/i.test(url)) {
      return invalid(this.id, `adresse invalide (http ou https) : ${url.slice(0, 80)}`);
    }
    if (!ports.openIngestLink) return actionUnavailable(this.id);
    ports.openIngestLink(url || undefined);
    return actionDone(url ? 'actions.done.linkPrefilled' : 'actions.done.opened');
  },
};

function textOf(values: ParamValues, name: string): string {
  return String(values[name] ?? '');
}

function folderOf(values: ParamValues): string {
  return textOf(values, 'folder')
    .trim()
    .replace(/^\/+|\/+$/g, '');
}

/** Also what leads out of the vault. */
function isHiddenFolder(folder: string): boolean {
  return folder.split(/[/\\]/).some((name) => name.trim().startsWith('.'));
}

function missingNote(id: string, values: ParamValues, ports: ActionPlace['ports']) {
  const path = textOf(values, 'path');
  return isMissing(path, ports) ? noteNotFound(id, path) : undefined;
}

/** Nobody is asked twice: without an answer, the port finds out. */
function isMissing(path: string, { noteExists }: ActionPlace['ports']): boolean {
  return noteExists?.(path) === false;
}

function invalid(id: string, detail: string) {
  return { ok: false as const, error: `invalid_params:${id} — ${detail}` };
}
