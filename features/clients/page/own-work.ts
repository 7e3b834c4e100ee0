// What Kivo itself is doing, and what it may touch meanwhile.

import type { BusTopics } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';

const STEPS = ['atomize', 'judge', 'connect', 'resurface'];

/**
 * Bus events change the variables below and `update` writes them to the page. The panel runs
 * `update` too, with each of its redraws, for instance when the settings or the language change.
 */
export function createOwnWork(webAllowed: () => boolean) {
  const steps = STEPS.map((step) => `<li data-i18n="process.steps.${step}"></li>`).join('');
  const dom = createElement(`
    <div class="proc-own">
      <h3 data-i18n="process.touch.title"></h3>
      <p><span data-i18n="process.touch.vault"></span> · <span class="proc-writes"></span> · <span class="proc-web"></span></p>
      <h3 data-i18n="process.progress.title"></h3>
      <p class="proc-progress" role="status"></p>
      <p class="proc-rule" hidden></p>
      <h3 data-i18n="process.steps.title"></h3>
      <ul class="proc-steps">${steps}</ul>
    </div>`);
  // The names here and in the destructuring must keep the same order, as the cast hides a mix-up.
  const [writes, web, progress, rule] = ['writes', 'web', 'progress', 'rule'].map(
    (part) => dom.querySelector<HTMLElement>(`.proc-${part}`)!,
  ) as [HTMLElement, HTMLElement, HTMLElement, HTMLElement];
  /** Of the work under way; between two, the settings hold. */
  let harness: BusTopics['process:harness'] | undefined;
  // A function and not a finished string, so that each `update` translates it again in the
  // language of the moment.
  let progressText = () => translate('process.progress.idle');
  let newRule: string | undefined;

  const tell = (text: () => string) => {
    progressText = text;
    update();
  };
  const subscriptions = [
    eventBus.on('process:harness', (allowed) => {
      // A new run brings its own limits, and the rule told during the one before disappears.
      harness = allowed;
      newRule = undefined;
      update();
    }),
    eventBus.on('process:start', ({ task }) =>
      tell(() => translate('process.progress.task', { task })),
    ),
    eventBus.on('process:loop', ({ iteration: i, max, verdict }) =>
      tell(() => {
        const said = translate(`process.verdict.${verdict === 'PASS' ? 'pass' : 'fail'}`);
        return translate('process.progress.line', { i, max, verdict: said });
      }),
    ),
    eventBus.on('process:rule', (added) => {
      newRule = added.rule;
      update();
    }),
    eventBus.on('process:done', ({ summary }) => {
      // Must come before `tell`, which calls `update` at once: the line about the web then follows
      // the settings again. The rule stays in view until the next 'process:harness'.
      harness = undefined;
      tell(() => translate('process.progress.done', { summary }));
    }),
  ];

  function update(): void {
    // Between two tasks no write is approved, so the count falls back to 0.
    const { approvedWrites, webAllowed: isWebOn } = harness ?? {
      approvedWrites: 0,
      webAllowed: webAllowed(),
    };
    writes.textContent = translatePlural('process.touch.writes', approvedWrites);
    web.textContent = translate(`process.touch.web${isWebOn ? 'On' : 'Off'}`);
    progress.textContent = progressText();
    // Compared with undefined, so an empty rule would still show its line.
    rule.hidden = newRule === undefined;
    rule.textContent = translate('process.progress.ruleAdded', { rule: newRule ?? '' });
  }

  return {
    dom,
    update,
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
    },
  };
}
