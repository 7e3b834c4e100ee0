// The settings of the home page's look. Each change shows and is kept at once.

import './settings.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';
import { redrawInPlace } from '#base/ui/redraw.ts';
import {
  type AppearanceGroup,
  appearanceOfBoard,
  clampAppearanceNumber,
  hasBoardOverride,
  readUserName,
  setBoardOverride,
  writeAppearanceValue,
} from '../../../common/dashboard/appearance.ts';
import { type AssetResult, canWriteImages, writeDashboardBackground } from './images.ts';
import {
  boundsOf,
  CHOICES,
  DASHBOARD_SETTINGS_TABS,
  labelKeyOf,
  type SettingsField,
  type SettingsTab,
} from './schema.ts';
import { readDashboardAppearance, writeDashboardAppearance } from './store.ts';
import { isOfferedWallpaper, saveActiveWallpaper, wallpaperPickerHtml } from './wallpaper.ts';

/**
 * onChange is called after each change has been stored, so it can read the new look from storage.
 */
export interface DashboardSettingsOptions {
  root: HTMLElement;
  boardId: string;
  boardLabel: string;
  onChange(): void;
}

/**
 * Width and height must both be exactly this, or the logo is refused.
 */
const LOGO_SIZE_PX = 64;
const TABS = Object.keys(DASHBOARD_SETTINGS_TABS) as SettingsTab[];

/**
 * The close function of the dialog that is open. Each dialog has its own, so comparing with it
 * tells whether that dialog is still the open one.
 */
let closeOpen: (() => void) | undefined;

/**
 * One dialog at a time: opening another closes the one before. The state lives in the variables
 * below; handlers change it, keep it, and call draw where the markup has to follow.
 */
