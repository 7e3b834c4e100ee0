// The look of the home page, as it is stored for this universe.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import {
  type DashboardAppearance,
  normalizeDashboardAppearance,
} from '#features/hub/common/dashboard/appearance.ts';

export function readDashboardAppearance(): DashboardAppearance {
  return normalizeDashboardAppearance(readStoredJson<unknown>('DASHBOARD_APPEARANCE', null));
}

export function writeDashboardAppearance(appearance: DashboardAppearance): void {
  writeStoredJson('DASHBOARD_APPEARANCE', appearance);
}
