// The files that come with Orvane for people to read or to begin with.

import { join } from 'node:path';
import { APP_FOLDER } from './application.ts';

export type ResourceKind = 'docs' | 'fonts' | 'legal' | 'starter-universe' | 'demo-universe';

export function appResourceDir(kind: ResourceKind): string {
  return join(APP_FOLDER, 'resources', kind);
}
