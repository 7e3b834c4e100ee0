// What is known of a kind of note: a course, a clinical case, a trade.

import type { Language } from '#contract/texts/languages.ts';

export type ByLanguage<Value = string> = Readonly<Record<Language, Value>>;

export interface NoteFamily<Id extends string = string> {
  /** Families of one group stand for one another: a plan has one of them at its top. Its id if absent. */
  group?: string;
  /** Never a top folder: in the folder of a department, or among the resources. */
  place?: 'sub' | 'knowledge';
  /** Keys in the header of such a note. */
  fields?: readonly string[];
  /** Folders inside the family's own. */
  children?: readonly ByLanguage[];
  /** The families whose folders lie inside this one. */
  subs?: readonly Id[];
  /** Names a folder and a file. */
  title: ByLanguage;
  /** One sentence on what one note holds. */
  description: ByLanguage;
  headings?: readonly ByLanguage[];
}

export type Families = Readonly<Record<string, NoteFamily>>;
