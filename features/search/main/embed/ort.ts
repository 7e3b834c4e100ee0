// The runtime of local models: the native one or none, with the threads that the machine can spare.

import type { InferenceSession } from 'onnxruntime-node';

const MISSING = 'backend ONNX natif absent du process (WASM refusé)';

/** Loaded with the first model: it takes 50 MB. */
export async function loadRuntime() {
  const runtime = await import('onnxruntime-node').catch(() => undefined);
  if (!runtime || !onnxNativeEvidence().native) throw new Error(MISSING);
  return runtime.default;
}

/** Without a cap a session takes every processor for as long as it lives. */
export function capOrtThreads(threads: number): InferenceSession.SessionOptions {
  return {
    intraOpNumThreads: Math.max(1, Math.round(threads) || 1),
    interOpNumThreads: 1,
    executionMode: 'sequential',
  };
}

export function ortThreadCapDescription(threads: number): string {
  return `intraOp=${capOrtThreads(threads).intraOpNumThreads} interOp=1 sequential`;
}

/** Which files of the runtime this process has loaded, and whether the native one is among them. */
export function onnxNativeEvidence(): { native: boolean; paths: string[] } {
  const report = process.report as NodeJS.ProcessReport & { excludeNetwork: boolean };
  report.excludeNetwork = true; // it may wait for the names of all addresses
  const { sharedObjects } = report.getReport() as { sharedObjects: string[] };
  const paths = sharedObjects.filter((path) => /onnxruntime/i.test(path));
  return { native: paths.some((path) => path.endsWith('onnxruntime_binding.node')), paths };
}
