/** The browser's program, or undefined when this machine has none. A snap is the last choice. */
export function findBrowser(): string | undefined;

/** The snap that a program is, or that it starts, as Ubuntu's script `chromium-browser` does. */
export function snapOf(program: string): string | undefined;

/** The beginning of a script; of anything else, nothing. */
export function readScript(program: string): string;
