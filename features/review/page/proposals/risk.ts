// Whether an action runs at once, waits for a yes or is refused: by what it does and who asks for it.

/** What running an action does; `external` calls a model or the web. */
export type ActionTrust = 'navigate' | 'create' | 'modify' | 'external' | 'destructive';

/** Who asks: the command bar, Kivo, a voice, or a program outside. */
export type ActionSurface = 'cmdk' | 'kivo' | 'voice' | 'mcp';

/** What outside programs may do without a question. */
export type McpAuto = 'off' | 'create' | 'all';

export type TrustDecision = 'run' | 'confirm' | 'deny';

/** Undefined for whoever is not known here. */
export function decideActionTrust(
  trust: ActionTrust,
  surface: ActionSurface,
  { mcpAuto = 'off' }: { mcpAuto?: McpAuto | undefined } = {},
): TrustDecision | undefined {
  const isMild = trust === 'create' || trust === 'modify';
  const mayRun = mcpAuto === 'all' ? isMild : mcpAuto === 'create' && trust === 'create';
  if (!['cmdk', 'kivo', 'voice', 'mcp'].includes(surface)) return undefined;
  if (trust === 'navigate') return 'run';
  if (surface === 'cmdk') return isMild ? 'run' : 'deny';
  return surface === 'mcp' && mayRun ? 'run' : 'confirm';
}
