// Turns values into what JSON can carry, and back: bytes, undefined, dates and the like survive.

export interface Packed {
  /** Safe for JSON. */
  tree: unknown;
  /** What stands beside the tree, in the order in which it names it. Only pages send Blobs. */
  parts: (Uint8Array | Blob)[];
  /** The places of those parts that are texts. */
  texts: number[];
  /** False when `tree` is the value itself: then nothing needs unpacking. */
  marked: boolean;
  /** Rough number of characters and bytes. */
  size: number;
}

/** What stood beside the tree, as it arrived. */
export type Part = Uint8Array | string | unknown[];

/** Runs in the page as well, from its source text: it must not use anything from outside itself. */
export function createCodec() {
  type Fields = Record<string, unknown>;
  const MARK = '$';
  /** A longer text stands beside the tree: there its quotes need no escaping, which takes longest. */
  const LONG_TEXT = 100_000;

  function pack(value: unknown): Packed {
    const parts: Packed['parts'] = [];
    const texts: number[] = [];
    let size = 0;
    let marked = false;
    const tree = packValue(value);
    return { tree, parts, texts, marked, size };

    function packValue(value: unknown): unknown {
      size += 8;
      switch (typeof value) {
        case 'string':
          if (value.length >= LONG_TEXT && value.isWellFormed()) {
            return markBytes('text', new TextEncoder().encode(value));
          }
          size += value.length;
          return value;
        case 'boolean':
          return value;
        case 'number':
          return Number.isFinite(value) ? value : mark('number', String(value));
        case 'undefined':
          return mark('undefined');
        case 'bigint':
          return mark('bigint', String(value));
        case 'object':
          return value === null ? null : packObject(value);
        default:
          throw new TypeError(`A ${typeof value} cannot be sent`);
      }
    }

    function packObject(value: object): unknown {
      if (Array.isArray(value)) return packItems(value);
      if (ArrayBuffer.isView(value)) {
        const { buffer, byteOffset, byteLength } = value;
        const name = Object.prototype.toString.call(value).slice(8, -1);
        return markBytes(name, new Uint8Array(buffer, byteOffset, byteLength));
      }
      switch (Object.prototype.toString.call(value)) {
        case '[object ArrayBuffer]':
          return markBytes('ArrayBuffer', new Uint8Array(value as ArrayBuffer));
        case '[object Blob]': // a text that was never put together
          size += (value as Blob).size;
          parts.push(value as Blob);
          return mark('bytes', 'text');
        case '[object Date]':
          return mark('date', packValue((value as Date).getTime()));
        case '[object Map]':
          return mark('map', packItems([...(value as Map<unknown, unknown>)]));
        case '[object Set]':
          return mark('set', packItems([...(value as Set<unknown>)]));
        case '[object Error]':
          return mark('error', (value as Error).message);
        default:
          return packFields(value as Fields);
      }
    }

    /** Copies only where an item changed: most answers are plain all the way down. */
    function packItems(items: unknown[]): unknown[] {
      let copy: unknown[] | undefined;
      for (let at = 0; at < items.length; at++) {
        const packed = packValue(items[at]);
        if (packed === items[at]) continue;
        copy ??= items.slice();
        copy[at] = packed;
      }
      return copy ?? items;
    }

    function packFields(fields: Fields): unknown {
      let copy: Fields | undefined;
      for (const key of Object.keys(fields)) {
        size += key.length;
        const packed = packValue(fields[key]);
        if (packed === fields[key]) continue;
        copy ??= { ...fields };
        copy[key] = packed;
      }
      return Object.hasOwn(fields, MARK) ? mark('fields', copy ?? fields) : (copy ?? fields);
    }

    function markBytes(name: string, bytes: Uint8Array): unknown {
      size += bytes.length;
      if (name === 'text') texts.push(parts.length);
      parts.push(bytes);
      return mark('bytes', name);
    }

    function mark(kind: string, content?: unknown): unknown {
      marked = true;
      return { [MARK]: kind, content };
    }
  }

  /** `parts` must come in the order in which `pack` gave them; or they are texts or lists, read already. */
  function unpack(tree: unknown, parts: readonly Part[]): unknown {
    let nextPart = 0;
    return unpackValue(tree);

    function unpackValue(value: unknown): unknown {
      if (typeof value !== 'object' || value === null) return value;
      if (Array.isArray(value)) {
        for (let at = 0; at < value.length; at++) value[at] = unpackValue(value[at]);
        return value;
      }
      const fields = value as Fields;
      if (Object.hasOwn(fields, MARK)) return unmark(fields[MARK] as string, fields.content);
      return unpackFields(fields);
    }

    function unpackFields(fields: Fields): Fields {
      for (const key of Object.keys(fields)) {
        const value = fields[key];
        if (typeof value === 'object' && value !== null) fields[key] = unpackValue(value);
      }
      return fields;
    }

    function unmark(kind: string, content: unknown): unknown {
      switch (kind) {
        case 'undefined':
          return undefined;
        case 'number':
          return Number(content);
        case 'bigint':
          return BigInt(content as string);
        case 'date':
          return new Date(unpackValue(content) as number);
        case 'map':
          return new Map(unpackValue(content) as [unknown, unknown][]);
        case 'set':
          return new Set(unpackValue(content) as unknown[]);
        case 'error':
          return new Error(content as string);
        case 'fields':
          return unpackFields(content as Fields);
        case 'lists':
          return parts.flat();
        default:
          return bytesAs(content as string, parts[nextPart++] as Uint8Array | string);
      }
    }
  }

  function bytesAs(name: string, bytes: Uint8Array | string): unknown {
    if (name === 'Uint8Array' || typeof bytes === 'string') return bytes;
    if (name === 'text') return new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes);
    const own = bytes.slice().buffer;
    if (name === 'ArrayBuffer') return own;
    const View = (
      globalThis as unknown as Record<string, new (buffer: ArrayBufferLike) => unknown>
    )[name];
    return View ? new View(own) : bytes;
  }

  return { pack, unpack };
}