export function openDashboardSettings(options: DashboardSettingsOptions): void {
  closeOpen?.();
  const { boardId, boardLabel, onChange } = options;
  // Read once on opening. Each change is made on this copy, and the whole of it is written back.
  let appearance = readDashboardAppearance();
  let tab: SettingsTab = 'general';
  /** Why a picture was refused, until something else is shown. */
  let complaint: { about: 'logoImage' | 'image'; text: string } | undefined;

  const dom = createElement(`
    <div class="tx-modal-root dash-modal-root">
      <div class="tx-backdrop dash-modal-backdrop"></div>
      <div class="tx-modal dash-modal" role="dialog" aria-modal="true" tabindex="-1" data-i18n-aria-label="dashset.title"></div>
    </div>`);
  const dialog = dom.querySelector<HTMLElement>('.dash-modal')!;
  const unregister = registerTransientOverlay({ el: dom, close });
  closeOpen = close;
  draw();
  document.body.append(dom);
  // The class comes a frame after the dialog was put into the page, so that a transition has a
  // state to start from. Focus also needs the element to be in the document.
  requestAnimationFrame(() => {
    dom.classList.add('on');
    dialog.focus({ preventScroll: true });
  });

  function close(): void {
    // A second call does nothing, and neither does a late call from a dialog that another has
    // replaced; it must not clear the newer one's closeOpen.
    if (closeOpen !== close) return;
    closeOpen = undefined;
    dom.remove();
    unregister();
  }

  // Storage is written before onChange is called, so that whoever listens does not read the old
  // look.
  function keep(changed: typeof appearance): void {
    appearance = changed;
    writeDashboardAppearance(appearance);
    onChange();
  }

  function write(group: AppearanceGroup, key: string, value: unknown): void {
    keep(writeAppearanceValue(appearance, boardId, group, key, value));
  }

  function draw(): void {
    // Only the content of the dialog is replaced. The listeners sit on the dialog and its root, so
    // they outlive each redraw and need not be attached again.
    redrawInPlace(dialog, () => {
      dialog.innerHTML = dialogHtml();
    });
  }

  function dialogHtml(): string {
    const close = translate('dashgrid.picker.close');
    const tabs = TABS.map(
      (name) =>
        `<button type="button" class="ctl-seg-b" role="tab" aria-selected="${name === tab}" data-tab="${name}">${translate(`dashset.tab.${name}`)}</button>`,
    );
    return `
      <header class="tx-head">
        <span class="tx-title">${translate('dashset.title')}</span>
        <span class="tx-tag">${escapeHtml(translate('dashset.onBoard', { name: boardLabel }))}</span>
        <button type="button" class="ctl-close" data-act="close" aria-label="${close}" title="${close}">${iconHtml('close')}</button>
      </header>
      <div class="tx-body">
        <div class="ctl-seg" role="tablist" aria-label="${translate('dashset.title')}">${tabs.join('')}</div>
        <div role="tabpanel" data-panel="${tab}">${panelHtml()}</div>
      </div>`;
  }

  function panelHtml(): string {
    const fields = DASHBOARD_SETTINGS_TABS[tab].map(fieldHtml).join('');
    // The user's name belongs to no group and has no override for a board, so it is drawn here and
    // not from the schema.
    if (tab === 'general') {
      const label = translate('dashset.general.userName');
      return `
        <label class="dash-set">
          <span>${label}<small class="ui-hint">${translate('dashset.general.userName.hint')}</small></span>
          <input class="ctl-field" data-user-name value="${escapeHtml(appearance.userName)}" maxlength="40" placeholder="${translate('dashset.general.userName.ph')}">
        </label>
        <p class="ui-hint dash-set-note">${translate('dashset.scope.note')}</p>`;
    }
    // The pictures are not among the schema's fields, because they need a file input and a button
    // to clear them.
    if (tab === 'header') return imageHtml('logoImage') + fields;
    if (tab === 'background') return wallpaperHtml() + imageHtml('image') + fields;
    return fields;
  }

  // What holds for this board, not just the value shared by all boards.
  function currentValue({ group, key }: Pick<SettingsField, 'group' | 'key'>): unknown {
    return (appearanceOfBoard(appearance, boardId)[group] as Record<string, unknown>)[key];
  }

  function fieldHtml(field: SettingsField): string {
    const { group, key, hasHint } = field;
    const name = labelKeyOf(field);
    // Whether the board has a value of its own; this marks the row and decides what its scope
    // button says.
    const isOwn = hasBoardOverride(appearance, boardId, group, key);
    const hint = hasHint ? `<small class="ui-hint">${translate(`${name}.hint`)}</small>` : '';
    return `
      <div class="dash-set ${isOwn ? 'is-over' : ''}">
        <span id="set-${group}-${key}">${translate(name)}${hint}</span>
        ${controlHtml(field, `data-field="${group}.${key}" aria-labelledby="set-${group}-${key}"`)}
        ${scopeHtml(group, key, isOwn)}
      </div>`;
  }

  function controlHtml(field: SettingsField, attributes: string): string {
    const value = currentValue(field);
    if (field.kind === 'range') {
      const bounds = boundsOf(field);
      // A stored value that is out of range or no number still gives the slider a usable position;
      // the lower bound is the fallback.
      const number = clampAppearanceNumber(value, bounds, bounds[0]);
      return `<span class="dash-set-range"><input type="range" min="${bounds[0]}" max="${bounds[1]}" value="${number}" ${attributes}><output>${number} ${field.unit}</output></span>`;
    }
    if (field.kind === 'bool') {
      return `<input type="checkbox" ${value === true ? 'checked' : ''} ${attributes}>`;
    }
    if (field.kind === 'text') {
      // The text is typed by the user and goes into an attribute, so it has to be escaped.
      return `<input class="ctl-field" value="${escapeHtml(String(value))}" placeholder="${translate(`${labelKeyOf(field)}.ph`)}" maxlength="120" ${attributes}>`;
    }
    const options = CHOICES.map(
      (choice) =>
        `<option value="${choice.value}" ${choice.value === value ? 'selected' : ''}>${translate(choice.labelKey)}</option>`,
    );
    return `<select class="ctl-field" ${attributes}>${options.join('')}</select>`;
  }

  // The button shows the present scope, and a click on it switches to the other one.
  function scopeHtml(group: AppearanceGroup, key: string, isOwn: boolean): string {
    const scope = isOwn ? 'board' : 'global';
    const tip = escapeHtml(translate(`dashset.scope.${scope}.tip`, { name: boardLabel }));
    return `<button type="button" class="btn-ghost btn-sm dash-scope" aria-pressed="${isOwn}" data-scope="${group}.${key}" title="${tip}">${translate(`dashset.scope.${scope}`)}</button>`;
  }

  function wallpaperHtml(): string {
    return `
      <div class="dash-set">
        <span>${translate('wallpaper.title')}<small class="ui-hint">${translate('wallpaper.hint')}</small></span>
        ${wallpaperPickerHtml((id) => translate(`wallpaper.name.${id}`))}
      </div>`;
  }

  /** The logo stands for the whole universe; the background may differ from board to board. */
  function imageHtml(key: 'logoImage' | 'image'): string {
    const isLogo = key === 'logoImage';
    const group = isLogo ? 'header' : 'background';
    const value = currentValue({ group, key }) as string | null;
    const isOwn = hasBoardOverride(appearance, boardId, group, key);
    const none = isLogo ? '' : translate(isOwn ? 'dashset.bg.none' : 'dashset.bg.default');
    // A complaint takes the place of the path until it is cleared. Without either, the background
    // says whether the board has chosen to have no picture or just follows the default.
    const said = complaint?.about === key ? complaint.text : (value ?? none);
    const label = translate(isLogo ? 'dashset.header.logoImage' : 'dashset.bg.image');
    const hint = isLogo
      ? `<small class="ui-hint">${translate('dashset.header.logoImage.hint', { px: LOGO_SIZE_PX })}</small>`
      : '';
    // Without a bridge that can write, a hint stands where the file input would be.
    const choose = canWriteImages()
      ? `<label class="btn-secondary btn-sm dash-file">${translate('dashcfg.media.choose')}<input type="file" accept="image/*" data-image="${key}" aria-label="${label}"></label>`
      : `<span class="ui-hint">${translate(isLogo ? 'dashcfg.media.err.no-bridge' : 'dashset.bg.unavailable')}</span>`;
    return `
      <div class="dash-set ${isOwn ? 'is-over' : ''}">
        <span>${label}${hint}</span>
        <div class="dash-set-image">
          <span class="ui-hint ${complaint?.about === key ? 'err' : ''}" role="status">${escapeHtml(said)}</span>
          ${choose}
          <button type="button" class="btn-ghost btn-sm" data-clear="${key}" ${value ? '' : 'disabled'}>${translate('dashset.bg.clear')}</button>
        </div>
        ${isLogo ? '' : scopeHtml(group, key, isOwn)}
      </div>`;
  }

  async function takeImage(key: 'logoImage' | 'image', file: File): Promise<void> {
    const group = key === 'logoImage' ? 'header' : 'background';
    // The size of a logo is checked before the copy is made, so a refused one never reaches the
    // vault.
    const refused = key === 'logoImage' ? await logoRefusal(file) : undefined;
    const result = refused === undefined ? await writeDashboardBackground(file) : undefined;
    // Checking and copying take time. If the dialog was closed or replaced meanwhile, its old copy
    // of the look must not be written over what is stored now.
    if (closeOpen !== close) return;
    complaint = undefined;
    // Either there is a refusal or there is a result, never both, which is why the result can be
    // taken as present in the other branch.
    if (result?.ok) write(group, key, result.path);
    else complaint = { about: key, text: refused ?? refusalText(result!) };
    draw();
  }

  // Runs with each key press and each step of a slider. It does not redraw, so the caret and the
  // slider being dragged are left alone.
  dialog.addEventListener('input', ({ target }) => {
    const input = target as HTMLInputElement;
    // The attribute has no value and reads as an empty string, so it is compared with undefined
    // and not tested for truth.
    if (input.dataset.userName !== undefined) {
      keep({ ...appearance, userName: readUserName(input.value) });
      return;
    }
    const field = fieldNamed(input.dataset.field);
    // File inputs raise this event too; they name no field and are left to the change listener.
    if (!field) return;
    if (field.kind !== 'range') {
      write(field.group, field.key, field.kind === 'bool' ? input.checked : input.value);
      return;
    }
    const bounds = boundsOf(field);
    const number = clampAppearanceNumber(input.value, bounds, bounds[0]);
    write(field.group, field.key, number);
    // The output follows its slider directly in the markup and is updated by hand, as nothing is
    // redrawn here. Moving it in controlHtml would break this line.
    input.nextElementSibling!.textContent = `${number} ${field.unit}`;
  });
  dialog.addEventListener('change', ({ target }) => {
    const input = target as HTMLInputElement;
    // Text fields and selects also raise change events but have no files. A choice that was
    // cancelled leaves the list empty.
    const [file] = input.files ?? [];
    if (file) void takeImage(input.dataset.image as 'logoImage' | 'image', file);
  });
  // Listens on the root, because the backdrop lies outside the dialog.
  dom.addEventListener('click', ({ target }) => {
    const element = target as Element;
    // A click may land on the icon within a button, so the button around it is looked for.
    const button = element.closest<HTMLElement>('button');
    const { act, tab: chosen, scope, clear, wallpaperPick } = button?.dataset ?? {};
    if (act === 'close' || element.classList.contains('tx-backdrop')) close();
    else if (chosen) {
      tab = chosen as SettingsTab;
      // The complaint was about a picture chosen before; it should not be there when the user
      // comes back to the tab.
      complaint = undefined;
      draw();
    } else if (clear) {
      write(clear === 'logoImage' ? 'header' : 'background', clear, null);
      draw();
    } else if (scope) {
      const [group, key] = scope.split('.') as [AppearanceGroup, string];
      const isOwn = hasBoardOverride(appearance, boardId, group, key);
      // Turning the override on takes over the value that is shown, so nothing looks different at
      // first: a blur of 30 for all boards becomes this board's own 30. Passing undefined gives
      // the override up.
      const value = isOwn ? undefined : currentValue({ group, key });
      keep(setBoardOverride(appearance, boardId, group, key, value));
      draw();
    } else if (isOfferedWallpaper(wallpaperPick)) {
      // The chosen picture is cleared at once, while the wallpaper is saved in its own time. The
      // redraw waits for that, and is left out if the dialog has been closed by then.
      write('background', 'image', null);
      void saveActiveWallpaper(wallpaperPick).then(() => closeOpen === close && draw());
    }
  });
}

