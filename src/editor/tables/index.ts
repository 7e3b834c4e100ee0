// Tables in the editor: written as grids, kept as Markdown.

export {
  insertTableNear,
  pipeTableTrigger,
  tsvTablePaste,
  typeAfterTable,
} from './input.ts';
export { emptyTable } from './model.ts';
export { tableArrowKeys, tableWidgets, toggleCellMark } from './widgets.ts';
