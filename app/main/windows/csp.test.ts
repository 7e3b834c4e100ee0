import { expect, test } from 'vitest';
import { buildContentSecurityPolicy, inlineScriptHashesOf } from './csp.ts';

const EMPTY = "'sha256-47DEQpj8HBSa+/TImW+5JCeuQeRkm5NMpJWZG3hSuFU='";

test('only scripts written in the document itself are let through', () => {
  const html = `<script type="module" src="./a.js"></script>
    <script></script><script data-src="x">
      theme();
    </script>`;
  const hashes = inlineScriptHashesOf(html);
  expect(hashes).toHaveLength(2);
  expect(hashes[0]).toBe(EMPTY);
  const policy = buildContentSecurityPolicy({ isDev: false, inlineHashes: hashes });
  expect(policy.split('; ')[1]).toBe(`script-src 'self' ${hashes.join(' ')}`);
});

test('a shipped page runs no other code and frames nothing', () => {
  const policy = buildContentSecurityPolicy({ isDev: false, inlineHashes: [] }).split('; ');
  expect(policy).toHaveLength(11);
  expect(policy).toContain("script-src 'self'");
  expect(policy).toContain("frame-src 'none'");
});

test('a development server may reload its pages', () => {
  const devServerUrl = 'http://localhost:5780';
  const policy = buildContentSecurityPolicy({ isDev: true, devServerUrl });
  expect(policy).toContain(`connect-src 'self' ${devServerUrl} ws://localhost:5780 https://`);
});
