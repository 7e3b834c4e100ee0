// Lets the user choose files or folders with the system's own dialog, or with a window of the shell.

import { readdir, stat } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import {
  appleScriptCommand,
  type Finished,
  powerShellCommand,
  runCommand,
  runProgram,
} from '../system/program.ts';
import type { FilePicker } from '../types.ts';
import { type Dialog, escapeText } from './dialog.ts';

/** The chosen paths; undefined when this machine has no dialog of its own. */
export async function pickWithSystem(picker: FilePicker): Promise<string[] | undefined> {
  if (process.platform === 'darwin')
    return linesOf(await runCommand(appleScriptCommand(MAC, JSON.stringify(picker))));
  if (process.platform === 'win32')
    return linesOf(await runCommand(powerShellCommand(WINDOWS, picker)));
  const isKde = /kde/i.test(process.env.XDG_CURRENT_DESKTOP ?? '');
  const programs = [
    () => runProgram('zenity', zenityArguments(picker)),
    () => runProgram('kdialog', kdialogArguments(picker)),
  ];
  for (const run of isKde ? programs.reverse() : programs) {
    const finished = await run();
    if (finished) return linesOf(finished);
  }
  return undefined;
}

/** A cancelled dialog ends with a code, or prints nothing. */
function linesOf(finished: Finished | undefined): string[] | undefined {
  if (finished?.code !== 0) return finished && [];
  return finished.output
    .replace(/\r?\n$/, '')
    .split(/\r?\n/)
    .filter(Boolean);
}

function zenityArguments(picker: FilePicker): string[] {
  const { kind, title, startIn, fileName, filters = [] } = picker;
  const place = fileName ? join(startIn ?? homedir(), fileName) : startIn && `${startIn}/`;
  return [
    '--file-selection',
    `--title=${title}`,
    ...(place ? [`--filename=${place}`] : []),
    ...(kind === 'files' ? ['--multiple', '--separator=\n'] : []),
    ...(kind === 'folder' ? ['--directory'] : []),
    ...(kind === 'save' ? ['--save'] : []),
    ...filters.map(({ name, extensions }) => `--file-filter=${name} | ${patterns(extensions)}`),
  ];
}

function kdialogArguments({
  kind,
  title,
  startIn = homedir(),
  fileName = '',
  filters = [],
}: FilePicker): string[] {
  if (kind === 'folder') return ['--title', title, '--getexistingdirectory', startIn];
  const filter = filters
    .map(({ name, extensions }) => `${name} (${patterns(extensions)})`)
    .join('\n');
  const question = kind === 'save' ? '--getsavefilename' : '--getopenfilename';
  const several = kind === 'files' ? ['--multiple', '--separate-output'] : [];
  return [
    '--title',
    title,
    ...several,
    question,
    join(startIn, fileName),
    ...(filter ? [filter] : []),
  ];
}

function patterns(extensions: readonly string[]): string {
  return extensions.flatMap((name) => [`*.${name}`, `*.${name.toUpperCase()}`]).join(' ');
}

const MAC = `function run([text]) {
  const { kind, title, message, startIn, fileName, filters = [] } = JSON.parse(text);
  const app = Application.currentApplication();
  app.includeStandardAdditions = true;
  app.activate();
  const options = { withPrompt: [title, message].filter(Boolean).join('\\n') };
  if (startIn) options.defaultLocation = Path(startIn);
  if (kind === 'folder') return String(app.chooseFolder(options));
  if (kind === 'save') return String(app.chooseFileName({ ...options, defaultName: fileName }));
  const types = filters.flatMap(({ extensions }) => extensions);
  if (types.length > 0) options.ofType = types;
  options.multipleSelectionsAllowed = kind === 'files';
  return [app.chooseFile(options)].flat().map(String).join('\\n');
}`;

const WINDOWS = `
  Add-Type -AssemblyName System.Windows.Forms
  if ($data.kind -eq 'folder') {
    $dialog = New-Object Windows.Forms.FolderBrowserDialog
    $dialog.Description = "$($data.title)  $($data.message)".Trim()
    if ($data.startIn) { $dialog.SelectedPath = $data.startIn }
  } else {
    if ($data.kind -eq 'save') { $dialog = New-Object Windows.Forms.SaveFileDialog }
    else { $dialog = New-Object Windows.Forms.OpenFileDialog; $dialog.Multiselect = $data.kind -eq 'files' }
    $dialog.Title = $data.title
    if ($data.startIn) { $dialog.InitialDirectory = $data.startIn }
    if ($data.fileName) { $dialog.FileName = $data.fileName }
    $dialog.Filter = (@($data.filters) | Where-Object { $_ } | ForEach-Object {
      $_.name + '|' + ((@($_.extensions) | ForEach-Object { '*.' + $_ }) -join ';') }) -join '|'
  }
  $owner = New-Object Windows.Forms.Form -Property @{ TopMost = $true }
  if ($dialog.ShowDialog($owner) -ne 'OK') { exit 1 }
  if ($data.kind -eq 'folder') { $dialog.SelectedPath } else { $dialog.FileNames }`;

/** The folder itself, or the first one above it that is there. */
export async function nearestFolder(path: string): Promise<string> {
  const folder = resolve(path);
  const isThere = await stat(folder).then(
    (found) => found.isDirectory(),
    () => false,
  );
  return isThere || dirname(folder) === folder ? folder : nearestFolder(dirname(folder));
}

interface Listing {
  folder: string;
  names: { name: string; path: string; isFolder: boolean }[];
}

