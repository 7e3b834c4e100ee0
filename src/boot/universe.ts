// Opens the universe of the vault, and joins it to the panels around it.

import { Vector3 } from 'three';
import { nodeColorOfPath } from '../core/color-groups.ts';
import { applyHiddenPaths } from '../core/hidden-paths.ts';
import type { HubShell } from '../core/hub-shell/compose.ts';
import { getOrvane } from '../core/orvane-bridge.ts';
import { guessOrganizationSystem } from '../core/profile.ts';
import { getVaultConventions } from '../core/vault-conventions.ts';
import { assembleGraphView, panelHandles } from '../scene/assemble.ts';
import type { ReceivedGraph } from '../scene/graph-source.ts';
import { lastArmillaryLayout } from '../scene/layout/runs.ts';
import { type GraphLoadOptions, loadUniverseGraph } from '../scene/load.ts';
import { createScene } from '../scene/setup.ts';
import { createGraphViewState } from '../scene/view-state.ts';
import { centreInFreeView } from './free-view.ts';
import { markBootPhase } from './timeline.ts';

/**
 * Runs the slow parts side by side: the graph and the vault's conventions and maps are on their
 * way while the scene is made. The caller gets the view back unstarted, and calls connect with the
 * shell and start when it is ready for each.
 */
export async function openUniverse(receiving: Promise<ReceivedGraph>) {
  // The main process reads all this while the page makes the scene and lays the notes out.
  const obtaining = receiving.then((received) => {
    // The guess sits inside the promise that the loader waits for, so it is made before the loader
    // receives any note. An empty vault gives nothing to guess from.
    const { nodes } = received.data;
    // Known later, it would have everything laid out again.
    if (nodes.length > 0) guessOrganizationSystem(nodes.map(({ id }) => id));
    return received;
  });
  // Awaited only after the graph. Both parts turn a failed promise into null or an empty list, so
  // no rejection is left waiting while the graph loads.
  const asked = Promise.all([getVaultConventions().catch(() => null), findMaps()]);
  const state = createGraphViewState();
  const setup = createScene();
  markBootPhase('scene');
  /** The panels answer what people do in the universe; until they stand, nobody does. */
  let shell: HubShell | undefined;
  const options: GraphLoadOptions = {
    ...{ state, applyHiddenPaths, mark: markBootPhase, islets: true, planets: true, belt: true },
    labelLayer: document.getElementById('labels') ?? document.body,
    colorOf: nodeColorOfPath,
    // focusPlanet reads view, which is assigned further down, so this may be called only once the
    // view is assembled.
    onFocusPlanet: (key) => focusPlanet(key),
  };
  const { graph, revision } = await loadUniverseGraph(setup, options, obtaining);
  markBootPhase('graph');

  const [conventions, mocPaths] = await asked;
  const view = assembleGraphView({
    ...{ setup, graph, state, revision, spatial: true, colorForNote: nodeColorOfPath },
    anchors: {
      projectFolder: conventions?.corpusFolders.project ?? null,
      mocPaths,
    },
    // These callbacks look shell up when they are called, not now. Before connect has set it they
    // do nothing.
    onInfoRender: (id) => shell?.renderInfoPanel(id),
    // A plain click opens the note only if the reader is already open; with meta or ctrl held, it
    // opens in either case.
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

  // The layout is asked for at each call, so the planet is sought among the latest anchors. An
  // unknown key, or an anchor without a planet, leaves the view as it is.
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

/**
 * The result speaks of the reader alone: closing just the context menu still returns false.
 */
function closeWhatIsOpen(shell: HubShell | undefined): boolean {
  if (shell?.nodeContextMenu.isOpen()) shell.nodeContextMenu.close();
  if (!shell?.noteReader.isOpen()) return false;
  shell.noteReader.close();
  return true;
}

/** The notes that are maps of others. */
async function findMaps(): Promise<string[]> {
  try {
    // A bridge, vault or scan function that is absent gives undefined, and a scan that fails lands
    // in the catch. Both end as an empty list, so the universe opens without maps.
    const maps = (await getOrvane()?.vault?.scanMOCs?.()) as { path: string }[] | undefined;
    return maps?.map(({ path }) => path) ?? [];
  } catch {
    return [];
  }
}
