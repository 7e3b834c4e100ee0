// Builds what the browser loads: the pages, and the script that gives them the bridge object.

import { join } from 'node:path';
import { build } from 'vite';

const root = join(import.meta.dirname, '..');

await build({
  root: join(root, 'src'),
  configFile: false,
  logLevel: 'warn',
  build: {
    outDir: join(root, 'dist/pages'),
    emptyOutDir: true,
    target: 'esnext',
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input: [join(root, 'src/index.html'), join(root, 'src/onboarding.html')],
    },
  },
  worker: { format: 'es' },
});

await build({
  root,
  configFile: false,
  logLevel: 'warn',
  publicDir: false,
  build: {
    outDir: join(root, 'dist/preload'),
    emptyOutDir: true,
    target: 'esnext',
    lib: {
      entry: join(root, 'main/preload.ts'),
      formats: ['iife'],
      name: 'preload',
      fileName: () => 'preload.js',
    },
  },
});
