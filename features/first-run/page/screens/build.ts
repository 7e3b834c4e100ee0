// The universe as it comes into being, a folder after the other.

import { escapeHtml } from '#base/common/escape-html.ts';
import { shortenHomePath } from '#base/common/path-display.ts';
import { renderFolderTreePreview } from '#vault/common/structure/plans.ts';
import { type InterviewState, planOf } from '../interview/state.ts';
import type { ScreenView } from './parts.ts';

export function renderBuildStep({ state, options, say }: ScreenView): string {
  const { phase, drawnLines, openError, createdRoot, loss, importReport, copied } = state;
  const lines = treeLines(state);
  const next = lines[drawnLines]?.name;
  const ended = loss ? say(loss.key, { n: loss.n }) : say('interview.built');
  const copies = planOf(state).import && importReport ? importReport.count : 0;
  const share = copied > 0 ? `${Math.floor(copied * 100)} % · ` : '';
  const working =
    copies > 1 ? share + say('interview.copying', { n: copies }) : say('onboarding.building');
  const log = phase === 'done' ? ended : working;
  const place = shortenHomePath(createdRoot, options.universesDir ?? '');
  const drawn = lines
    .slice(0, drawnLines)
    .map(({ branch, name }) => `<span><i>${branch}</i>${escapeHtml(name)}</span>`);
  return `
    <h1 id="osf-title">${say('onboarding.buildTitle')}</h1>
    <pre class="osf-tree" data-slot="build-tree">${drawn.join('')}</pre>
    <p class="osf-log" role="status" data-slot="build-log">${phase === 'run' && next ? escapeHtml(next) : openError ? say(openError) : log}</p>
    <p class="ui-hint" data-slot="build-done" ${phase === 'done' ? '' : 'hidden'}>${say('onboarding.willUse')} <span class="fw-path">${escapeHtml(place)}</span></p>`;
}

/** The tree to draw: before each name the lines that lead to it. */
export function treeLines(state: InterviewState): { branch: string; name: string }[] {
  const { universeName, folders } = planOf(state);
  const tree = renderFolderTreePreview(universeName, {
    topFolders: folders.filter((path) => !path.includes('/')),
    clusters: folders.filter((path) => path.includes('/')),
  });
  return tree.split('\n').map((line) => {
    const branch = /^[\s│├└─]*/.exec(line)![0];
    return { branch, name: line.slice(branch.length) };
  });
}
