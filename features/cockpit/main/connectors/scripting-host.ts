// Runs a script in the scripting host of macOS, which drives other applications for us.

import { execFile } from 'node:child_process';
import { messageOf } from '#base/common/message-of.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import type { ScriptFailure } from '#contract/channels/cockpit.ts';

const TIMEOUT = 8000; // ms
const MAX_OUTPUT_BYTES = 2_000_000;

type ScriptResult = { ok: true; value: unknown } | { ok: false; error: ScriptFailure };

/** Gives what the script wrote as JSON. `args` reach it as data, whatever they look like. */
export async function runScript(
  script: string,
  args: readonly string[] = [],
  { platform = process.platform as string, host = 'osascript' } = {},
): Promise<ScriptResult> {
  if (platform !== 'darwin') return refusal('unsupported_platform');
  const limits = { timeout: TIMEOUT, maxBuffer: MAX_OUTPUT_BYTES };
  const { promise, resolve } = Promise.withResolvers<ScriptResult>();
  execFile(host, scriptArguments(script, args), limits, (error, output, complaint) => {
    if (error) return resolve(refusal(failureOf(error, complaint)));
    try {
      resolve({ ok: true, value: JSON.parse(output) });
    } catch {
      resolve(refusal('bad_output'));
    }
  });
  return promise;
}

/** Without the hyphens, an argument that begins with `-e` would run as one more script. */
export function scriptArguments(script: string, args: readonly string[]): string[] {
  return ['-l', 'JavaScript', '-e', script, ...(args.length > 0 ? ['--', ...args] : [])];
}

export function failureOf(
  error: Error & { killed?: boolean | undefined; code?: unknown },
  complaint: string,
): ScriptFailure {
  if (/-1743|not authorized/i.test(complaint || messageOf(error))) return 'permission_denied';
  const isCutShort = error.killed || error.code === 'ERR_CHILD_PROCESS_STDIO_MAXBUFFER';
  return isCutShort || /timed? ?out/i.test(complaint || messageOf(error))
    ? 'timeout'
    : 'script_failed';
}
