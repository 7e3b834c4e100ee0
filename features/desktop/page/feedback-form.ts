// The form by which people write to the maker, with a picture of the window if they like.

import './feedback-form.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { currentTheme } from '#base/page/theme.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import type { FeedbackRequest, FeedbackScreenshot } from '#contract/channels/desktop.ts';

/**
 * The buttons are made in this order, and the first is chosen at the start.
 */
const FEEDBACK_KINDS = ['bug', 'idea', 'other'] as const;
const FEEDBACK_MESSAGE_MAX = 4000;
const FEEDBACK_EMAIL_MAX = 200;
/**
 * Must outlast the transitions that should be gone from the picture, yet it delays the capture
 * when one goes on longer.
 */
const LONGEST_MOTION_MS = 500;

/** Opens on `feedback:open`. What was typed stays until it is sent. */
export function createFeedbackModal() {
  const dom = createElement(MARKUP);
  document.body.append(dom);
  // The `!` rests on MARKUP: a name that is missing there gives null, which fails only where it is
  // used.
  const slot = <Kind extends HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`[data-slot="${name}"]`)!;
  const kinds = [...dom.querySelectorAll<HTMLButtonElement>('[data-type]')];
  const message = slot<HTMLTextAreaElement>('message');
  const email = slot<HTMLInputElement>('email');
  const wantsPicture = slot<HTMLInputElement>('wanted');
  const preview = slot<HTMLImageElement>('preview');
  const retake = slot<HTMLButtonElement>('retake');
  const send = slot<HTMLButtonElement>('send');

  let isOpen = false;
  let isSending = false;
  let screenshot: FeedbackScreenshot | undefined;
  /** Of the latest capture; undefined when none is under way. */
  let capturing: symbol | undefined;

  // One listener serves all buttons. `closest` finds the button even when its icon was hit. A
  // button that is neither a kind, retake nor send is the one that closes; a click elsewhere
  // inside the dialog does nothing.
  dom.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    if (button?.dataset.type) chooseKind(button);
    else if (button === retake) void capture();
    else if (button === send) void submit();
    else if (button || (target as Element).matches('.tx-backdrop')) close();
  });
  wantsPicture.addEventListener('change', () => {
    if (wantsPicture.checked) void capture();
    else dropPicture();
  });
  registerOverlay({ el: dom, close, isOpen: () => isOpen });
  eventBus.on('feedback:open', open);
  chooseKind(kinds[0]!);
  return { open, close, isOpen: () => isOpen };

  // Opening an open form changes nothing, so a second event neither restarts the capture nor wipes
  // the status.
  function open(): void {
    if (isOpen) return;
    isOpen = true;
    say('');
    preview.alt = translate('feedback.screenshot.preview');
    // Setting it from code fires no `change`, so the capture is started by hand below.
    wantsPicture.checked = true;
    dom.classList.add('on');
    message.focus();
    void capture();
  }

  // Dropping the picture also ends a capture under way. Message, address and kind are left alone,
  // so they are there at the next opening.
  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    dropPicture();
    dom.classList.remove('on');
  }

  function chooseKind(chosen: HTMLButtonElement): void {
    for (const button of kinds) {
      button.classList.toggle('on', button === chosen);
      // More than a hint for screen readers: submit() reads the chosen kind from here.
      button.ariaChecked = String(button === chosen);
    }
  }

  /** Whatever is being captured comes too late. */
  function dropPicture(): void {
    capturing = screenshot = undefined;
    sayOfPicture('');
    refresh();
  }

  // Each call takes a fresh symbol as its turn and puts it in `capturing`. Closing, unticking or a
  // retake replaces or clears it, so an older call sees after its waits that it is no longer the
  // latest and leaves without touching the form.
  async function capture(): Promise<void> {
    dropPicture();
    const turn = (capturing = Symbol());
    sayOfPicture('feedback.screenshot.capturing');
    refresh();
    // A frame callback runs before its frame is painted. The second one therefore comes after a
    // frame in which the class `fb-capturing` from refresh() was applied.
    await displayFrame();
    await displayFrame();
    await endOfMotion();
    // Checked before the call, so that no picture is taken for a form that was closed meanwhile.
    if (capturing !== turn) return;
    const take = getOrvane()?.feedback?.captureScreenshot;
    // A rejection becomes undefined and ends like a refused answer, with the error text and the
    // box still ticked, so that a retake is possible.
    const answer = await take?.().catch(() => undefined);
    // Checked again, because the form may have changed while the picture was on its way.
    if (capturing !== turn) return;
    capturing = undefined;
    if (answer?.ok) screenshot = answer.screenshot;
    // Where no picture can be taken, a ticked box would keep the send button disabled for good.
    if (!take) wantsPicture.checked = false;
    if (screenshot) sayOfPicture('');
    else sayOfPicture(take ? 'feedback.screenshot.error' : 'feedback.screenshot.unavailable');
    refresh();
  }

  // Derives the state of the controls from `capturing`, `isSending`, `screenshot` and the box.
  // Whoever changes one of these has to call it afterwards.
  function refresh(): void {
    const isCapturing = capturing !== undefined;
    dom.classList.toggle('fb-capturing', isCapturing);
    retake.hidden = !wantsPicture.checked;
    retake.disabled = isCapturing || isSending;
    wantsPicture.disabled = isSending;
    // A ticked box without a picture blocks sending, so nobody sends without the picture they
    // asked for. After a failed capture the user can retake it or untick the box.
    send.disabled = isSending || (wantsPicture.checked && !screenshot);
    preview.hidden = !screenshot;
    if (screenshot) preview.src = `data:image/png;base64,${screenshot.base64}`;
    else preview.removeAttribute('src');
  }

  // Text, kind and picture are read before the wait, so the request holds what was there at the
  // click. The fields are emptied only after a good answer; a failure leaves them for another try.
  async function submit(): Promise<void> {
    const text = message.value.trim();
    if (!text) {
      say('feedback.error.empty', 'err');
      message.focus();
      return;
    }
    const address = email.value.trim();
    // Spreading an empty string or undefined adds no key, so `email` and `screenshot` are absent
    // rather than empty.
    const request: FeedbackRequest = {
      message: text,
      type: kinds.find((button) => button.ariaChecked === 'true')?.dataset.type ?? 'other',
      ...(address && { email: address }),
      ...(screenshot && { screenshot }),
      language: currentLanguage(),
      theme: currentTheme(),
    };
    // Set before refresh(), which disables the button and so prevents a second request while this
    // one runs.
    isSending = true;
    refresh();
    say('feedback.sending', 'busy');
    // Without a bridge the whole chain gives undefined, `catch` included, and that counts as a
    // failure like a rejection does.
    const answer = await getOrvane()
      ?.feedback?.send?.(request)
      .catch(() => undefined);
    isSending = false;
    refresh();
    if (answer?.ok) {
      eventBus.emit('toast:success', { message: translate('feedback.toast.success') });
      message.value = email.value = '';
      say('');
      close();
    } else {
      eventBus.emit('toast:error', { message: translate('feedback.toast.error') });
      say('feedback.toast.error', 'err', false); // the notice has been read out
    }
  }

  function say(key: string, kind = '', isAnnounced = true): void {
    const status = slot('status');
    // Set before the text changes, since it decides whether that change is read out.
    status.ariaLive = isAnnounced ? 'polite' : 'off';
    status.className = `tx-status ${kind}`;
    // An empty key clears the line and is not looked up.
    status.textContent = key && translate(key);
  }

  function sayOfPicture(key: string): void {
    slot('picture-state').textContent = key && translate(key);
  }
}

