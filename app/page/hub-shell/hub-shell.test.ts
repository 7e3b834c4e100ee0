import { PerspectiveCamera, Scene, Vector3 } from 'three';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { eventBus } from '#base/page/event-bus.ts';
import { installOverlayFocusTracking } from '#base/ui/overlays.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import infoPanel from '#features/graph/page/panels/info-panel.html?raw';
import suggestions from '#features/graph/page/panels/suggestions.html?raw';
import reviewCount from '#features/learning/page/review-count.html?raw';
import { buildNoteIndexManifest, type NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { composeHubShell, type HubShell } from './compose.ts';
import type { HubShellInput, NodeMesh } from './input.ts';
import { escapeKeyTarget } from './keys.ts';
import { startObjectivesAutoGenerate } from './objectives.ts';
import { applyControlSettings, applyVisualSettings } from './scene-settings.ts';

const { body } = document;
const selected: string[] = [];
const toasts: string[] = [];
const input = shellInput();
let shell: HubShell;

function mesh(x: number): NodeMesh {
  const userData = {
    baseSize: 2,
    baseEmissive: 0.4,
    targetEmissive: 0,
    targetScale: 0,
    targetOpacity: 0,
  };
  const material = { emissiveIntensity: 0 };
  return { position: new Vector3(x, 0, 0), scale: new Vector3(1, 1, 1), material, userData };
}

function shellInput(): HubShellInput {
  const nothing = () => {};
  return {
    scene: new Scene(),
    camera: new PerspectiveCamera(),
    renderer: { domElement: document.createElement('canvas') },
    controls: {
      autoRotate: false,
      autoRotateSpeed: 0,
      rotateSpeed: 1,
      zoomSpeed: 1,
      keyPanSpeed: 7,
    },
    data: { nodes: [{ id: 'K/a.md', title: 'A' }], edges: [] },
    meshes: new Map([
      ['K/a.md', mesh(10)],
      ['K/b.md', mesh(30)],
      ['c.md', mesh(0)],
    ]),
    nodeById: new Map([['K/a.md', { id: 'K/a.md', title: 'A' }]]),
    adjacency: null,
    labelMap: null,
    noteLabels: { setText: nothing },
    clusters: new Map(),
    clusterKeyOf: () => null,
    edgeGroup: new Scene(),
    state: {
      selectedId: null,
      synthSelected: new Set(),
      focusing: false,
      focusFrom: new Vector3(),
      focusToPos: new Vector3(),
      focusToTarget: new Vector3(),
      focusT: 0,
    },
    _graph: { reapplyColorGroups: nothing },
    selectNode: (id) => void selected.push(id),
    clearSelection: () => void selected.push('none'),
    resetView: nothing,
    toggleForce: nothing,
    toggleLayout: nothing,
    toggleHeatmap: nothing,
    toggleFocus: nothing,
    setCameraLock: nothing,
    toggleModLock: nothing,
    getIsInteractionLocked: () => false,
    trysk: null,
    sceneSys: null,
    _dataFlow: null,
    _edgeSys: null,
  };
}

beforeAll(async () => {
  localStorage.clear();
  body.innerHTML = `${infoPanel}${reviewCount}${suggestions}<button id="palace-suggestions-toggle">`;
  installOverlayFocusTracking();
  shell = composeHubShell(input);
  eventBus.on('toast:info', ({ message }) => void toasts.push(message));
  body.insertAdjacentHTML('beforeend', '<button id="button">b</button><input id="field">');
  await Promise.resolve();
});
beforeEach(() => {
  shell.modeSwitcher.setMode('hub');
  document.getElementById('button')?.focus();
  toasts.length = selected.length = 0;
});
afterEach(() => void vi.useRealTimers());

test('the page opens on the hub; Escape leads into the universe, and there lets the chosen note go', async () => {
  expect([...body.classList]).toEqual(expect.arrayContaining(['tx-mode-hub', 'tx-view-hub']));
  await userEvent.keyboard('?');
  await userEvent.keyboard('{Escape}');
  expect([shell.modeSwitcher.getMode(), document.activeElement?.id]).toEqual(['hub', 'button']);
  await userEvent.keyboard('{Escape}');
  expect([...body.classList]).toEqual(expect.arrayContaining(['tx-mode-explore', 'tx-view-scene']));
  expect(toasts).toEqual(['Mode Explore']);
  expect(selected).toEqual([]);
  await userEvent.keyboard('{Escape}');
  expect(selected).toEqual(['none']);
});

test('Escape in a field, or a key that an editor used, leads nowhere', async () => {
  document.getElementById('field')?.focus();
  await userEvent.keyboard('{Escape}');
  expect(shell.modeSwitcher.getMode()).toBe('hub');
  shell.modeSwitcher.setMode('map');
  const editor = document.getElementById('button') as HTMLElement;
  editor.addEventListener('keydown', (event) => event.preventDefault(), { once: true });
  editor.focus();
  editor.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'h', ctrlKey: true, bubbles: true, cancelable: true }),
  );
  expect(body.classList.contains('tx-view-scene')).toBe(true);
});

