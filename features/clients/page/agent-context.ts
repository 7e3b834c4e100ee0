// What Orvane knows of its user's world, as an outside assistant reads it.

const AGENT_CONTEXT_DIR = '.orvane/context';
const FILES = ['README', 'identity', 'domains', 'map', 'decisions', 'tensions', 'recent'];
const NOTHING_YET =
  'No ORVANE context yet (.orvane/context/ is empty): ORVANE writes it once the vault is indexed.';

export async function readAgentContext(
  readNote: (path: string) => Promise<string | null>,
): Promise<string> {
  const blocks = await Promise.all(
    FILES.map(async (name) => {
      const path = `${AGENT_CONTEXT_DIR}/${name}.md`;
      const text = (await readNote(path).catch(() => null))?.trim();
      return text ? `<file path="${path}">\n${text}\n</file>` : '';
    }),
  );
  return blocks.filter(Boolean).join('\n\n') || NOTHING_YET;
}
