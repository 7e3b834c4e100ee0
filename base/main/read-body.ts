// The answer of a server that may send more than anybody wants.

/** Rejects, and ends the transfer, as soon as there are more bytes than `most`. */
export async function readBody({ body }: Response, most: number): Promise<Buffer> {
  const pieces: Uint8Array[] = [];
  let length = 0;
  for await (const piece of body ?? []) {
    length += piece.length;
    if (length > most) throw new Error('The answer is too long');
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}
