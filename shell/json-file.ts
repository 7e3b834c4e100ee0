// An answer so large that the main process had better not make it itself.

/**
 * Answered in place of the value whose JSON text stands in the file, complete: the page gets the
 * value, and the shell removes the file.
 */
export class JsonFile {
  readonly path: string;
  /**
   * A page cannot take in a long list at once without standing still. The value may have `LISTED` in
   * its place: the file goes on with its items, as JSON lists of these lengths in bytes.
   */
  readonly lists: readonly number[] | undefined;

  constructor(path: string, lists?: readonly number[]) {
    this.path = path;
    this.lists = lists;
  }
}

/** As the codec marks it. */
export const LISTED = { $: 'lists' };
