// How the shell's own windows look: the application's colours where it gives them, else the system's.

export const DIALOG_STYLE = `
:root { font-size: 13px; }
* { box-sizing: border-box; }
body {
  margin: 0; display: flex; flex-direction: column; height: 100vh; overflow: hidden;
  background: var(--sheet-bg, Canvas); color: var(--txt-1, CanvasText);
  font: 13px / 1.45 var(--font-ui, system-ui, sans-serif); user-select: none; cursor: default;
}
main { flex: 1; min-height: 0; padding: 22px 9px 18px 24px; overflow: auto; scrollbar-gutter: stable; }
body.measured main { flex: none; }
h1 { margin: 0; font-size: 18px; font-weight: 600; line-height: 1.3; letter-spacing: -0.015em; text-wrap: balance; }
p { margin: 10px 0 0; color: var(--txt-2, GrayText); white-space: pre-line; }
pre {
  max-height: 8.5em; margin: 8px 0 0; padding: 9px 12px; overflow: auto; user-select: text;
  border: 1px solid var(--line-1, GrayText); border-radius: 5px; background: var(--surf-1, Canvas);
  color: var(--txt-1, CanvasText); font: 12px / 1.6 var(--font-mono, monospace);
  white-space: pre-wrap; overflow-wrap: anywhere;
}
pre.list { max-height: 12em; padding: 0; border: 0; background: none; font: inherit; }
form { display: contents; }
footer {
  display: flex; justify-content: flex-end; gap: 8px; padding: 12px 16px;
  border-top: 1px solid var(--line-1, GrayText);
}
button, input {
  height: 30px; padding: 0 12px; border: 1px solid var(--line-2, GrayText); border-radius: 5px;
  background: transparent; color: var(--txt-1, CanvasText); font: inherit;
}
button { font-weight: 500; }
button:hover { background: var(--fill-hover, transparent); }
button.lit { border-color: transparent; background: var(--accent-fill, AccentColor); color: var(--accent-on, AccentColorText); }
:focus-visible { outline: 2px solid var(--accent-ink, AccentColor); outline-offset: 2px; }
input { width: 100%; margin-top: 12px; user-select: text; }
ul { height: 260px; margin: 12px 0 0; padding: 4px; overflow: auto; list-style: none; border: 1px solid var(--line-1, GrayText); border-radius: 5px; }
li { padding: 4px 8px; border-radius: 3px; white-space: nowrap; overflow: hidden; text-overflow: ellipsis; }
li:hover { background: var(--fill-hover, transparent); }
li[aria-selected=true] { background: var(--accent-soft, Highlight); }
`;
