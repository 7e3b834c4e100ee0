// Which files can be turned into notes.

const DOCUMENTS = ['pdf', 'txt'];
const IMAGES = ['png', 'jpg', 'jpeg'];

/** By name or path. */
export function isAnalyzableDocument(path: string): boolean {
  return endsWith(path, DOCUMENTS);
}

export function isIngestImage(path: string): boolean {
  return endsWith(path, IMAGES);
}

export function isIngestDroppable(path: string): boolean {
  return isAnalyzableDocument(path) || isIngestImage(path);
}

export function ingestTypesLabel(): string {
  return [...DOCUMENTS, ...IMAGES].map((extension) => extension.toUpperCase()).join(', ');
}

function endsWith(path: string, extensions: readonly string[]): boolean {
  const ending = /[^/]\.([^./]*)$/.exec(path)?.[1] ?? '';
  return extensions.includes(ending.toLowerCase());
}
