// JSON as bytes: between threads and into the page's database they pass at no cost, where long texts
// would hold the page up.

export type Packed = Uint8Array<ArrayBuffer>;

export function pack(value: unknown): Packed {
  return packText(JSON.stringify(value));
}

/** Of a text that is JSON already. */
export function packText(json: string): Packed {
  return new TextEncoder().encode(json);
}

export function unpack<Value>(packed: Packed): Value {
  return JSON.parse(new TextDecoder().decode(packed));
}
