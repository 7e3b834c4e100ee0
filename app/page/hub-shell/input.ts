// What the start of the page hands to the hub shell: the 3D scene and the graph that it shows.

import type { Object3D, PerspectiveCamera, Scene, Vector3, WebGLRenderer } from 'three';
import type { FolderCluster } from '#features/graph/common/clusters.ts';
import type { GraphEdge, GraphNode } from '#features/graph/common/types.ts';

/** Notes made since the graph was built have only an id and a title. */
export type ShellNode = Pick<GraphNode, 'id'> & Partial<GraphNode>;

/** Where and how a note is drawn; the scene eases it toward its targets. */
export interface NodeMesh {
  position: Vector3;
  scale: Vector3;
  material: { emissiveIntensity: number };
  userData: {
    baseSize: number;
    baseEmissive: number;
    targetEmissive: number;
    targetScale: number;
    targetOpacity: number;
    _synthHighlight?: boolean;
    [more: string]: unknown;
  };
}

/** The scene's own record of what the user does; everyone writes to the same one. */
export interface ShellState {
  selectedId: string | null;
  synthSelected: Set<string>;
  focusing: boolean;
  focusFrom: Vector3;
  focusToPos: Vector3;
  focusToTarget: Vector3;
  focusT: number;
  _lerpDirty?: boolean;
  palaceSR?: Record<string, { next_review?: number }>;
  beaconIntensity?: number;
  edgeOpacityMul?: number;
  userEdgeColor?: string;
  onSynthSelChange?: () => void;
}

/** The camera's controls, as far as the settings change them. */
export interface ShellControls {
  autoRotate: boolean;
  autoRotateSpeed: number;
  rotateSpeed: number;
  zoomSpeed: number;
  keyPanSpeed: number;
}

/** Marks over the scene for tensions and for notes that are linked but missing. */
export interface VaultOverlays {
  isOn(layer: 'tensions' | 'lacunes'): boolean;
  setTensions(on: boolean): Promise<void>;
  setLacunes(on: boolean): Promise<void>;
  getStats(): { tensionCount: number; lacuneCount: number };
  /** One object for each missing note. */
  readonly ghosts: readonly Object3D[];
  ghostMeta(ghost: Object3D): { concept: string; count: number } | null;
  triggerGhostClick(ghost: Object3D): void;
  /** Set by the shell: makes the note that a ghost stands for. */
  onCreateGhost?: (concept: string) => void;
}

export interface HubShellInput {
  scene: Scene;
  camera: PerspectiveCamera;
  renderer: Pick<WebGLRenderer, 'domElement'>;
  controls: ShellControls;
  data: { nodes: ShellNode[]; edges: GraphEdge[] };
  meshes: Map<string, NodeMesh>;
  nodeById: Map<string, ShellNode>;
  adjacency: unknown;
  labelMap: unknown;
  noteLabels: { setText(id: string, title: string): void };
  clusters: Map<string, FolderCluster>;
  clusterKeyOf(id: string): unknown;
  edgeGroup: Object3D;
  state: ShellState;
  _graph: { reapplyColorGroups(): void };
  selectNode(id: string): void;
  clearSelection(): void;
  resetView(): void;
  toggleForce(): void;
  toggleLayout(): void;
  toggleHeatmap(): void;
  toggleFocus(): void;
  setCameraLock(locked: boolean): void;
  toggleModLock(): void;
  getIsInteractionLocked(): boolean;
  trysk: { setUserColor?(color: string): void; setVisible?(visible: boolean): void } | null;
  sceneSys: unknown;
  _dataFlow: { setVisible(visible: boolean): void } | null;
  _vaultOverlays?: VaultOverlays;
  _edgeSys: { setUserColor?(color: string): void } | null;
  anchors?: readonly unknown[];
  anchorTethers?: unknown;
}
