// Whether a page's change has the shape that readers of the settings rely on.

import { isRecord, type UnknownRecord } from '../../common/records.ts';
import { defaultSettings } from './defaults.ts';

/** Throws with the name of the first member whose value is of another kind than its default. */
export function assertSettingsPatch(patch: unknown): asserts patch is UnknownRecord {
  if (!isRecord(patch)) throw new Error('invalid settings');
  const misfit = findMisfit(patch, shape(), '');
  if (misfit !== undefined) throw new Error(`invalid settings: ${misfit}`);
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
