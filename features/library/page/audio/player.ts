// Plays a recording of the vault in a bar at the foot of the window, and goes on where one stopped.

import './player.css';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { recordOf } from '#base/common/records.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { baseName } from '#vault/common/paths/entries.ts';

export interface AudioOptions {
  /** Defaults to the name of the file. */
  title?: string;
  /** A text of the vault. */
  transcriptPath?: string;
  /** Somebody asked to hear it. Else it waits for the listener. */
  plays?: boolean;
}

const SPEEDS = [0.75, 1, 1.25, 1.5, 2] as const;
const SKIP_SECONDS = 15;
/** A file left so near to its end begins anew. */
const END_SECONDS = 5;
const SCRUB_STEPS = 1000;
const SAVE_EVERY_SECONDS = 5;
/** All but the window that shows the file: cards and the ritual turn with it, too. */
const PRESSED_BY_SPACE = 'button, a, summary, [role]:not(.fpv-modal)';

export function createAudioPlayer() {
  const dom = createElement(`
    <div id="audio-player">
      <section class="ap-expanded" hidden>
        <header class="ap-expanded-head">
          <span class="tx-tag">${iconHtml('headphones')} Audio</span>
          <h2 class="ap-title-big"></h2>
          <button type="button" class="ap-collapse btn-icon btn-sm" data-i18n-aria-label="common.close">↧</button>
        </header>
        <div class="ap-transcript"></div>
      </section>
      <div class="ap-bar">
        ${button('ap-cover', 'music', 'data-i18n-title="audio.expand" data-i18n-aria-label="audio.expand"')}
        <div class="ap-info"><span class="ap-title"></span><span class="ap-time">0:00 / 0:00</span></div>
        ${button('ap-skip-back', 'rewind', 'title="-15s" aria-label="-15s"')}
        ${button('ap-play', 'play', 'data-i18n-title="audio.playPause" data-i18n-aria-label="audio.playPause"')}
        ${button('ap-skip-fwd', 'forward', 'title="+15s" aria-label="+15s"')}
        <button type="button" class="ap-rate btn-ghost btn-sm" data-i18n-title="audio.speed">1.0×</button>
        <div class="ap-scrub"><div class="ap-scrub-fill"></div><input type="range" class="ap-scrub-input" min="0" max="${SCRUB_STEPS}" value="0" data-i18n-aria-label="audio.position" /></div>
        <button type="button" class="ap-close ctl-close" data-i18n-title="common.close" data-i18n-aria-label="common.close">✕</button>
      </div>
    </div>`);
  document.body.append(dom);
  const part = <Kind extends HTMLElement>(name: string) => dom.querySelector<Kind>(`.ap-${name}`)!;
  const [expanded, scrub] = [part('expanded'), part<HTMLInputElement>('scrub-input')];
  const audio = new Audio();
  audio.preload = 'metadata';
  let isOpen = false;
  let current: string | null = null;
  let speed = SPEEDS.indexOf(1);
  let openings = 0;
  let savedAt = 0;

  const presses: Readonly<Record<string, () => void>> = {
    cover() {
      expanded.hidden = !expanded.hidden;
    },
    collapse() {
      expanded.hidden = true;
    },
    play: toggle,
    'skip-back': () => skip(-SKIP_SECONDS),
    'skip-fwd': () => skip(SKIP_SECONDS),
    rate: () => changeSpeed(1),
    close,
  };
  for (const [name, press] of Object.entries(presses)) part(name).addEventListener('click', press);
  scrub.addEventListener('input', () => {
    const { duration } = audio;
    if (Number.isFinite(duration)) {
      audio.currentTime = (Number(scrub.value) / SCRUB_STEPS) * duration;
    }
  });
  for (const event of ['timeupdate', 'loadedmetadata']) {
    audio.addEventListener(event, showProgress);
  }
  for (const event of ['play', 'pause', 'ended']) {
    audio.addEventListener(event, () => {
      part('play').innerHTML = iconHtml(audio.paused ? 'play' : 'pause');
      savePosition();
    });
  }
  audio.addEventListener('error', () => {
    if (!audio.hasAttribute('src')) return;
    console.error('[audio-player] error', audio.error);
    fail(translate('audio.error.playback'));
  });
  document.addEventListener('keydown', onKey);
  return { open, close, isOpen: () => isOpen };

  async function open(path: string, options: AudioOptions = {}): Promise<void> {
    const { title, transcriptPath, plays = false } = options;
    const opening = ++openings;
    const isLate = () => opening !== openings;
    showTitle(title ?? baseName(path));
    isOpen = true;
    dom.classList.add('on');
    document.body.classList.add('with-audio-player');
    const { app, vault } = getOrvane() ?? {};
    try {
      const url = await app?.fileURL?.(path);
      if (isLate()) return;
      if (!url) {
        fail(translate('audio.error.notFound'));
        return;
      }
      savePosition();
      current = path;
      savedAt = 0;
      audio.src = url;
      audio.playbackRate = SPEEDS[speed]!;
      resumeAt(Number(positions()[path]) || 0, isLate);
      if (plays) toggle();
      showTranscript('');
      const transcript = transcriptPath && (await vault?.readSafe?.(transcriptPath));
      if (transcript && !isLate()) showTranscript(transcript);
    } catch (error) {
      const said = error instanceof Error && error.message;
      if (!isLate()) fail(said || translate('audio.error.error'));
    }
  }

  function close(): void {
    if (!isOpen) return;
    openings++;
    isOpen = false;
    audio.pause();
    savePosition();
    dom.classList.remove('on');
    document.body.classList.remove('with-audio-player');
    expanded.hidden = true;
  }

  function resumeAt(seconds: number, isLate: () => boolean): void {
    if (seconds <= 1) return;
    const resume = () => {
      if (!isLate() && seconds < audio.duration - END_SECONDS) audio.currentTime = seconds;
    };
    audio.addEventListener('loadedmetadata', resume, { once: true });
  }

  function showProgress(): void {
    const { currentTime, duration } = audio;
    part('time').textContent =
      `${formatPlaybackTime(currentTime)} / ${formatPlaybackTime(duration)}`;
    const share = Number.isFinite(duration) && duration > 0 ? currentTime / duration : 0;
    scrub.value = String(share * SCRUB_STEPS);
    part('scrub-fill').style.width = `${share * 100}%`;
    if (Math.abs(currentTime - savedAt) >= SAVE_EVERY_SECONDS) savePosition();
  }

  /** Of the file that is loaded. */
  function savePosition(): void {
    const { currentTime } = audio;
    if (current === null || currentTime <= 0) return;
    savedAt = currentTime;
    writeStoredJson('AUDIO_POSITIONS', { ...positions(), [current]: currentTime });
  }

  function toggle(): void {
    if (audio.paused) void audio.play().catch(() => {});
    else audio.pause();
  }

  function skip(seconds: number): void {
    const end = Number.isFinite(audio.duration) ? audio.duration : 0;
    audio.currentTime = Math.max(0, Math.min(end, audio.currentTime + seconds));
  }

  function changeSpeed(step: number): void {
    speed = (speed + step + SPEEDS.length) % SPEEDS.length;
    audio.playbackRate = SPEEDS[speed]!;
    part('rate').textContent = `${SPEEDS[speed]}×`;
  }

  /** Only those that nobody else wants. */
  function onKey(event: KeyboardEvent): void {
    const keys: Readonly<Record<string, () => void>> = {
      ' ': toggle,
      ArrowLeft: () => skip(-SKIP_SECONDS),
      ArrowRight: () => skip(SKIP_SECONDS),
      ArrowUp: () => changeSpeed(1),
      ArrowDown: () => changeSpeed(-1),
    };
    const press = keys[event.key];
    if (!press || !isOpen || event.defaultPrevented || isTypingTarget()) return;
    if (event.metaKey || event.ctrlKey || event.altKey || event.shiftKey) return;
    if (event.key === ' ' && document.activeElement?.matches(PRESSED_BY_SPACE)) return;
    event.preventDefault();
    press();
  }

  function showTitle(text: string): void {
    part('title').textContent = part('title-big').textContent = text;
  }

  function fail(message: string): void {
    part('title').innerHTML = iconHtml('warn');
    part('title').append(` ${message.trim()}`);
  }

  function showTranscript(text: string): void {
    part('transcript').replaceChildren(
      text
        ? textElement('pre', 'ap-transcript-text', text)
        : textElement('p', 'ap-transcript-empty ui-hint', translate('audio.transcript.empty')),
    );
  }
}

/** Whole minutes, and seconds on two digits. */
export function formatPlaybackTime(seconds: number): string {
  if (!Number.isFinite(seconds) || seconds < 0) return '0:00';
  const whole = Math.floor(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

function positions(): Record<string, unknown> {
  return recordOf(readStoredJson<unknown>('AUDIO_POSITIONS', null));
}

function button(className: string, icon: UiIcon, attributes: string): string {
  return `<button type="button" class="${className} btn-icon" ${attributes}>${iconHtml(icon)}</button>`;
}
