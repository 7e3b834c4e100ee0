// The mark that shows while the page starts.

import './splash.css';
import { createBrandMark } from '../core/brand-mark.ts';

const HOLD = 900; // ms
const FADE = 480;

/** Resolves once it is gone. A second call starts it anew. */
export async function showBootSplash(parent: HTMLElement = document.body): Promise<void> {
  document.getElementById('boot-overlay')?.remove();
  const overlay = document.createElement('div');
  overlay.id = 'boot-overlay';
  const title = document.createElement('div');
  title.className = 'bs-title';
  title.textContent = 'ORVANE';
  overlay.append(createBrandMark({ className: 'bs-mark', partPrefix: 'bs' }), title);
  parent.append(overlay);
  await pause(HOLD);
  overlay.classList.add('fading');
  await pause(FADE);
  overlay.remove();
}

function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
