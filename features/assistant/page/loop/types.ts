// One turn of the agent: what it is given, and what it comes back with.

import type { Language } from '#contract/texts/languages.ts';
import type {
  PendingAction,
  ToolCall,
  ToolOutcome,
  ToolProposal,
} from '#features/commands/common/tool-records.ts';
import type { AssistantTool } from '#features/commands/common/tools.ts';
import type { LlmAnswer, StructuredRequest } from '#features/models/common/types.ts';
import type { ChatRole } from '#features/thinking/common/roles.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import type { PermissionHarness } from '#vault/common/registry/permissions.ts';
import type { CitationCheck } from '../judge/citations.ts';
import type { ClarifyRequest } from '../plan/clarify.ts';
import type { AnswerContract } from '../plan/contract.ts';
import type { ChatAttachment } from '../request/attachments.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import type { TurnEvent } from './events.ts';
import type { CompactHistory } from './summary.ts';
import type { CallTool } from './tool-calls.ts';

export interface AgentLoopInput {
  question: string;
  /**
   * What notes are looked for, one after the other until some are found. Defaults to the question,
   * which may need the one before it.
   */
  sought?: readonly string[];
  lang: Language;
  route: 'chat' | 'vault' | 'create';
  harness: PermissionHarness;
  history?: readonly ChatMessage[];
  /** Notes that the user named or chose, with their text. */
  mentions?: readonly Mention[];
  /** Paths of notes that the question itself names: an answer does not send there again. */
  subjects?: readonly string[];
  attachments?: readonly ChatAttachment[];
  /** Paths of notes and documents whose words come in another way: attached, or selected in the window. */
  enclosed?: readonly string[];
  role?: ChatRole | null;
  /** What the window shows; texts of notes stand in fences. */
  uiContext?: string | null;
  /** False asks for one call at a time, without a schema. Defaults to true. */
  structuredDecision?: boolean;
  /** What is remembered of earlier conversations. */
  memoryContext?: string | null;
  /** What a command of the user stands for, told to whoever chooses the tools. */
  hint?: string | undefined;
  /** The notes by folder, without what they say: asked for when tools are chosen. */
  vaultMap?(): string;
  /** What the user taught Kivo. */
  userRules?: string | null;
  /** On `chat`: a note may be tied to the answer. */
  vaultBridge?: boolean | undefined;
  /** The user tells of themself. */
  selfDisclosure?: boolean | undefined;
  /** Changes of notes are offered. */
  noteEdit?: boolean;
  /** The request is about the conversation's note alone, which is given. */
  noteFocus?: boolean;
  /** The functions of the application that fit the request. */
  appActions?: { catalog: string } | undefined;
  /** An order to the application itself. */
  appRequest?: boolean;
  /** Looks into the notes even when the model would not. */
  ensureRetrieval?: boolean;
  /** Gives no answer when nothing was found to answer from. */
  requireMaterial?: boolean;
  /** Notes that are read before the answer. Defaults to what the question needs. */
  minReads?: number;
  /** What tools have brought to this turn already. */
  carry?: readonly AgentStep[];
  /** Leaves the model fewer tools. */
  narrowTools?(offered: readonly AssistantTool[]): AssistantTool[];
  /** What a complete answer is. */
  contract?: AnswerContract | undefined;
  /** Calls of a model that a turn may have made when its answer is completed. */
  completionCalls?: number;
  /** Said last to the model that answers. */
  answerTrailer?: string | undefined;
}

export interface Mention {
  path: string;
  excerpt: string;
  /** The conversation is about it: more of it is given. */
  isSubject?: boolean;
  /** It is only open beside the conversation: the question is about something else. */
  isBackground?: boolean;
}

export interface AgentLoopHooks {
  tools: ToolSet;
  /** A short decision in JSON. Rejects when there is none. */
  decide(request: DecideRequest): Promise<string>;
  /** The streamed answer, whole at the end. Rejects when there is none. */
  answer(system: string, user: string, onChunk?: (text: string) => void): Promise<string>;
  /** A long conversation in short, for decisions. */
  compactThread?: CompactHistory | undefined;
  onEvent?(event: TurnEvent): void;
  /** Runs the tools in place of the loop, and tells of them. */
  callTool?: CallTool;
  /** Decisions at most. Defaults to what a turn may do at all. */
  maxToolCalls?: number;
  onChunk?(text: string): void;
  /** What a turn did in the application; null when it also did something else. */
  summarizeApp?(steps: readonly AgentStep[]): string | null;
  shouldStop?(): boolean;
  /** False once no more may be spent. */
  budgetOk?(): boolean;
  /** Whether a call fits that only makes an answer better. */
  optionalCallOk?(): boolean;
  onCitationCheck?(check: CitationCheck): void;
  /** The index of all notes, once it is built. */
  noteIndex?(): NoteIndexManifest | null;
}

export interface DecideRequest {
  /** What stays the same from one decision to the next comes first. */
  systemParts: readonly string[];
  user: string;
  structured?: StructuredRequest;
}

/** A tool in brackets never ran: the step only tells the model something. */
export interface AgentStep {
  call: ToolCall;
  outcome: ToolOutcome;
  thought?: string;
}

export interface AgentLoopResult {
  /** Empty when the turn was stopped, or nothing came. */
  answer: string;
  steps: readonly AgentStep[];
  sources: readonly string[];
  /** Paths of the notes whose words the answer may hold. */
  madeFrom?: readonly string[];
  stopped: boolean;
  /** Why there is less than was asked for. */
  degraded?: string;
  /** What the answer failed on. */
  failure?: unknown;
  proposals: readonly ToolProposal[];
  pendingAction?: PendingAction;
  /** What was asked back in place of an answer. */
  clarify?: ClarifyRequest;
  remarks?: AnswerRemarks;
  /** Present when an answer was checked. */
  checks?: AnswerChecks;
}

/** What the checks after an answer have found. */
export interface AnswerChecks {
  /** Sentences marked with ⚠: they quote what no note says. */
  flagged: number;
  /** Names in links that belong to no note. */
  unknownLinks: readonly string[];
  /** Sentences that rest on notes which were not read. */
  outside: number;
  /** Points of the request that were not treated. */
  missing: readonly string[];
  /** The judges that found fault. */
  failed: readonly string[];
  /** The answer was completed, or that was tried. */
  completed: boolean;
}

/** What the gateway said of an answer: why it is not whole, and that the profile stayed here. */
export type AnswerRemarks = Pick<LlmAnswer, 'code' | 'identitySkipped'>;
