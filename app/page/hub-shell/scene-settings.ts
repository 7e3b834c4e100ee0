// The settings of the 3D view, put on the scene. A value of the wrong kind changes nothing.

import type { Settings } from '#contract/channels/settings.ts';
import { setFogMultiplier } from '#features/graph/page/light/fog.ts';
import type { HubShellInput } from './input.ts';

const DEFAULT_EDGE_OPACITY = 0.42;

export function applyVisualSettings(
  { _graph, controls, state, trysk, _edgeSys, scene }: HubShellInput,
  visuals: Partial<Settings['visuals']> = {},
): void {
  _graph.reapplyColorGroups();
  document.querySelector('#topbar .legend')?.toggleAttribute('hidden', true);
  const { autoRotateSpeed, beaconIntensity, edgeOpacity, fogIntensity } = visuals;
  if (isNumber(autoRotateSpeed)) {
    controls.autoRotateSpeed = clamp(autoRotateSpeed, 0, 2);
    controls.autoRotate = controls.autoRotateSpeed > 0;
  }
  if (isNumber(beaconIntensity)) state.beaconIntensity = beaconIntensity;
  if (isNumber(edgeOpacity)) state.edgeOpacityMul = edgeOpacity / DEFAULT_EDGE_OPACITY;
  if (isColor(visuals.tryskColor)) trysk?.setUserColor?.(visuals.tryskColor);
  if (isColor(visuals.edgeColor)) {
    state.userEdgeColor = visuals.edgeColor;
    _edgeSys?.setUserColor?.(visuals.edgeColor);
  }
  if (isNumber(fogIntensity)) setFogMultiplier(scene, fogIntensity);
}

export function applyControlSettings(
  { controls, camera }: Pick<HubShellInput, 'controls' | 'camera'>,
  settings: Partial<Settings['controls']> | null | undefined,
): void {
  const { mouseSensitivity, scrollZoomSpeed, keyboardPanSpeed, cameraFov } = settings ?? {};
  if (isNumber(mouseSensitivity)) controls.rotateSpeed = clamp(mouseSensitivity, 0.1, 4);
  if (isNumber(scrollZoomSpeed)) controls.zoomSpeed = clamp(scrollZoomSpeed, 0.1, 4);
  if (isNumber(keyboardPanSpeed)) controls.keyPanSpeed = clamp(7 * keyboardPanSpeed, 0.1, 40);
  if (isNumber(cameraFov) && cameraFov >= 20 && cameraFov <= 120) {
    camera.fov = cameraFov;
    camera.updateProjectionMatrix();
  }
}

/** The view in which the user wants to meet the graph; `force` is the only one to switch to. */
export function exploreStyleOf(defaultMode: unknown): 'planet' | 'force' {
  return defaultMode === 'explore:force' || defaultMode === 'force' ? 'force' : 'planet';
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}

function isNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

function isColor(value: unknown): value is string {
  return typeof value === 'string' && value.length >= 4;
}
