// The settings of the 3D view, put on the scene. A value of the wrong kind changes nothing.

import { isNumber } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { defaultLayoutOf } from '../common/default-layout.ts';
import type { PanelHandles } from './assemble.ts';
import { setFogMultiplier } from './light/fog.ts';

const DEFAULT_EDGE_OPACITY = 0.42;
const LAYOUT_DELAY_MS = 140;

type Scene = Pick<
  PanelHandles,
  '_graph' | 'controls' | 'state' | 'trysk' | '_edgeSys' | 'scene' | 'camera'
>;

/** Applies the settings now and as they change. */
export function followSceneSettings(universe: Scene): void {
  onPageEvent('orvane:color-groups-changed', () => universe._graph.reapplyColorGroups());
  const { onChanged, read } = getOrvane()?.settings ?? {};
  onChanged?.(({ settings }) => applyControlSettings(universe, settings?.controls));
  const applyStored = async () => {
    const stored = await read?.();
    if (!stored) return;
    applyVisualSettings(universe, stored.visuals);
    applyControlSettings(universe, stored.controls);
  };
  applyStored().catch((error) => console.error('[settings] boot apply failed', error));
}

export function applyVisualSettings(
  { _graph, controls, state, trysk, _edgeSys, scene }: Omit<Scene, 'camera'>,
  visuals: Partial<Settings['visuals']> = {},
): void {
  _graph.reapplyColorGroups();
  const { autoRotateSpeed, beaconIntensity, edgeOpacity, fogIntensity } = visuals;
  if (isNumber(autoRotateSpeed)) {
    controls.autoRotateSpeed = clamp(autoRotateSpeed, 0, 2);
    controls.autoRotate = controls.autoRotateSpeed > 0;
  }
  if (isNumber(beaconIntensity)) state.beaconIntensity = beaconIntensity;
  if (isNumber(edgeOpacity)) state.edgeOpacityMul = edgeOpacity / DEFAULT_EDGE_OPACITY;
  if (isColor(visuals.tryskColor)) trysk.setUserColor(visuals.tryskColor);
  if (isColor(visuals.edgeColor)) _edgeSys.setUserColor(visuals.edgeColor);
  if (isNumber(fogIntensity)) setFogMultiplier(scene, fogIntensity);
}

export function applyControlSettings(
  { controls, camera }: Pick<Scene, 'controls' | 'camera'>,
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

/** The layout in which the user wants to meet the universe, which begins in the planetary one. */
export async function applyDefaultLayout({
  toggleForce,
}: Pick<PanelHandles, 'toggleForce'>): Promise<void> {
  try {
    const settings = await getOrvane()?.settings?.read?.();
    if (defaultLayoutOf(settings?.behavior?.defaultMode) === 'planet') return;
    await new Promise((resolve) => setTimeout(resolve, LAYOUT_DELAY_MS));
    toggleForce();
  } catch (error) {
    console.warn('[mode-switcher] default-layout apply', error);
  }
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}

function isColor(value: unknown): value is string {
  return typeof value === 'string' && value.length >= 4;
}
