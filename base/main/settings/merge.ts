// How a file or a page's change lies over the settings that are there.

import type { Connectors, Settings } from '#contract/channels/settings.ts';
import { isRecord, recordOf, type UnknownRecord } from '../../common/records.ts';
import { applyForcedSettings } from './forced.ts';

/** A member given for one of these replaces the member of that name; the others stay. */
const ONE_LEVEL_GROUPS = [
  'apiKeys',
  'routing',
  'visuals',
  'behavior',
  'budget',
  'appearance',
  'general',
  'controls',
  'data',
  'shortcuts',
  'privacy',
  'legal',
  'semantic',
  'performance',
  'compiledWiki',
] as const satisfies readonly (keyof Settings)[];

export function mergeSettings(base: Settings, over: UnknownRecord): Settings {
  const groups = ONE_LEVEL_GROUPS.map((name) => [name, { ...base[name], ...recordOf(over[name]) }]);
  return applyForcedSettings({
    ...base,
    ...over, // whole: what has no rule of its own, unknown members included
    ...Object.fromEntries(groups),
    version: base.version,
    qwenLocal: mergeLocalServer(base.qwenLocal, recordOf(over.qwenLocal ?? base.qwenLocal)),
    models: mergeModels(base.models, recordOf(over.models) as Settings['models']),
    mcp: Array.isArray(over.mcp) ? over.mcp : base.mcp,
    connectors: mergeConnectors(base.connectors, recordOf(over.connectors)),
  });
}

/** Another address has another model. */
function mergeLocalServer(base: Settings['qwenLocal'], over: UnknownRecord): Settings['qwenLocal'] {
  return { ...(over.url === base.url && base), url: '', ...over };
}

/** Shipped entries win whole, so that a correction reaches everyone; unknown ids are added. */
function mergeModels(base: Settings['models'], over: Settings['models']): Settings['models'] {
  const added = Object.entries(over).filter(([id]) => !Object.hasOwn(base, id));
  return { ...base, ...Object.fromEntries(added) };
}

/** Flags replace; each service's record is merged member by member. */
function mergeConnectors(base: Connectors, over: UnknownRecord): Connectors {
  const services = Object.entries(base)
    .filter(([, service]) => isRecord(service))
    .map(([name, service]) => [name, { ...service, ...recordOf(over[name]) }]);
  return { ...base, ...over, ...Object.fromEntries(services) };
}
