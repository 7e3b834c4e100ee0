// Cuts texts into the numbered pieces that a model reads.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Tokenizer } from '@huggingface/tokenizers';

/** Rows of equal length, one after the other: the shorter are filled up. */
export interface TokenRows {
  count: number;
  length: number;
  ids: BigInt64Array;
  /** 1 where a row has a piece, 0 where it was filled up. */
  mask: BigInt64Array;
  /** 1 in the second text of a pair. */
  types: BigInt64Array;
}

/** No model of ours reads more at once. */
const MOST_TOKENS = 512;

export type Tokenize = (
  texts: readonly string[],
  /** With each text, its second one. */
  pairs?: readonly string[],
  mostTokens?: number,
) => TokenRows;

export async function openTokenizer(folder: string): Promise<Tokenize> {
  const read = async (name: string) => JSON.parse(await readFile(join(folder, name), 'utf8'));
  const tokenizer = new Tokenizer(
    await read('tokenizer.json'),
    await read('tokenizer_config.json'),
  );
  const filler = tokenizer.token_to_id('[PAD]') ?? tokenizer.token_to_id('<pad>') ?? 0;

  return (texts, pairs, mostTokens = MOST_TOKENS) => {
    const encoded = texts.map((text, row) => {
      const pair = pairs?.[row] ?? null;
      const { ids, token_type_ids: types } = tokenizer.encode(text, {
        text_pair: pair,
        return_token_type_ids: true,
      });
      return { ids: cut(ids, mostTokens), types: cut(types, mostTokens) };
    });
    const length = Math.max(1, ...encoded.map(({ ids }) => ids.length));
    const size = texts.length * length;
    const rows: TokenRows = {
      count: texts.length,
      length,
      ids: new BigInt64Array(size).fill(BigInt(filler)),
      mask: new BigInt64Array(size),
      types: new BigInt64Array(size),
    };
    for (const [row, { ids, types }] of encoded.entries()) {
      rows.ids.set(ids.map(BigInt), row * length);
      rows.types.set(types.map(BigInt), row * length);
      rows.mask.fill(1n, row * length, row * length + ids.length);
    }
    return rows;
  };
}

/** The last piece tells the model that the text is over. */
function cut(pieces: number[], most: number): number[] {
  return pieces.length <= most ? pieces : [...pieces.slice(0, most - 1), pieces.at(-1)!];
}
