// The shape that readers of the settings rely on: asked of a page's change, given to an old file.

import { isRecord, type UnknownRecord } from '../../common/records.ts';
import { defaultSettings } from './defaults.ts';

/** Of the whole document, as JSON. */
const MAX_LENGTH = 1_000_000;

/** Throws with the name of the first member whose value is of another kind than its default. */
export function assertSettingsPatch(patch: unknown): asserts patch is UnknownRecord {
  if (!isRecord(patch)) throw new Error('invalid settings');
  const misfit = findMisfit(patch, shape(), '');
  if (misfit !== undefined) throw new Error(`invalid settings: ${misfit}`);
}

/** Members that we do not know are kept for whoever sent them, but not without end. */
export function assertSettingsSize(next: object, current: object): void {
  const size = JSON.stringify(next).length;
  if (size > MAX_LENGTH && size > JSON.stringify(current).length) {
    throw new Error('invalid settings: too large');
  }
}

/** An older file may hold odd values: without them the defaults stand in their place. */
export function withoutMisfits(document: UnknownRecord): UnknownRecord {
  return conform(document, shape()) as UnknownRecord;
}

/** Undefined for a value of another kind than its model. */
function conform(value: unknown, model: unknown): unknown {
  if (model === undefined) return value;
  if (kindOf(value) !== kindOf(model)) return undefined;
  if (Array.isArray(value)) {
    return value.filter((member) => conform(member, (model as unknown[])[0]) !== undefined);
  }
  if (!isRecord(value)) return value;
  const members = Object.entries(value).map(([name, member]) => [
    name,
    conform(member, memberOf(model as UnknownRecord, name)),
  ]);
  return Object.fromEntries(members.filter(([, member]) => member !== undefined));
}

/** `*` stands for every member that has no name of its own. */
function shape(): UnknownRecord {
  const defaults = defaultSettings();
  return {
    ...defaults,
    apiKeys: { '*': '' },
    models: { '*': { provider: '', model: '' } },
    routing: { '*': [''] },
    shortcuts: { '*': '' },
    version: undefined, // always ours, whatever a page sends back
    mcp: undefined, // never taken from a page
  };
}

function findMisfit(value: unknown, model: unknown, path: string): string | undefined {
  if (value === undefined || model === undefined) return undefined;
  if (kindOf(value) !== kindOf(model)) return path;
  const members = Object.entries(isRecord(value) || Array.isArray(value) ? value : {});
  for (const [name, member] of members) {
    const modelMember = Array.isArray(model) ? model[0] : memberOf(model as UnknownRecord, name);
    const misfit = findMisfit(member, modelMember, path ? `${path}.${name}` : name);
    if (misfit !== undefined) return misfit;
  }
  return undefined;
}

function memberOf(model: UnknownRecord, name: string): unknown {
  return Object.hasOwn(model, name) ? model[name] : model['*'];
}

function kindOf(value: unknown): string {
  if (Array.isArray(value)) return 'list';
  return value === null ? 'null' : typeof value;
}