function fieldNamed(name: string | undefined): SettingsField | undefined {
  const fields: SettingsField[] = Object.values(DASHBOARD_SETTINGS_TABS).flat();
  // The key alone would not do: both the style and the background have a "blur".
  return fields.find(({ group, key }) => `${group}.${key}` === name);
}

function refusalText(result: AssetResult): string {
  if (result.ok) return '';
  // Only a file that is too big brings a number, the limit in MiB, for its message to name.
  const values = 'mb' in result ? { mb: result.mb } : {};
  return translate(`dashcfg.media.err.${result.reason}`, values);
}

/** Undefined for a picture that can be the logo. */
async function logoRefusal(file: File): Promise<string | undefined> {
  const url = URL.createObjectURL(file);
  try {
    const image = new Image();
    image.src = url;
    // Rejects for a file that cannot be decoded as a picture, which the catch below reports as
    // unsupported.
    await image.decode();
    const { naturalWidth: w, naturalHeight: h } = image;
    // The natural size is the file's own, whatever the page would show: 64 by 64 passes, 128 by
    // 128 is refused even though it is square.
    const isRight = w === LOGO_SIZE_PX && h === LOGO_SIZE_PX;
    const size = { px: LOGO_SIZE_PX, w, h };
    return isRight ? undefined : translate('dashset.header.logoImage.badSize', size);
  } catch {
    return translate('dashcfg.media.err.unsupported');
  } finally {
    // Runs on each way out, so the object URL is released for refused and unreadable files too.
    URL.revokeObjectURL(url);
  }
}
