/** For a part that is built when it is first asked for. One that fails is tried again the next time. */
export function loadedOnce<Part>(load: () => Promise<Part>): () => Promise<Part> {
  let part: Promise<Part> | undefined;
  return () => {
    part ??= load().catch((error) => {
      part = undefined;
      throw error;
    });
    return part;
  };
}
