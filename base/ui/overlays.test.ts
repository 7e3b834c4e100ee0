import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createFocusTrap } from './focus-trap.ts';
import {
  installOverlayFocusTracking,
  pageIsFree,
  registerOverlay,
  registerTransientOverlay,
  topOverlayElement,
  uncoverPage,
} from './overlays.ts';

beforeAll(() => {
  installOverlayFocusTracking();
  installOverlayFocusTracking();
});
const registered: (() => void)[] = [];

beforeEach(() => {
  document.body.innerHTML = `
    <button id="opener">open</button><a id="link" href="#x">link</a><input id="field">
    <div id="panel"><button id="in-panel">p</button><div id="menu"><button id="in-menu">m</button></div></div>
    <div id="dialog"><button id="in-dialog">d</button></div>`;
});
afterEach(() => {
  for (const unregister of registered.splice(0)) unregister();
});

const el = (id: string) => document.getElementById(id) as HTMLElement;

function surface(id: string, onEscape?: () => boolean) {
  const close = () => el(id).classList.remove('on');
  registered.push(registerOverlay({ el: el(id), close, ...(onEscape && { onEscape }) }));
  return { open: () => el(id).classList.add('on') };
}

const open = () => ['panel', 'menu', 'dialog'].filter((id) => el(id).classList.contains('on'));

test('Escape closes what is in front, one surface at a time', async () => {
  const panel = surface('panel');
  const dialog = surface('dialog');
  panel.open();
  await Promise.resolve();
  dialog.open();
  expect(topOverlayElement()).toBe(el('dialog'));
  await userEvent.keyboard('{Escape}');
  expect(open()).toEqual(['panel']);
  await userEvent.keyboard('{Escape}');
  expect([...open(), topOverlayElement()]).toEqual([null]);
});

test('a dialog stays in front of the window that it opens', async () => {
  const [panel, dialog] = [surface('panel'), surface('dialog')];
  el('panel').className = 'wm-win';
  el('dialog').insertAdjacentHTML('beforeend', '<div class="tx-backdrop">.</div>');
  dialog.open();
  await Promise.resolve();
  panel.open();
  await userEvent.keyboard('{Escape}');
  expect(open()).toEqual(['panel']);
});

test('a dialog covers the one that was open before, wherever they stand', async () => {
  const dialogs = [surface('dialog'), surface('panel')];
  for (const id of ['dialog', 'panel']) {
    el(id).style.cssText = 'position: fixed; inset: 0';
    el(id).insertAdjacentHTML('beforeend', '<div class="tx-backdrop">.</div>');
  }
  const inFront = () => document.elementFromPoint(9, 90)?.closest('#dialog, #panel')?.id;
  for (const [at, id] of ['dialog', 'panel'].entries()) {
    dialogs[at]!.open();
    await Promise.resolve();
    expect(inFront()).toBe(id);
  }
});

test('a click into a surface puts it in front, the innermost first', async () => {
  const surfaces = ['panel', 'menu', 'dialog'].map((id) => surface(id));
  for (const { open } of surfaces) {
    open();
    await Promise.resolve();
  }
  await userEvent.click(el('in-menu'));
  expect(topOverlayElement()).toBe(el('menu'));
  await userEvent.click(el('in-panel'));
  expect(topOverlayElement()).toBe(el('panel'));
});

test('a part in use closes before a docked surface that counts only while it is used', async () => {
  surface('menu').open();
  const dock = el('panel');
  dock.classList.add('on');
  registered.push(
    registerOverlay({
      el: dock,
      close: () => dock.classList.remove('on'),
      isOpen: () => dock.classList.contains('on') && dock.contains(document.activeElement),
    }),
  );
  el('in-menu').focus();
  await userEvent.keyboard('{Escape}');
  expect(open()).toEqual(['panel']);
});

test('the focus goes back to the control that opened the surface', async () => {
  const panel = surface('panel');
  el('opener').onclick = panel.open;
  await userEvent.click(el('opener'));
  await Promise.resolve();
  el('in-panel').focus();
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(el('opener'));
});

test('where the control was a row that has gone, the row that Tab reaches gets the focus', async () => {
  const panel = surface('panel');
  const list = document.createElement('div');
  list.dataset.rowList = '';
  list.innerHTML = '<button id="row">a</button><button id="stop" tabindex="0">b</button>';
  document.body.append(list);
  await userEvent.click(el('row'));
  panel.open();
  await Promise.resolve();
  el('in-panel').focus();
  el('row').remove();
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(el('stop'));
});

test('opened from the keyboard, it goes back to the element that had it', async () => {
  const panel = surface('panel');
  await userEvent.click(el('opener'));
  await userEvent.tab();
  expect(document.activeElement).toBe(el('link'));
  panel.open();
  await Promise.resolve();
  el('in-panel').focus();
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(el('link'));
});