test('panels are found by name, and probes find the page', () => {
  for (const id of ['kivo-chat', 'crawler', 'folder-gallery', 'vault-hub', 'note-reader']) {
    expect(panelManager.isOpen(id)).toBe(false);
  }
  panelManager.open('vault-hub');
  expect(panelManager.isOpen('vault-hub')).toBe(true);
  expect(globalThis.__orvane?.positionOf('K/a.md')).toEqual({ x: 10, y: 0, z: 0 });
  expect(globalThis.__orvane?.positionOf('gone.md')).toBeNull();
});

test('a renamed note keeps its place among the others', () => {
  window.dispatchEvent(new CustomEvent('orvane:open-note', { detail: { id: 'K/a.md' } }));
  expect(selected).toEqual(['K/a.md']);
  eventBus.emit('note:title-changed', { id: 'K/a.md', title: 'New' });
  expect(input.nodeById.get('K/a.md')?.title).toBe('New');
  expect(document.querySelector('.wm-tab-label')?.textContent).toBe('New');
});

test('settings reach the scene within their bounds', () => {
  applyVisualSettings(input, { edgeOpacity: 0.21, autoRotateSpeed: 3 });
  applyControlSettings(input, { keyboardPanSpeed: 10, cameraFov: 150 });
  expect(input.state.edgeOpacityMul).toBe(0.5);
  expect(input.controls).toMatchObject({ autoRotateSpeed: 2, autoRotate: true, keyPanSpeed: 40 });
  expect(input.camera.fov).toBe(50);
});

test('two picked notes can be synthesised, one cannot', async () => {
  const button = document.getElementById('synth-fab') as HTMLButtonElement;
  input.state.synthSelected.add('K/a.md');
  input.state.onSynthSelChange?.();
  expect(button.hidden).toBe(true);
  input.state.synthSelected.add('c.md');
  input.state.onSynthSelChange?.();
  expect([button.hidden, button.textContent?.trim()]).toEqual([false, 'Synthétiser2']);
  await userEvent.keyboard('{Escape}');
  expect(button.hidden).toBe(true);
});

test.each([
  [{ wmTopOpen: true, mode: 'hub', viewIsHub: true }, 'ignore'],
  [{ wmTopOpen: false, mode: 'map', viewIsHub: true }, 'to-3d'],
  [{ wmTopOpen: false, mode: 'map', viewIsHub: false }, 'noop'],
])('Escape with %j: %s', (where, target) => {
  expect(escapeKeyTarget(where)).toBe(target);
});

test('objectives wait for the index and for twenty notes of the user’s own', () => {
  const generate = vi.fn();
  let update = () => {};
  let manifest: NoteIndexManifest | null = null;
  const start = () =>
    startObjectivesAutoGenerate({
      getManifest: () => manifest,
      onIndexUpdated: (listener) => {
        update = listener;
        return () => {};
      },
      generate,
    });
  const notes = (count: number) =>
    buildNoteIndexManifest(
      Array.from({ length: count }, (_, at) => ({ path: `${at}.md`, content: '', mtime: 0 })),
    );
  start();
  expect(generate).not.toHaveBeenCalled();
  manifest = notes(20);
  update();
  update();
  expect(generate).toHaveBeenCalledOnce();
  manifest = notes(12);
  start();
  manifest = notes(30);
  update();
  expect(generate).toHaveBeenCalledOnce();
});
