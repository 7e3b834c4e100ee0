// The content security policy of every page: no script but our own, nothing from elsewhere.

import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { WEATHER_ORIGINS } from '#features/hub/common/weather.ts';

const FONT_STYLES = 'https://fonts.googleapis.com';
const FONT_FILES = 'https://fonts.gstatic.com';
const WEATHER = Object.values(WEATHER_ORIGINS).join(' ');

export type PolicyOptions =
  { isDev: false; inlineHashes: readonly string[] } | { isDev: true; devServerUrl: string };

export function buildContentSecurityPolicy(options: PolicyOptions): string {
  const scripts = options.isDev
    ? ["'unsafe-inline'", "'unsafe-eval'"] // live reloading needs both
    : options.inlineHashes;
  const server = options.isDev ? options.devServerUrl : '';
  const reload = server && [server, server.replace(/^http/, 'ws')].join(' ');
  return [
    "default-src 'self'",
    ["script-src 'self'", ...scripts].join(' '),
    `style-src 'self' 'unsafe-inline' ${FONT_STYLES}`,
    "img-src 'self' data: blob:",
    `font-src 'self' data: ${FONT_FILES}`,
    "media-src 'self' blob: data:",
    ["connect-src 'self'", reload, WEATHER].filter(Boolean).join(' '),
    "worker-src 'self' blob:",
    "base-uri 'self'",
    "object-src 'none'",
    "frame-src 'none'",
  ].join('; ');
}

/** One source expression for each inline script of `html`, in their order. */
export function inlineScriptHashesOf(html: string): string[] {
  return [...html.matchAll(/<script\b([^>]*)>([\s\S]*?)<\/script>/g)]
    .filter(([, attributes = '']) => !/(?:^|\s)src=/.test(attributes))
    .map(([, , body = '']) => `'sha256-${createHash('sha256').update(body).digest('base64')}'`);
}

/** None when the document cannot be read: its inline scripts are blocked, and the rest works. */
export function inlineScriptCspHashes(htmlPath: string): string[] {
  try {
    return inlineScriptHashesOf(readFileSync(htmlPath, 'utf8'));
  } catch {
    return [];
  }
}
