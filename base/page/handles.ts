// Panels that others need to reach, registered once by whoever builds them. Until then, and in
// pages that lack them, the answer is null and the caller does without.

export interface ReaderContext {
  /** Path of the note in the reader. */
  getCurrentId(): string | null;
  getSelectedText(): string | null;
}

export interface NavHistoryHandle {
  /** False when there is nowhere to go. */
  back(): boolean;
  forward(): boolean;
}

export const [setReaderContext, getReaderContext] = handle<ReaderContext>();
export const [setNavHistory, getNavHistory] = handle<NavHistoryHandle>();
/** Shows every recent change of the vault. */
export const [setWriteHistory, getWriteHistory] = handle<() => Promise<void>>();

const [setCoreHandler, getCoreHandler] = handle<(visible: boolean) => void>();
const [setPaneGetter, getPaneGetter] = handle<() => string | null>();

export const setTryskVisibilityHandler = setCoreHandler;
/** Shows or hides the core object of the 3D scene. */
export const setTryskVisible = (visible: boolean) => getCoreHandler()?.(visible);

export const setPaneIdGetter = setPaneGetter;
/** Path of the note in the second pane. */
export const getPaneCurrentId = () => getPaneGetter()?.() ?? null;

/** What one part of the page registers and others ask for; null until then. */
export function handle<Handle>(): [set: (handle: Handle) => void, get: () => Handle | null] {
  let current: Handle | null = null;
  return [
    (next) => {
      current = next;
    },
    () => current,
  ];
}
