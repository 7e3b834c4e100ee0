// Pasted lists: those of word processors become Markdown, and none gets a second mark.

import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { readItem } from '#features/rendering/common/lists.ts';
import { isInHeader } from './header/zones.ts';
import { isInCode } from './syntax.ts';

/** A list that is pasted on an item without text takes its place, as deep as that stands. */
export const listPaste: Extension = EditorView.domEventHandlers({
  paste(event, view) {
    const { doc, selection } = view.state;
    const { empty, from, to } = selection.main;
    const line = doc.lineAt(from);
    const text = event.clipboardData?.getData('text/plain').replace(/\r\n?/g, '\n') ?? '';
    const list = markdownList(text);
    const item = /^([ \t>]*)(?:[-*+]|\d+[.)])(?: \[[ xX]\])?[ \t]+$/.exec(line.text);
    const isOnItem = item !== null && empty && from === line.to && readItem(firstLine(list));
    if (!isOnItem && (list === text || selection.ranges.length > 1)) return false;
    if (isInCode(view.state, line.from) || isInHeader(view.state, line.from)) return false;
    const insert = isOnItem ? indented(list, item[1]!) : list;
    const start = isOnItem ? line.from : from;
    event.preventDefault();
    view.dispatch({
      changes: { from: start, to, insert },
      selection: { anchor: start + insert.length },
      scrollIntoView: true,
      userEvent: 'input.paste.list',
    });
    return true;
  },
});

/** How word processors write an item: tabs for its depth, a bullet or number, a tab, its text. */
const FOREIGN_ITEM = /^(\t*)(?:[•◦▪‣●○■·§o\uf0a7\uf0b7–-]|(\d+[.)]))\t(?=[^\t]*$)/;

/** The text itself when other tabs stand in it, as in a table. */
function markdownList(text: string): string {
  const lines = text.split('\n');
  const items = lines.filter((line) => line.includes('\t')).map((line) => FOREIGN_ITEM.exec(line));
  const depths = items.map((item) => item?.[1]?.length ?? -1);
  const top = Math.min(...depths);
  if (items.length === 0 || top === -1) return text;
  const markOf = (_item: string, tabs: string, number = '-') =>
    `${'    '.repeat(tabs.length - top)}${number} `;
  return lines.map((line) => line.replace(FOREIGN_ITEM, markOf)).join('\n');
}

function indented(list: string, indent: string): string {
  const own = /^[ \t]*/.exec(list)![0];
  const place = (line: string) => {
    if (line.trim() === '') return line;
    return indent + (line.startsWith(own) ? line.slice(own.length) : line.trimStart());
  };
  return list.split('\n').map(place).join('\n');
}

function firstLine(text: string): string {
  return text.split('\n', 1)[0]!;
}