test('who was on the page itself is there again, and not in a field of long ago', async () => {
  const { open } = surface('panel');
  await userEvent.click(el('field'));
  document.body.insertAdjacentHTML('beforeend', '<canvas id="map"></canvas>');
  await userEvent.click(el('map'));
  open();
  el('in-panel').focus();
  await Promise.resolve();
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).not.toBe(el('field'));
});

test('whoever was writing in a window gets the caret back, also from a dialog opened by mouse', async () => {
  const dialog = surface('dialog');
  surface('panel').open();
  await Promise.resolve();
  el('panel').innerHTML = '<input id="text">';
  el('opener').ariaHasPopup = 'dialog';
  el('opener').onclick = dialog.open;
  await userEvent.click(el('text'));
  for (const open of [dialog.open, () => userEvent.click(el('opener'))]) {
    await open();
    await Promise.resolve();
    el('in-dialog').focus();
    await userEvent.keyboard('{Escape}');
    expect(document.activeElement).toBe(el('text'));
  }
});

test('the focus stays with a user who has moved on', async () => {
  const panel = surface('panel');
  el('opener').onclick = panel.open;
  await userEvent.click(el('opener'));
  await Promise.resolve();
  await userEvent.click(el('field'));
  await userEvent.keyboard('{Escape}');
  expect([...open(), document.activeElement]).toEqual([el('field')]);
});

test('a surface may take Escape for itself, and an editor before it', async () => {
  surface('panel', () => true).open();
  await userEvent.keyboard('{Escape}');
  expect(open()).toEqual(['panel']);
  registered.splice(0).forEach((unregister) => void unregister());
  surface('dialog').open();
  const keep = (event: Event) => event.preventDefault();
  el('field').addEventListener('keydown', keep);
  el('field').focus();
  await userEvent.keyboard('{Escape}');
  expect(open()).toContain('dialog');
});

test('a menu made for one use gives the focus back when it goes', async () => {
  await userEvent.click(el('opener'));
  const menu = document.createElement('div');
  menu.innerHTML = '<button>item</button>';
  document.body.append(menu);
  const leave = registerTransientOverlay({ el: menu, close: () => menu.remove() });
  menu.querySelector('button')?.focus();
  await userEvent.keyboard('{Escape}');
  leave();
  expect(document.activeElement).toBe(el('opener'));
});

test('Tab never leads behind a dialog that covers the page', async () => {
  el('dialog').innerHTML =
    '<div class="tx-backdrop">.</div><input id="first"><button>last</button>';
  surface('dialog').open();
  el('first').focus();
  await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(el('dialog').querySelector('button'));
  await userEvent.tab();
  expect(document.activeElement).toBe(el('first'));
});

test('Tab stays inside a trapped dialog, and the page comes back as it was', async () => {
  el('panel').inert = true;
  el('opener').focus();
  el('dialog').innerHTML =
    '<button data-slot="close">x</button><button hidden>h</button><button>last</button>';
  const [first, , last] = el('dialog').querySelectorAll('button');
  const onEscape = vi.fn();
  const trap = createFocusTrap(el('dialog'), { onEscape });
  trap.activate();
  trap.activate();
  expect([el('field').inert, document.activeElement]).toEqual([true, first]);
  await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(last);
  await userEvent.tab();
  expect(document.activeElement).toBe(first);
  await userEvent.keyboard('{Escape}');
  expect(onEscape).toHaveBeenCalledOnce();
  trap.deactivate();
  expect([el('field').inert, el('panel').inert, document.activeElement]).toEqual([
    false,
    true,
    el('opener'),
  ]);
});

test('what covers the page makes way, unless it has a tab or must not be left', () => {
  const cover = (onEscape: () => boolean) => {
    const el = document.createElement('div');
    el.className = 'on';
    el.innerHTML = '<div class="tx-backdrop">x</div>';
    document.body.append(el);
    const forget = registerOverlay({ el, close: () => el.classList.remove('on'), onEscape });
    return { el, forget };
  };
  let typed = 'fog';
  const search = cover(() => {
    const hadText = typed !== '';
    typed = '';
    return hadText;
  });
  const setup = cover(() => true);
  const tabbed = cover(() => false);
  tabbed.el.classList.add('wm-win');
  uncoverPage();
  const surfaces = [search, setup, tabbed];
  expect(surfaces.map(({ el }) => el.className)).toEqual(['', 'on', 'on wm-win']);
  for (const { el, forget } of surfaces) {
    forget();
    el.remove();
  }
});

test('the page is free once nobody has written for a whole second', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const come = vi.fn();
  el('field').focus();
  void pageIsFree().then(come);
  for (const pause of [700, 700]) {
    el('field').blur();
    await vi.advanceTimersByTimeAsync(pause);
    el('field').focus();
    await vi.advanceTimersByTimeAsync(300);
  }
  el('field').blur();
  await vi.advanceTimersByTimeAsync(900);
  expect(come).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(500);
  expect(come).toHaveBeenCalledOnce();
});
