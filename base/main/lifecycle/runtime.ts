// How this run was meant: a development run, or the application as people have it.

/** Never true for a packaged application, whatever its environment says. */
export function isDevRuntime(isPackaged: boolean): boolean {
  return effectiveAppEnv(isPackaged) === 'development';
}

/** The value of `APP_ENV` to honour. */
export function effectiveAppEnv(isPackaged: boolean): string | undefined {
  return isPackaged ? undefined : process.env.APP_ENV;
}
