// The document in which the scripts of a user's own page may run. The main process serves it, and pages
// may frame nothing else: see `app/main/windows/note-frame.ts`.

export const NOTE_FRAME_URL = 'https://orvane-note.invalid/';
