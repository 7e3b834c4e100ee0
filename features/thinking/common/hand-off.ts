// A note as a text that somebody thinks about with a model. French, as all that models read.

const MOST_CHARS = 4000;

export interface NoteHandOff {
  title: string;
  path: string;
  text: string;
}

export function noteHandOff({ title, path, text }: NoteHandOff): string {
  return `Note vault : « ${title} »\nChemin : ${path}\n\n---\n\n${text.slice(0, MOST_CHARS)}`;
}

/** The path that such a text names. */
export function handedNote(text: string): string | undefined {
  return /^Note vault : .*\nChemin : (.+)$/m.exec(text)?.[1];
}

/** A text in a few words: of a note that was handed over, its title says enough. */
export function topicOf(text: string): string {
  return /^Note vault : ["«] ?(.+?) ?["»]\nChemin : /.exec(text)?.[1] ?? text;
}

/** From an open note, of which people see where it was cut. */
export function shownNoteHandOff({ title, path, text }: NoteHandOff): string {
  const shown = text.trim();
  const cut = shown.length > MOST_CHARS ? `${shown.slice(0, MOST_CHARS)}\n…[tronqué]` : shown;
  return `Note vault : "${title}"\nChemin : ${path}\n\n---\n\n${cut}`;
}
