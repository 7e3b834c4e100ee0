// An answer so large that the main process had better not make it itself.

/** What stands behind the JSON text in the file, in bytes. */
export interface Behind {
  /**
   * A page cannot take in a long list at once without standing still. The value may have `LISTED` in
   * its place: the file goes on with its items, as JSON lists of these lengths.
   */
  lists?: readonly number[];
  /** The value may have `BYTES` in the place of bytes, with which the file goes on. */
  bytes?: number;
}

/**
 * Answered in place of the value whose JSON text stands in the file, complete: the page gets the
 * value, and the shell removes the file.
 */
export class JsonFile {
  readonly path: string;
  readonly behind: Behind;

  constructor(path: string, behind: Behind = {}) {
    this.path = path;
    this.behind = behind;
  }
}

/** As the codec marks them. */
export const LISTED = { $: 'lists' };
export const BYTES = { $: 'bytes', content: 'Uint8Array' };
