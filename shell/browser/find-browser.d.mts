/** The browser's program, or undefined when this machine has none. */
export function findBrowser(): string | undefined;
