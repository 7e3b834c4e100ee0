// Files of page tests share one browser page after another: each begins with nothing remembered, and
// with all texts, as they were built.

import { LANGUAGES } from '#contract/texts/languages.ts';

localStorage.clear();
sessionStorage.clear();
// One file for each language: the modules that they come from are a hundred.
const read = async (name: string) => (await fetch(`/dist/pages/texts/${name}.json`)).json();
globalThis.orvaneTexts = Object.fromEntries(
  await Promise.all(LANGUAGES.map(async (name) => [name, await read(name)])),
);
