// The mark that shows while the page starts.

import './splash.css';
import { SPLASH_HTML } from './splash-html.ts';

const HOLD = 900; // ms
const FADE = 480;

/** The page came with a splash of its own, which has stood since then. */
let isFirst = true;

/** Resolves once it is gone. A second call starts it anew. */
export async function showBootSplash(parent: HTMLElement = document.body): Promise<void> {
  const standing = document.getElementById('boot-overlay');
  const shownFor = isFirst && standing ? performance.now() : 0;
  if (shownFor === 0) {
    standing?.remove();
    parent.insertAdjacentHTML('beforeend', SPLASH_HTML);
  }
  isFirst = false;
  const overlay = document.getElementById('boot-overlay')!;
  await pause(HOLD - shownFor);
  overlay.classList.add('fading');
  await pause(FADE);
  overlay.remove();
}

function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
