// How the morning page looks. It brings its own colours: it is a document of the user's, not a part of
// the application.

export const DIGEST_STYLE = `
:root {
  color-scheme: light dark;
  --bg: #f6f5f1; --card: #fff; --fg: #1b1a18; --muted: #6d6a63; --line: #dedbd2;
}
@media (prefers-color-scheme: dark) {
  :root { --bg: #121214; --card: #1a1a1d; --fg: #ecebe8; --muted: #97948d; --line: #2e2e33; }
}
* { box-sizing: border-box; margin: 0; padding: 0; }
body {
  padding: clamp(1.5rem, 5vw, 3.5rem) clamp(1rem, 4vw, 2.5rem);
  background: var(--bg); color: var(--fg);
  font: 1rem/1.55 system-ui, sans-serif; overflow-wrap: anywhere;
}
header, main { max-width: 46rem; margin-inline: auto; }
header { display: flex; align-items: baseline; justify-content: space-between; gap: 1rem; margin-bottom: 1.75rem; }
h1 { font-size: 1.95rem; font-weight: 600; letter-spacing: -0.02em; line-height: 1.2; }
.date { color: var(--muted); font-variant-numeric: tabular-nums; white-space: nowrap; }
main { display: grid; gap: 0.75rem; }
section { padding: 1.1rem 1.35rem 1.25rem; border: 1px solid var(--line); border-radius: 0.6rem; background: var(--card); }
h2 { margin-bottom: 0.5rem; font-size: 0.95rem; font-weight: 600; }
h3 { margin-top: 1.1rem; color: var(--muted); font-size: 0.85rem; font-weight: 500; }
ul { list-style: none; }
li + li { margin-top: 0.35rem; }
p + p { margin-top: 0.7rem; }
code { color: var(--muted); font: 0.85em ui-monospace, monospace; }
.empty { color: var(--muted); font-style: italic; }
`;
