// What a message turned out to be about.

export interface ChatRoute {
  route: 'chat' | 'vault' | 'create';
  /** The rule that decided. */
  why: string;
  /** The message without its command. */
  question: string;
  /** A general question: a note may be tied to it. */
  vaultBridge?: boolean;
  /** The user tells of themself. */
  selfDisclosure?: boolean;
  /** The user asked to think harder. */
  deep?: boolean;
  /** A page or a script is to be made, or the last page changed. */
  artifact?: 'page' | 'code';
  /** The tool that the message asks for, and how to use it. */
  hintedTool?: string;
  hint?: string;
  /** Notes that the message names. */
  namedNotes: readonly string[];
  /** Its record in the journal of decisions. */
  decideId?: string;
}

export type Decision = Omit<ChatRoute, 'question' | 'namedNotes'>;
