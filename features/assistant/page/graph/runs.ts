// Has a request of the panel answered, and draws into the universe what the answer proposes.

import { translate } from '#base/page/i18n.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import type { ActivityHandle } from '#features/models/page/activity/store.ts';
import { fireAndForget, recordHotExchange } from '#features/search/page/semantic.ts';
import { analyzeGraphNode } from '../ask/graph-node.ts';
import { classifyArtifactRequest } from '../request/artifact-kind.ts';
import { createTitleFinder, type GraphAnswer, parseGraphAnswer } from './answer.ts';
import { type GraphRequest, graphPrompt, nameOf } from './context.ts';
import { createGhostOverlay } from './ghosts.ts';
import { type MakingOptions, makeFromUniverse } from './making.ts';
import { answerSections } from './results.ts';

export interface GraphRunOptions extends MakingOptions {
  universe: Pick<PanelHandles, 'scene' | 'nodeById' | 'meshes' | 'adjacency' | 'selectNode'>;
  activity: ActivityHandle;
}

export type GraphRuns = ReturnType<typeof createGraphRuns>;

const MOST_GHOSTS = 4;

export function createGraphRuns(options: GraphRunOptions) {
  const { universe, activity } = options;
  const { scene, nodeById, meshes, selectNode } = universe;
  const ghosts = createGhostOverlay(scene);
  return { answer, clearOverlay: ghosts.clear, dispose: ghosts.dispose };

  /** What to show. Rejects with words for the user, or as `analyzeGraphNode` does. */
  async function answer(request: GraphRequest, signal: AbortSignal): Promise<HTMLElement[]> {
    const { question } = request;
    const kind = question ? classifyArtifactRequest(question) : 'question';
    if (kind !== 'question') return makeFromUniverse({ kind, question }, options, signal);
    activity.send({ type: 'think' });
    const { instruction, context } = graphPrompt(request, universe);
    const text = await analyzeGraphNode(instruction, context, signal);
    signal.throwIfAborted();
    const said = parseGraphAnswer(text);
    const findNote = createTitleFinder(nodeById.values());
    const sections = answerSections(said, { findNote, selectNode });
    if (sections.length === 0) throw new Error(translate('llmFail.empty_response'));
    draw(said, request.nodeId, findNote);
    fireAndForget(recordHotExchange(subjectOf(request), said.summary || text));
    return sections;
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
}
