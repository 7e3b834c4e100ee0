// The cards of the ritual: those that were picked, what has changed, what is to be recalled, and what
// Orvane proposes. What the user decided lies on the card itself, so that saving the deck saves it.

import type { KeyIdea } from '#base/common/prose/key-ideas.ts';
import type { RecallGrade } from '../recall/grade.ts';
import type { McqOption } from '../recall/options.ts';
import { linkKey, type OpenTension, type PickedCard, tensionKey } from './cards.ts';

export interface BriefingFact {
  kind: 'links' | 'flashcards' | 'tension';
  n: number;
  /** The first note that it contradicts; `n` are the others. */
  withPath?: string;
}

export interface BriefingItem {
  path: string;
  title: string;
  change: 'created' | 'modified';
  facts: BriefingFact[];
}

export interface BriefingCard {
  kind: 'briefing';
  empty: false;
  windowDays: number;
  items: BriefingItem[];
  moreCount: number;
  newFolders: { name: string; noteCount: number }[];
}

export interface UniverseTodayCard {
  kind: 'universe-today';
  empty: false;
  noteCount: number;
  topFolders: { name: string; count: number }[];
  tension?: Pick<OpenTension, 'aPath' | 'bPath'>;
  connection?: { fromPath: string; toPath: string };
}

/** How far somebody has come with a recall. */
export interface RecallStage {
  stage: 'question' | 'grading' | 'graded' | 'selfcheck' | 'done';
  question: string | null;
  ideas: readonly KeyIdea[];
  /** A model can grade. */
  ai: boolean;
  answer: string;
  /** Absent: the answer is written. */
  format?: 'self' | 'mcq';
  mcq?: { options: McqOption[]; picks: string[] };
  /** Too few other notes to choose from. */
  mcqFallback?: true;
  unavailable?: true;
  /** The answer was nothing but orders to the grader. */
  onlyOrders?: true;
  result?: RecallGrade;
  dontKnow?: true;
  reason?: 'chosen' | 'no-ai' | 'failed';
  ticks?: string[];
  quality?: number;
  nextReviewAt?: number | null;
}

export interface RecallCard {
  kind: 'recall';
  empty: false;
  path: string;
  title: string;
  excerpt: string;
  /** Days after which it comes; 0 for what the schedule brings back. */
  target: number;
  daysAgo: number;
  scheduled?: boolean;
  revealed?: boolean;
  resolved?: 'remembered' | 'again';
  active?: RecallStage;
}

export interface ModelLensCard {
  kind: 'model-lens';
  empty: false;
  modelTitle: string;
  /** Empty for a model that comes with Orvane. */
  modelPath: string;
  targetPath: string;
  targetTitle: string;
  insight: string;
  whyNow: string;
}

export type ProfileField = 'user' | 'memory';

export interface ProfileChange {
  field: ProfileField;
  /** Lines that begin with a dash. */
  added: string[];
  removed: string[];
}

export interface IdentityCard {
  kind: 'identity';
  empty: false;
  corpusNoteCount: number;
  coldStart: boolean;
  origin: 'vault' | 'session' | 'episodes';
  proposal: Record<ProfileField, ProfileChange>;
  /** The newest event that was condensed into it. */
  distillUpTo?: number;
  resolved?: 'applied' | 'failed' | 'ignored';
  condenseFailed?: string[];
}

export interface ExtTaskCard {
  kind: 'ext-task';
  empty: false;
  task: {
    id: string;
    title: string;
    list: string;
    dueISO: string;
    deferredCount: number;
    postponeToISO: string;
  };
  resolved?: 'done' | 'postponed' | 'left' | 'failed';
}

export interface ReviewDueCard {
  kind: 'review-due';
  empty: false;
  path: string;
  title: string;
  reviewOn: string;
  daysOverdue: number;
  excerpt: string;
  resolved?: 'opened' | 'later';
}

