// An answer while it comes: its words as they stream in, and what is done for it.

import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import type { ActivityHandle } from '#features/models/page/activity/store.ts';
import { fencedStretches } from '#features/rendering/common/fences.ts';
import { noteOrSourceName } from '#vault/common/sources/names.ts';
import { createToolTrace } from '../cards/trace.ts';
import type { ChatController } from '../controller/types.ts';
import type { EffortEvent, TurnEvent } from '../loop/events.ts';
import { spokenAnswer } from '../loop/spoken-answer.ts';
import { createEffortLine } from './effort-line.ts';
import type { JumpToLatest } from './jump.ts';
import { createAnswer } from './messages.ts';
import { createResearchChip } from './research-chip.ts';
import { createToolRow, type ToolRow } from './tool-rows.ts';

export interface TurnViewOptions {
  list: HTMLElement;
  jump: JumpToLatest;
  activity: ActivityHandle;
  controller: Pick<ChatController, 'openNote' | 'undoWrite' | 'openCrawler'>;
}

export function createTurnView({ list, jump, activity, controller }: TurnViewOptions) {
  const answer = createAnswer();
  const { dom, content } = answer;
  content.innerHTML =
    '<div class="kchat-dots ui-dots"><span></span><span></span><span></span></div>';
  dom.classList.add('kchat-msg-live');
  list.append(dom);
  const trace = createToolTrace(dom, content, { ...controller, titleOf: noteOrSourceName });
  const effort = createEffortLine(content);
  const rows = new Map<number, ToolRow>();
  const pending = new Set<ToolRow>();
  const proposals: ToolProposal[] = [];
  const research = createResearchChip(controller.openCrawler);
  let streamed = '';
  /** What comes next takes the place of what stands there. */
  let startsAnew = false;
  let frame = 0;
  jump.follow();

  function paint(): void {
    frame = 0;
    answer.write(withClosedFence(spokenAnswer(streamed)));
    jump.follow();
  }

  function onOutcome({ index, call, outcome }: Extract<TurnEvent, { type: 'tool-outcome' }>): void {
    const row = rows.get(index);
    if (row) {
      row.settle(outcome);
      pending.delete(row);
    }
    trace.recordOutcome(outcome);
    if (outcome.status === 'proposal') proposals.push(outcome.proposal);
    if (isReading(call.tool)) {
      const count = outcome.status === 'ok' ? outcome.sources?.length : undefined;
      activity.send({ type: 'process', action: 'reading', ...(count !== undefined && { count }) });
    }
    if (call.tool === 'read_note' && outcome.status === 'ok') effort.onNoteRead();
  }

  return {
    answer,
    trace,
    /** Those that the tools made on the way. */
    proposals,
    streamed: () => spokenAnswer(streamed),
    onChunk(text: string): void {
      if (startsAnew) streamed = '';
      startsAnew = false;
      streamed += text;
      activity.send({ type: 'think' });
      frame ||= requestAnimationFrame(paint); // however many words come, one picture shows them
    },
    onEffort(event: EffortEvent): void {
      effort.onEffort(event);
      if (event.type === 'escalate' || event.type === 'reanswer') startsAnew = streamed !== '';
      jump.follow();
    },
    onEvent(event: TurnEvent): void {
      if (event.type === 'tool-call') {
        const row = createToolRow(event.call);
        rows.set(event.index, row);
        pending.add(row);
        activity.send({ type: 'act', ...actionOf(event.call.tool) });
        trace.addCall(row.dom, event.call.tool);
        if (research && event.call.tool.startsWith('web_')) trace.addAction(research.dom);
        effort.stayLast();
      } else if (event.type === 'tool-outcome') {
        onOutcome(event);
      } else if (event.type === 'answer-complete') {
        effort.onAnswerCheck(event);
        if (event.mode === 'rewrite') startsAnew = streamed !== '';
      }
      jump.follow();
    },
    /** What was under way came to nothing. */
    endCalls(how: 'failed' | 'interrupted'): void {
      for (const row of pending) row.end(how);
      pending.clear();
      trace.refresh();
    },
    /** The text that stays. */
    finish(text: string): void {
      cancelAnimationFrame(frame);
      dom.classList.remove('kchat-msg-live');
      answer.finish(text);
    },
    destroy(): void {
      cancelAnimationFrame(frame);
      effort.remove();
      research?.release();
      trace.finish();
    },
  };
}

/** A search on the web, or a sum, is neither. */
function actionOf(tool: string): { action?: string } {
  if (isReading(tool)) return { action: 'reading' };
  return tool.startsWith('propose') ? { action: 'writing' } : {};
}

function isReading(tool: string): boolean {
  return tool.startsWith('search') || tool.startsWith('read');
}

/** Code shows as code from its first line on. */
function withClosedFence(text: string): string {
  const rest = text.slice(fencedStretches(text).at(-1)?.end ?? 0);
  const [opening] = /`{3,}/.exec(rest) ?? [];
  return opening ? `${text}\n${opening}` : text;
}
