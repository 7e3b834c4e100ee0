// How lively the background is: calm while Kivo rests, livelier while it thinks or acts.

import type { ActivityState } from '#features/models/page/activity/state.ts';
import type { BackgroundDrive } from './types.ts';

export const PHASE_DRIVES: Readonly<Record<ActivityState['phase'], Readonly<BackgroundDrive>>> = {
  idle: { speed: 0.35, energy: 0.35, intensity: 0.62, scan: 0 },
  listening: { speed: 0.5, energy: 0.45, intensity: 0.65, scan: 0 },
  processing: { speed: 0.8, energy: 0.6, intensity: 0.75, scan: 0 },
  thinking: { speed: 1, energy: 0.78, intensity: 0.85, scan: 0 },
  acting: { speed: 1.3, energy: 0.9, intensity: 0.95, scan: 0 },
  error: { speed: 0.2, energy: 0.25, intensity: 0.4, scan: 0 },
};

const MAX_FPS = 15;
const MIN_FPS = 4;
const SMOOTHING_MS = 600;

export interface AssistantPhase extends Pick<ActivityState, 'phase' | 'stalled'> {
  /** Kivo reads the web. */
  webReading: boolean;
}

export function phaseDrive({ phase, stalled, webReading }: AssistantPhase): BackgroundDrive {
  const drive = { ...PHASE_DRIVES[phase] };
  if (webReading) {
    drive.speed = Math.max(drive.speed, 1.1);
    drive.energy = Math.max(drive.energy, 0.7);
    drive.intensity = Math.max(drive.intensity, 0.9);
    drive.scan = 1;
  }
  if (stalled && phase !== 'idle') drive.speed /= 2;
  return drive;
}

export function isCalm({ speed, scan }: BackgroundDrive): boolean {
  return scan === 0 && speed <= PHASE_DRIVES.idle.speed;
}

/** Frames a second: few while the scene hardly moves. */
export function frameRateFor(speed: number): number {
  const wanted = Math.round(MAX_FPS * Math.min(1, Math.max(0, speed)) ** 1.3);
  return Math.max(MIN_FPS, wanted);
}

/** Follows its target softly. */
export function createDriveSmoother(start: BackgroundDrive) {
  let drive = { ...start };
  let target = start;

  return {
    setTarget(next: BackgroundDrive): void {
      target = next;
    },
    /** Jumps to a drive and stays there. */
    reset(next: BackgroundDrive): void {
      drive = { ...next };
      target = next;
    },
    get: (): Readonly<BackgroundDrive> => drive,
    step(elapsedMs: number): Readonly<BackgroundDrive> {
      const share = 1 - Math.exp(-Math.max(0, elapsedMs) / SMOOTHING_MS);
      const approach = (field: keyof BackgroundDrive) =>
        drive[field] + (target[field] - drive[field]) * share;
      drive = {
        speed: approach('speed'),
        energy: approach('energy'),
        intensity: approach('intensity'),
        scan: approach('scan'),
      };
      return drive;
    },
  };
}