function displayFrame(): Promise<unknown> {
  return new Promise(requestAnimationFrame);
}

/** What led here, such as the command bar, may still be fading out over the window. */
async function endOfMotion(): Promise<void> {
  // Transitions come to an end, whereas a CSS animation may repeat for ever and is left out.
  const transitions = document.getAnimations().filter((motion) => motion instanceof CSSTransition);
  // `finished` rejects when a transition is cancelled, for instance because its element goes; that
  // counts as ended, too.
  const ended = Promise.allSettled(transitions.map(({ finished }) => finished));
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, LONGEST_MOTION_MS))]);
}

/**
 * The `data-slot` names and `data-type` values are what the code above looks up, so rename them in
 * both places. The limits are enforced here alone, by `maxlength`. The preview starts hidden and
 * without a source until refresh() gives it one.
 */
const MARKUP = `
  <div id="feedback-modal" class="tx-modal-root">
    <div class="tx-backdrop"></div>
    <div class="tx-modal fb-modal" role="dialog" aria-modal="true" aria-label="Feedback">
      <header class="tx-head">
        <h2 class="tx-title">Feedback</h2>
        <span class="tx-status" data-slot="status" aria-live="polite"></span>
        <button type="button" class="ctl-close" data-i18n-aria-label="common.close" data-i18n-title="common.closeEsc">${iconHtml('close')}</button>
      </header>
      <div class="tx-body">
        <p class="ui-hint" data-i18n="feedback.intro"></p>
        <div class="ctl-seg" role="radiogroup" data-i18n-aria-label="feedback.type">
          ${FEEDBACK_KINDS.map((kind) => `<button type="button" class="ctl-seg-b" role="radio" data-type="${kind}" data-i18n="feedback.type.${kind}"></button>`).join('')}
        </div>
        <textarea class="ctl-field" data-slot="message" rows="6" maxlength="${FEEDBACK_MESSAGE_MAX}" data-i18n-placeholder="feedback.message.placeholder" data-i18n-aria-label="feedback.message.placeholder"></textarea>
        <input class="ctl-field" data-slot="email" type="email" maxlength="${FEEDBACK_EMAIL_MAX}" autocomplete="off" spellcheck="false" data-i18n-placeholder="feedback.email.placeholder" data-i18n-aria-label="feedback.email.placeholder" />
        <div class="fb-screenshot">
          <input type="checkbox" id="fb-wanted" data-slot="wanted" aria-describedby="fb-warning" />
          <label for="fb-wanted" data-i18n="feedback.screenshot.label"></label>
          <button type="button" class="btn-ghost btn-sm" data-slot="retake" data-i18n="feedback.screenshot.retake"></button>
          <p class="ui-hint" id="fb-warning" data-i18n="feedback.screenshot.warning"></p>
          <p class="ui-hint" data-slot="picture-state" aria-live="polite"></p>
          <img data-slot="preview" hidden />
        </div>
      </div>
      <footer class="tx-foot">
        <p class="ui-hint fb-privacy" data-i18n="feedback.privacy"></p>
        <button type="button" class="btn-primary" data-slot="send" data-i18n="feedback.send"></button>
      </footer>
    </div>
  </div>`;
