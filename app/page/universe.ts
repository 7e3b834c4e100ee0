// Opens the universe of the vault, and joins it to the panels around it.

import { Vector3 } from 'three';
import { markBootPhase } from '#base/page/timeline.ts';
import { assembleGraphView, panelHandles } from '#features/graph/page/assemble.ts';
import { centreInFreeView } from '#features/graph/page/camera/free-view.ts';
import { lastArmillaryLayout } from '#features/graph/page/layout/runs.ts';
import { createScene } from '#features/graph/page/setup.ts';
import type { ReceivedGraph } from '#features/graph/page/sync/graph-source.ts';
import { type GraphLoadOptions, loadUniverseGraph } from '#features/graph/page/sync/load.ts';
import { createGraphViewState } from '#features/graph/page/view-state.ts';
import { nodeColorOfPath } from '#vault/page/color-groups.ts';
import { getVaultConventions } from '#vault/page/conventions.ts';
import { applyHiddenPaths } from '#vault/page/hidden-paths.ts';
import { findMapNotes } from '#vault/page/map-notes.ts';
import { guessOrganizationSystem } from '#vault/page/profile.ts';
import type { HubShell } from './hub-shell/compose.ts';

export async function openUniverse(receiving: Promise<ReceivedGraph>) {
  // The main process reads all this while the page makes the scene and lays the notes out.
  const obtaining = receiving.then((received) => {
    const { nodes } = received.data;
    // Known later, it would have everything laid out again.
    if (nodes.length > 0) guessOrganizationSystem(nodes.map(({ id }) => id));
    return received;
  });
  const asked = Promise.all([getVaultConventions().catch(() => null), findMapNotes()]);
  const state = createGraphViewState();
  const setup = createScene();
  markBootPhase('scene');
  /** The panels answer what people do in the universe; until they stand, nobody does. */
  let shell: HubShell | undefined;
  const options: GraphLoadOptions = {
    state,
    applyHiddenPaths,
    mark: markBootPhase,
    islets: true,
    planets: true,
    belt: true,
    labelLayer: document.getElementById('labels') ?? document.body,
    colorOf: nodeColorOfPath,
    onFocusPlanet: (key) => focusPlanet(key),
  };
  const { graph, revision } = await loadUniverseGraph(setup, options, obtaining);
  markBootPhase('graph');

  const [conventions, mocPaths] = await asked;
  const view = assembleGraphView({
    setup,
    graph,
    state,
    revision,
    spatial: true,
    colorForNote: nodeColorOfPath,
    anchors: {
      projectFolder: conventions?.corpusFolders.project ?? null,
      mocPaths,
    },
    onInfoRender: (id) => shell?.renderInfoPanel(id),
    onClickNode(id, { meta, ctrl }) {
      if (meta || ctrl || shell?.noteReader.isOpen()) shell?.noteReader.open(id);
    },
    onDblClickNode: (id) => shell?.noteReader.open(id),
    onContextMenuNode: (id, event) => shell?.nodeContextMenu.open(id, event),
    onClickBackground: () => closeWhatIsOpen(shell),
  });
  for (const done of ['anchor-index', 'visuals', 'modes']) markBootPhase(done);
  // For looking into the running page.
  Object.defineProperty(globalThis, '__orvaneAnchors', { get: view.roles, configurable: true });
  Object.assign(globalThis, { __orvaneAnchorOverlay: view.markers });

  function focusPlanet(key: string): void {
    const anchor = lastArmillaryLayout()?.anchors.find((anchor) => anchor.key === key);
    if (!anchor?.planet) return;
    const { center, systemRadius } = anchor.planet;
    view.selection.focusPlanet(new Vector3(...center), new Vector3(...anchor.dir), systemRadius);
  }

  return {
    handles: panelHandles({ setup, graph, state }, view),
    connect(hubShell: HubShell): void {
      shell = hubShell;
      centreInFreeView(setup.camera, graph.names.setFree);
    },
    start: view.controller.start,
  };
}

function closeWhatIsOpen(shell: HubShell | undefined): boolean {
  if (shell?.nodeContextMenu.isOpen()) shell.nodeContextMenu.close();
  if (!shell?.noteReader.isOpen()) return false;
  shell.noteReader.close();
  return true;
}
