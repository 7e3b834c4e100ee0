// The form that adds a source or changes what is known of one.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { LibrarySource } from '../../common/corpus-graph.ts';
import { LIBRARY_SOURCE_KINDS } from '../../common/views.ts';
import {
  type CoverFile,
  type SourceDetails,
  type SourceFields,
  SourceGoneError,
} from '../operations.ts';
import { kindLabel } from './figures.ts';

export interface SourceFormOptions {
  /** Null for a new source. */
  source: LibrarySource | null;
  details: SourceDetails;
  /** Rejects when nothing was saved. */
  onSave(fields: SourceFields, cover: CoverFile | null): Promise<void>;
  onClose(): void;
}

const EXTENSIONS: Readonly<Record<string, string>> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/jpg': 'jpg',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/svg+xml': 'svg',
};

/** What to say when a source cannot be saved, or not even be read. */
export function saveErrorKey(error: unknown): string {
  return `library.form.${error instanceof SourceGoneError ? 'gone' : 'saveError'}`;
}

/** Rejects when the file cannot be read. */
export async function readCoverFile(file: File): Promise<CoverFile> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  const ending = file.name.slice(file.name.lastIndexOf('.') + 1).toLowerCase();
  return { bytes, ext: EXTENSIONS[file.type] ?? ending };
}

export function createSourceForm({ source, details, onSave, onClose }: SourceFormOptions) {
  const dom = createElement<HTMLFormElement>(`
    <form class="biblio-add-form ctl-menu" novalidate>
      <h3 data-i18n="library.form.${source ? 'headEdit' : 'headAdd'}"></h3>
      ${row('title', '<input class="ctl-field" data-f="title" required autocomplete="off" />')}
      ${row('author', '<input class="ctl-field" data-f="author" autocomplete="off" />')}
      ${row(
        'type',
        `<select class="ctl-field" data-f="kind">${LIBRARY_SOURCE_KINDS.map((kind) => `<option value="${kind}">${escapeHtml(kindLabel(kind))}</option>`).join('')}</select>`,
      )}
      ${row('tags', '<input class="ctl-field" data-f="tags" autocomplete="off" data-i18n-placeholder="library.form.tagsPlaceholder" />')}
      ${row('description', '<textarea class="ctl-field" data-f="description" rows="2"></textarea>')}
      ${source ? '' : COVER_ROW}
      <footer>
        <p class="ui-hint err" role="alert" data-slot="add-err" hidden></p>
        <button type="button" class="btn-ghost" data-slot="add-cancel" data-i18n="library.form.cancel"></button>
        <button type="submit" class="btn-primary biblio-add-save" data-i18n="library.form.save"></button>
      </footer>
    </form>`);
  const field = (name: string) => dom.querySelector<HTMLInputElement>(`[data-f="${name}"]`)!;
  const save = dom.querySelector<HTMLButtonElement>('.biblio-add-save')!;
  const error = dom.querySelector<HTMLElement>('[data-slot="add-err"]')!;
  let cover: CoverFile | null = null;
  let previewUrl = '';

  field('title').value = source?.title ?? '';
  field('author').value = source?.author || details.author || '';
  if (source) field('kind').value = source.kind;
  field('tags').value = details.tags.join(', ');
  field('description').value = details.description ?? '';
  dom.querySelector('[data-slot="add-cancel"]')!.addEventListener('click', onClose);
  dom.addEventListener('submit', (event) => {
    event.preventDefault();
    void submit();
  });
  const drop = dom.querySelector<HTMLElement>('[data-slot="cover-drop"]');
  if (drop) takePictures(drop, takeCover);

  return {
    dom,
    focus: () => field('title').focus(),
    destroy(): void {
      URL.revokeObjectURL(previewUrl);
      dom.remove();
    },
  };

  async function submit(): Promise<void> {
    const text = (name: string) => field(name).value.trim();
    const title = text('title');
    if (!title) {
      fail('library.form.titleRequired');
      field('title').focus();
      return;
    }
    const tags = text('tags');
    const fields: SourceFields = {
      title,
      kind: field('kind').value as LibrarySource['kind'],
      author: text('author') || undefined,
      description: text('description') || undefined,
      ...(tags && { tags: tags.split(',').flatMap((tag) => tag.trim() || []) }),
    };
    error.hidden = true;
    save.disabled = true;
    save.textContent = translate('library.form.saving');
    try {
      await onSave(fields, cover);
    } catch (failure) {
      console.warn('[library] source not saved', failure);
      save.disabled = false;
      save.textContent = translate('library.form.save');
      fail(saveErrorKey(failure));
    }
  }

  function fail(key: string): void {
    error.textContent = translate(key);
    error.hidden = false;
  }

  /** One that cannot be read leaves the picture that was there. */
  async function takeCover(file: File): Promise<void> {
    const taken = await readCoverFile(file).catch(() => null);
    if (!taken) return;
    cover = taken;
    URL.revokeObjectURL(previewUrl);
    previewUrl = URL.createObjectURL(file);
    const image = createElement<HTMLImageElement>('<img class="biblio-cover-prev-img" alt="" />');
    image.src = previewUrl;
    drop?.querySelector('[data-slot="cover-prev"]')?.replaceChildren(image);
  }
}

const COVER_ROW = `
  <div class="biblio-form-row">
    <span class="ui-label" data-i18n="library.form.cover"></span>
    <div class="biblio-cover-drop" data-slot="cover-drop" tabindex="0" role="button" data-i18n-aria-label="library.form.coverDrop">
      <span data-slot="cover-prev" data-i18n="library.form.coverDrop"></span>
      <input type="file" accept="image/*" hidden />
    </div>
    <p class="ui-hint" data-i18n="library.form.coverHint"></p>
  </div>`;

function takePictures(drop: HTMLElement, take: (file: File) => unknown): void {
  const picker = drop.querySelector('input')!;
  const takeFirst = (files: FileList | null | undefined) => {
    const file = files?.[0];
    if (file) void take(file);
  };
  drop.addEventListener('click', () => picker.click());
  drop.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    picker.click();
  });
  picker.addEventListener('click', (event) => event.stopPropagation());
  picker.addEventListener('change', () => takeFirst(picker.files));
  drop.addEventListener('dragover', (event) => {
    event.preventDefault();
    drop.classList.add('over');
  });
  drop.addEventListener('dragleave', () => drop.classList.remove('over'));
  drop.addEventListener('drop', (event) => {
    event.preventDefault();
    event.stopPropagation();
    drop.classList.remove('over');
    takeFirst(event.dataTransfer?.files);
  });
  drop.addEventListener('paste', (event) => {
    const items = [...(event.clipboardData?.items ?? [])];
    const file = items.find(({ type }) => type.startsWith('image/'))?.getAsFile();
    if (!file) return;
    event.preventDefault();
    void take(file);
  });
}

function row(label: string, control: string): string {
  return `<label class="biblio-form-row"><span class="ui-label" data-i18n="library.form.${label}"></span>${control}</label>`;
}
