// How a file or a page's change lies over the settings that are there.

import type { Connectors, Settings } from '#contract/channels/settings.ts';
import { mergeModelCatalog } from '#features/models/common/catalog.ts';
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
    qwenLocal: { url: '', ...recordOf(over.qwenLocal ?? base.qwenLocal) },
    models: mergeModelCatalog(base.models, recordOf(over.models) as Settings['models']),
    mcp: Array.isArray(over.mcp) ? over.mcp : base.mcp,
    connectors: mergeConnectors(base.connectors, recordOf(over.connectors)),
  });
}

/** Flags replace; each service's record is merged member by member. */
function mergeConnectors(base: Connectors, over: UnknownRecord): Connectors {
  const services = Object.entries(base)
    .filter(([, service]) => isRecord(service))
    .map(([name, service]) => [name, { ...service, ...recordOf(over[name]) }]);
  return { ...base, ...over, ...Object.fromEntries(services) };
}