export interface ActionQueueCard {
  kind: 'action-queue';
  empty: false;
  actions: { id: string; title: string; trigger: string; steps: string[] }[];
  decided?: Record<string, 'accepted' | 'refused' | 'failed'>;
}

export interface MemoryRuleCard {
  kind: 'memory-rule';
  empty: false;
  rule: string;
  fromCorrections: number;
  resolved?: 'accepted' | 'refused' | 'failed';
}

/** What comes after the deck is shown. */
export type LateCard =
  ModelLensCard | IdentityCard | ExtTaskCard | ReviewDueCard | ActionQueueCard | MemoryRuleCard;

export type ResurfaceCard = PickedCard | BriefingCard | UniverseTodayCard | RecallCard | LateCard;

export type CardKind = ResurfaceCard['kind'];
export type FullCard = Exclude<ResurfaceCard, { empty: true }>;

/** The texts that name the kinds. */
export const RITUAL_KIND_TEXTS: Readonly<Record<ResurfaceCard['kind'], string>> = {
  'past-self': 'resurface.kind.pastSelf',
  tension: 'resurface.kind.tension',
  'srs-due': 'resurface.kind.srsDue',
  'new-connection': 'resurface.kind.newConnection',
  blindspot: 'resurface.kind.blindspot',
  recall: 'resurface.recall.kind',
  briefing: 'resurface.briefing.kind',
  'universe-today': 'resurface.universe.kind',
  identity: 'resurface.identity.kind',
  'model-lens': 'resurface.modelLens.kind',
  'ext-task': 'resurface.extTask.kind',
  'review-due': 'resurface.reviewDue.kind',
  'action-queue': 'resurface.actionQueue.kind',
  'memory-rule': 'resurface.memoryRule.kind',
};

export const RITUAL_CARD_KINDS = Object.keys(RITUAL_KIND_TEXTS) as CardKind[];

/** Under this a card is remembered, so that the next days avoid it; empty for an empty card. */
export function recentPickKey(card: ResurfaceCard): string {
  if (card.empty) return '';
  switch (card.kind) {
    case 'past-self':
      return card.notePath;
    case 'tension':
      return tensionKey(card);
    case 'srs-due':
      return card.nodeId;
    case 'new-connection':
      return linkKey(card);
    case 'blindspot':
      return card.cluster;
    case 'model-lens':
      return card.targetPath;
    case 'ext-task':
      return `ext-task:${card.task.id}`;
    case 'review-due':
      return `review:${card.path}`;
    case 'recall':
      return recallCardKey(card);
    default:
      return card.kind;
  }
}

export function recallCardKey({ resolved, target, path }: RecallCard): string {
  return resolved === 'remembered' ? `recall-ok:${path}` : `recall:${target}:${path}`;
}

/** Tells two cards of one deck apart. */
export function ritualCardKey(card: ResurfaceCard): string {
  switch (card.kind) {
    case 'past-self':
    case 'tension':
    case 'srs-due':
    case 'new-connection':
    case 'blindspot':
      return `${card.kind}:${recentPickKey(card)}`;
    case 'recall':
    case 'review-due':
      return `${card.kind}:${card.path}`;
    default:
      return card.kind;
  }
}

/** The notes and folders that a card is about. */
export function ritualCardPaths(card: ResurfaceCard): string[] {
  if (card.empty) return [];
  switch (card.kind) {
    case 'past-self':
      return [card.notePath];
    case 'tension':
      return [card.aPath, card.bPath];
    case 'srs-due':
      return card.nodeId.startsWith('flashcard:') ? [] : [card.nodeId];
    case 'new-connection':
      return [card.fromPath, card.toPath];
    case 'blindspot':
      return [card.cluster, ...(card.entryPath ? [card.entryPath] : [])];
    case 'recall':
    case 'review-due':
      return [card.path];
    case 'model-lens':
      return [card.targetPath];
    case 'briefing':
      return card.items.map(({ path }) => path);
    default:
      return [];
  }
}
