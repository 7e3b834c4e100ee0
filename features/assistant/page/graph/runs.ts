// Has a request of the panel answered: in words about the universe, with what they propose drawn into it,
// or with a page or a script.

import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { fireAndForget, recordHotExchange } from '#features/search/page/semantic.ts';
import type { ActivityHandle } from '../activity/store.ts';
import { analyzeGraphNode } from '../ask/graph-node.ts';
import { makeArtifact, refused } from '../ask/make-artifact.ts';
import { artifactFailureText } from '../chat/turn-result.ts';
import { classifyArtifactRequest } from '../request/artifact-kind.ts';
import type { ArtifactMakers } from '../studio/artifact-deps.ts';
import { freeSlug } from '../studio/generate-page.ts';
import { hasKnownStyle, persistStyle } from '../studio/known-style.ts';
import { generatePageVariants, type PageVariant } from '../studio/page-variants.ts';
import { createTitleFinder, type GraphAnswer, parseGraphAnswer } from './answer.ts';
import { type GraphRequest, graphPrompt, nameOf } from './context.ts';
import { createGhostOverlay } from './ghosts.ts';
import { answerSections, paragraph, section } from './results.ts';

export interface GraphRunOptions {
  universe: Pick<PanelHandles, 'scene' | 'nodeById' | 'meshes' | 'adjacency' | 'selectNode'>;
  /** What pages and scripts are made with; `signal` ends the making. */
  makersFor(signal: AbortSignal): ArtifactMakers;
  activity: ActivityHandle;
}

export type GraphRuns = ReturnType<typeof createGraphRuns>;

const MOST_GHOSTS = 4;

export function createGraphRuns({ universe, makersFor, activity }: GraphRunOptions) {
  const { scene, nodeById, meshes, selectNode } = universe;
  const ghosts = createGhostOverlay(scene);
  return { answer, clearOverlay: ghosts.clear, dispose: ghosts.dispose };

  /** What to show. Rejects with words for the user, or as `analyzeGraphNode` does. */
  async function answer(request: GraphRequest, signal: AbortSignal): Promise<HTMLElement[]> {
    const { question } = request;
    const kind = question ? classifyArtifactRequest(question) : 'question';
    if (kind === 'code') return makeCode(question, signal);
    if (kind === 'page') return makePage(question, signal);
    activity.send({ type: 'think' });
    const { instruction, context } = graphPrompt(request, universe);
    const text = await analyzeGraphNode(instruction, context, signal);
    signal.throwIfAborted();
    const said = parseGraphAnswer(text);
    const findNote = createTitleFinder(nodeById.values());
    draw(said, request.nodeId, findNote);
    fireAndForget(recordHotExchange(subjectOf(request), said.summary || text));
    return answerSections(said, { findNote, selectNode });
  }

  function draw(
    { newNodes, newLinks }: GraphAnswer,
    nodeId: string | null,
    findNote: (title: string) => string | undefined,
  ): void {
    ghosts.clear();
    const placeOf = (id: string | null | undefined) => meshes.get(id ?? '')?.position;
    const anchor = placeOf(nodeId);
    if (anchor) for (const _node of newNodes.slice(0, MOST_GHOSTS)) ghosts.addNode(anchor);
    for (const { src, tgt } of newLinks) {
      const [from, to] = [placeOf(findNote(src)), placeOf(findNote(tgt))];
      if (from && to) ghosts.addLink(from, to, 0.7);
    }
  }

  function subjectOf({ action, nodeId, question }: GraphRequest): string {
    const node = nodeById.get(nodeId ?? '');
    return question || [action, ...(node ? [nameOf(node)] : [])].join(' · ');
  }

  async function makeCode(question: string, signal: AbortSignal): Promise<HTMLElement[]> {
    await make('code', question, makersFor(signal), signal);
    return [section('kivoCode.title', paragraph('kivoCode.created'))];
  }

  /** Whoever has not said yet which style they like is asked first. */
  async function makePage(question: string, signal: AbortSignal): Promise<HTMLElement[]> {
    const makers = makersFor(signal);
    if (await hasKnownStyle()) {
      await make('page', question, makers, signal);
      return [section('kivoPages.title', paragraph('kivoPages.created'))];
    }
    const slug = await freeSlug(question, makers.page);
    const made = await generatePageVariants({ prompt: question }, makers.page);
    signal.throwIfAborted();
    if (!made.ok) throw new Error(failureText('kivoPages.failed', refused(made)));
    return [stylePicker(made.variants, (html) => makers.page.show(html, slug))];
  }
}

async function make(
  kind: 'page' | 'code',
  question: string,
  makers: ArtifactMakers,
  signal: AbortSignal,
): Promise<void> {
  const isStopped = () => signal.aborted;
  const made = await makeArtifact({ kind, question, lang: currentLanguage(), isStopped }, makers);
  signal.throwIfAborted();
  if (made.ok) return;
  throw new Error(failureText(kind === 'page' ? 'kivoPages.failed' : 'kivoCode.failed', made));
}

function failureText(key: string, failure: Parameters<typeof artifactFailureText>[0]): string {
  return `${translate(key)} ${artifactFailureText(failure)}`;
}

function stylePicker(variants: readonly PageVariant[], show: (html: string) => void): HTMLElement {
  const buttons = variants.map(({ key, html }) => {
    const button = createElement(
      `<button type="button" class="btn-secondary btn-sm" data-i18n="kivoPages.variant.${key}"></button>`,
    );
    button.addEventListener('click', async () => {
      picker.remove();
      await persistStyle(key).catch((error) => {
        console.warn('[kivo-page] style not kept:', error);
        eventBus.emit('toast:error', { message: translate('kivoPages.styleNotKept') });
      });
      show(html);
    });
    return button;
  });
  const row = createElement('<div class="kivo-choices"></div>');
  row.append(...buttons);
  const picker = section('kivoPages.pickStyle', row);
  return picker;
}
