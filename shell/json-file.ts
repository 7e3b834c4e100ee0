// An answer so large that the main process had better not make it itself.

/**
 * Answered in place of the value whose JSON text stands in the file, complete: the page gets the
 * value, and the shell removes the file.
 */
export class JsonFile {
  readonly path: string;

  constructor(path: string) {
    this.path = path;
  }
}
