// One line for each thing that the assistant did on its way to an answer.

import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ToolCall, ToolOutcome } from '#features/commands/common/tool-records.ts';
import { findAction } from '#features/commands/page/actions/catalogue.ts';
import { noteOrSourceName } from '#vault/common/sources/names.ts';

type Label = (parameter: (name: string) => string) => string;

const LABELS: Readonly<Record<string, Label>> = {
  search_vault: (of) => translate('kivoChat.tool.search', { query: of('query') }),
  read_note: (of) => translate('kivoChat.tool.read', { title: noteOrSourceName(of('path')) }),
  list_recent: () => translate('kivoChat.tool.recent'),
  open_note: (of) => translate('kivoChat.tool.openNote', { title: noteOrSourceName(of('path')) }),
  open_graph: () => translate('kivoChat.tool.openGraph'),
  open_panel: (of) => translate('kivoChat.tool.openPanel', { panel: of('panel') }),
  web_search: (of) => translate('kivoChat.tool.webSearch', { query: of('query') }),
  web_fetch: (of) => translate('kivoChat.tool.webFetch', { url: of('url') }),
  read_url: (of) => translate('kivoChat.tool.readUrl', { source: urlHost(of('url')) }),
  list_actions: () => translate('kivoChat.tool.listActions'),
  run_action(of) {
    const action = findAction(of('id'));
    if (!action) return translate('kivoChat.tool.runActionUnknown');
    return translate('kivoChat.tool.runAction', { title: translate(action.titleKey) });
  },
  ...Object.fromEntries(
    ['note', 'edit', 'links', 'tension_note', 'flashcards', 'quiz', 'identity'].map((kind) => [
      `propose_${kind}`,
      () => translate('kivoChat.tool.propose'),
    ]),
  ),
};

/** The tool's own name when there are no words for it. */
export function toolCallLabel({ tool, params }: ToolCall): string {
  const label = Object.hasOwn(LABELS, tool) ? LABELS[tool] : undefined;
  return label?.((name) => String(params[name] ?? '')) ?? tool;
}

export type ToolRow = ReturnType<typeof createToolRow>;

export function createToolRow(call: ToolCall) {
  const dom = createElement<HTMLDetailsElement>(`
    <details class="kchat-tool kchat-tool-on">
      <summary class="kchat-tool-head">
        ${iconHtml(isSearch(call) ? 'search' : 'doc')}
        <span class="kchat-tool-label"></span>
        <span class="kchat-tool-state">…</span>
      </summary>
      <pre class="kchat-tool-body"></pre>
    </details>`);
  const [label, state, body] = ['label', 'state', 'body'].map(
    (part) => dom.querySelector(`.kchat-tool-${part}`)!,
  ) as [Element, Element, Element];
  label.textContent = toolCallLabel(call);

  return {
    dom,
    /** Shows what came of the call. */
    settle(outcome: ToolOutcome): void {
      if (outcome.status === 'error') {
        this.end('failed');
        body.textContent = toolCallLabel(call); // the reason is written for the model
        return;
      }
      // The lists in a note are not results.
      const n = isSingle(call) ? 0 : (outcome.observation.match(/^\s*- /gm)?.length ?? 0);
      dom.classList.remove('kchat-tool-on');
      state.textContent =
        n > 0 ? translate('kivoChat.tool.results', { n }) : translate('kivoChat.tool.ok');
      body.textContent = [toolCallLabel(call), ...notesOf(outcome)].join('\n');
    },
    /** Nothing came of it. */
    end(how: 'failed' | 'interrupted'): void {
      state.textContent = translate(`kivoChat.tool.${how}`);
      dom.classList.remove('kchat-tool-on');
      dom.classList.toggle('kchat-tool-err', how === 'failed');
    },
  };
}

/** Observations are written for the model, in its language: people see which notes were used. */
function notesOf(outcome: ToolOutcome): string[] {
  if (outcome.status === 'proposal') return [outcome.proposal.title];
  const sources = outcome.status === 'ok' ? outcome.sources : undefined;
  return [...new Set(sources)].map((path) => `– ${noteOrSourceName(path)}`);
}

function isSearch({ tool }: ToolCall): boolean {
  return tool.startsWith('search') || tool === 'web_search';
}

/** Brings one text, not a list of findings. */
function isSingle({ tool }: ToolCall): boolean {
  return ['read_note', 'web_fetch', 'read_url'].includes(tool);
}

function urlHost(url: string): string {
  return URL.canParse(url) ? new URL(url).hostname.replace(/^www\./, '') : url;
}
