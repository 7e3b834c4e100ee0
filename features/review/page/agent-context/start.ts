// Keeps the files for outside coding agents up to date, while the vault changes.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { runInSlices } from '#base/page/slices.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import {
  AGENT_CONTEXT_DIR,
  AGENT_CONTEXT_REFRESH_MS,
  type AgentContextInput,
  agentContextFilesToWrite,
  agentContextSteps,
} from '../../common/agent-context/files.ts';
import { syncAgentEntryFiles } from './entry-files.ts';
import { createCoalescingRefresher } from './refresher.ts';

/** To be called once the note index stands, and told of each change that it has taken in. */
export function startAgentContext(): { noteVaultChanged(): void } {
  const refresher = createCoalescingRefresher({
    intervalMs: AGENT_CONTEXT_REFRESH_MS,
    run: () =>
      writeAgentContext().catch((error) => {
        console.warn('[agent-context] passe interrompue:', error);
      }),
  });
  void refresher.runNow();
  void refreshEntryFiles().catch(() => {});
  window.addEventListener('pagehide', () => void refresher.flush());
  return { noteVaultChanged: refresher.request };
}

async function refreshEntryFiles(): Promise<void> {
  const settings = await getOrvane()?.settings?.read?.();
  if (settings?.privacy.agentEntryFilesEnabled === true) await syncAgentEntryFiles(true, 'system');
}

async function writeAgentContext(): Promise<void> {
  const { writeNote, readSafe } = getOrvane()?.vault ?? {};
  const manifest = getNoteIndexManifest();
  if (!writeNote || !readSafe || !manifest) return;
  const files = await runInSlices(agentContextSteps({ ...(await gatherFacts()), manifest }));
  const read = ({ path }: { path: string }) => readSafe(path).catch(() => null);
  const texts = await Promise.all(files.map(read));
  const onDisk = new Map(files.map(({ path }, at) => [path, texts[at] ?? null]));
  const context = buildWriteContext('system', 'agent-context', [AGENT_CONTEXT_DIR]);
  for (const { path, content } of agentContextFilesToWrite(files, onDisk)) {
    const read = onDisk.get(path) ?? null;
    await writeNote(path, content, context, read === null ? undefined : { expectedContent: read });
  }
}

async function gatherFacts(): Promise<Omit<AgentContextInput, 'manifest'>> {
  const { identity, domain, app } = getOrvane() ?? {};
  const [profile, domains, info] = await Promise.all([
    identity?.read?.().catch(() => null),
    domain?.read?.().catch(() => null),
    app?.info?.().catch(() => null),
  ]);
  return {
    now: Date.now(),
    vaultName: info?.vaultName,
    tensions: readContradictionList(),
    identity: profile?.file ?? null,
    domains: domains ?? null,
  };
}