/** A plain list of folders and files, for machines without a dialog of their own. */
export function pickerDialog(
  picker: FilePicker,
  labels: { accept: string; cancel: string },
): Dialog {
  const { title, message, kind, startIn = homedir(), buttonLabel = labels.accept } = picker;
  const { fileName = '', cancelLabel = labels.cancel } = picker;
  return {
    title,
    width: 560,
    height: 440,
    body: `<main><h1>${escapeText(title)}</h1>${message ? `<p>${escapeText(message)}</p>` : ''}
<input value="${escapeText(startIn)}" aria-label="${escapeText(title)}" spellcheck="false" autofocus>
<ul role="listbox" aria-label="${escapeText(title)}" tabindex="0"></ul></main>
<footer><button id="cancel">${escapeText(cancelLabel)}</button>
<button id="accept" class="lit">${escapeText(buttonLabel)}</button></footer>`,
    script: `(${installPicker})(${JSON.stringify(kind)}, ${JSON.stringify(fileName)})`,
    onAsk: (folder) => listFolder(String(folder), picker),
  };
}

async function listFolder(folder: string, { kind, filters = [] }: FilePicker): Promise<Listing> {
  const wanted = filters.flatMap(({ extensions }) => extensions.map((name) => `.${name}`));
  const fits = (name: string) =>
    kind !== 'folder' &&
    (wanted.length === 0 || wanted.some((ending) => name.toLowerCase().endsWith(ending)));
  const path = await nearestFolder(folder);
  const entries = await readdir(path, { withFileTypes: true }).catch(() => []);
  const names = entries
    .map((entry) => ({
      name: entry.name,
      path: join(path, entry.name),
      isFolder: entry.isDirectory(),
    }))
    .filter(({ name, isFolder }) => !name.startsWith('.') && (isFolder || fits(name)))
    .sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name));
  const above = dirname(path);
  const up = above === path ? [] : [{ name: '..', path: above, isFolder: true }];
  return { folder: path, names: [...up, ...names] };
}

/** Runs in the dialog, from its source text. */
function installPicker(kind: FilePicker['kind'], fileName: string): void {
  const { ask, answer } = window as unknown as {
    ask(folder: string): Promise<Listing>;
    answer(paths?: string[]): void;
  };
  const field = document.querySelector('input')!;
  const list = document.querySelector('ul')!;
  const separator = field.value.includes('\\') ? '\\' : '/';
  const pathOf = (row: Element) => (row as HTMLElement).dataset.path!;

  /** Gives the folder: the nearest one where `path` is none. */
  async function show(path: string): Promise<string> {
    const { folder, names } = await ask(path);
    field.value = `${folder.replace(/[\\/]$/, '')}${separator}${fileName}`;
    field.setSelectionRange(field.value.length, field.value.length); // one types what lies inside
    list.removeAttribute('aria-activedescendant');
    list.replaceChildren(
      ...names.map(({ name, path, isFolder }, at) => {
        const row = document.createElement('li');
        row.id = `row-${at}`;
        row.setAttribute('role', 'option');
        row.textContent = isFolder ? `${name}/` : name;
        Object.assign(row.dataset, { path, isFolder: String(isFolder) });
        return row;
      }),
    );
    return folder;
  }
  const chosen = () => [...list.querySelectorAll('[aria-selected=true]')].map(pathOf);
  const accept = () => {
    const paths = kind === 'save' ? [] : chosen();
    answer(paths.length > 0 ? paths : [field.value]);
  };

  function unselect(): void {
    for (const row of list.children) row.removeAttribute('aria-selected');
  }
  function select(row: Element, adds = false): void {
    if (!adds) unselect();
    row.setAttribute('aria-selected', 'true');
    row.scrollIntoView({ block: 'nearest' });
    list.setAttribute('aria-activedescendant', row.id);
    field.value = pathOf(row);
  }
  const withoutEnd = (path: string) => path.replace(/[\\/]+$/, '');
  /** Chooses what is wanted and there; else one sees where the path leads. */
  async function go(path: string): Promise<void> {
    const folder = await show(path);
    if (kind === 'folder' && withoutEnd(folder) === withoutEnd(path)) {
      answer([folder]);
      return;
    }
    const file = [...list.children].find((row) => pathOf(row) === path);
    if (!file) return;
    select(file);
    accept();
  }
  function open(row: HTMLElement): void {
    if (row.dataset.isFolder === 'true') void show(pathOf(row));
    else accept();
  }

  list.addEventListener('click', ({ target, ctrlKey, metaKey }) => {
    const row = (target as Element).closest('li');
    if (row) select(row, kind === 'files' && (ctrlKey || metaKey));
  });
  list.addEventListener('dblclick', ({ target }) => {
    const row = (target as Element).closest('li');
    if (row) open(row);
  });
  list.addEventListener('keydown', (event) => {
    const rows = [...list.querySelectorAll('li')];
    const at = rows.findIndex(({ id }) => id === list.getAttribute('aria-activedescendant'));
    const places: Record<string, number> = {
      ArrowDown: Math.min(at + 1, rows.length - 1),
      ArrowUp: Math.max(at - 1, 0),
      Home: 0,
      End: rows.length - 1,
    };
    const next = rows[places[event.key] ?? -1];
    if (next) select(next);
    else if (event.key === 'Enter' && rows[at]) open(rows[at]);
    else return;
    event.preventDefault();
  });
  field.addEventListener('input', unselect); // what is typed holds
  field.addEventListener('keydown', (event) => {
    if (event.key === 'ArrowDown') {
      event.preventDefault();
      list.focus();
      const first = list.querySelector('li');
      if (first && chosen().length === 0) select(first);
    }
    if (event.key !== 'Enter') return;
    if (kind === 'save') accept();
    else void go(field.value);
  });
  document.querySelector('#accept')?.addEventListener('click', accept);
  document.querySelector('#cancel')?.addEventListener('click', () => answer());
  void show(field.value);
}
