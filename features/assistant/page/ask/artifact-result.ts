// What became of a request for a page or a script.

interface ArtifactResult {
  ok: boolean;
  message?: string;
  code?: string;
  scope?: string;
  hint?: string;
}

export interface PageResult extends ArtifactResult {
  kind: 'page';
  slug?: string;
}

export interface CodeResult extends ArtifactResult {
  kind: 'code';
  filename?: string;
  /** The script itself. */
  text?: string;
}
