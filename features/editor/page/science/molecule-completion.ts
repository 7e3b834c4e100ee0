// Turns a molecule's name into its drawing code or its formula.

import type { Completion, CompletionResult } from '@codemirror/autocomplete';
import type { EditorState } from '@codemirror/state';
import { currentLanguage } from '#base/page/i18n.ts';
import { enclosing } from '../syntax.ts';
import { SCI_OPTION_LIMIT } from './latex-completion.ts';
import { type FoundMolecule, searchMolecules } from './molecules.ts';

/** Names are short: what stands further back belongs to something else. */
const LONGEST_NAME = 80;

/** Whether a place lies between the first and the last line of a block of molecules. */
export function inSmilesFence(state: EditorState, position: number): boolean {
  const fence = enclosing(state, position, ['FencedCode'], -1);
  const info = fence?.getChild('CodeInfo');
  if (!fence || !info) return false;
  const isSmiles = state.sliceDoc(info.from, info.to).trim().toLowerCase() === 'smiles';
  return isSmiles && state.doc.lineAt(position).from > state.doc.lineAt(fence.from).to;
}

/** In a block of molecules: the whole line is the name. */
export function moleculeLines(state: EditorState, position: number): CompletionResult | null {
  const { from } = state.doc.lineAt(position);
  const [, name] = /^\s*(\p{L}[\p{L}\s’'-]*)$/u.exec(state.sliceDoc(from, position)) ?? [];
  return offer(position, name, ({ name, smiles }) => ({
    label: name,
    detail: smiles,
    apply: `${smiles} ${name}`,
  }));
}

/** Behind `\ce{` in a formula. */
export function moleculeFormulas(prefix: string, position: number): CompletionResult | null {
  const [name] = /\p{L}[\p{L}’'-]*(?: \p{L}[\p{L}’'-]*)*$/u.exec(prefix.slice(-LONGEST_NAME)) ?? [];
  return offer(position, name, ({ name, formula }) => ({ label: formula, detail: name }));
}

function offer(
  position: number,
  name: string | undefined,
  option: (molecule: FoundMolecule) => Completion,
): CompletionResult | null {
  if (name === undefined) return null;
  const found = searchMolecules(name, currentLanguage()).slice(0, SCI_OPTION_LIMIT);
  if (found.length === 0) return null;
  const options = found.map((molecule) => ({ ...option(molecule), type: 'sci-molecule' }));
  return { from: position - name.length, options, filter: false };
}
