// Shows code that the assistant wrote: read, never run.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { highlightCodeHtml } from '#features/rendering/common/code-tokens.ts';
import { type CodeArtifact, languageFromFilename } from './artifacts.ts';

export function createCodeView() {
  const dom = createElement(`
    <div class="np-code-view">
      <figure class="zr-code">
        <figcaption class="zr-code-head"><span class="np-code-filename zr-code-title"></span><span class="np-code-lang"></span></figcaption>
        <pre class="np-code-pre"><code class="np-code-code"></code></pre>
      </figure>
      <p class="np-code-explanation"></p>
      <p class="np-code-sources ui-hint"></p>
    </div>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.np-code-${name}`)!;
  return {
    dom,
    show({ code, filename, explanation, citations = [], ...given }: CodeArtifact): void {
      const language = given.language || languageFromFilename(filename);
      part('filename').textContent = filename;
      part('lang').textContent = language;
      part('code').innerHTML = highlightCodeHtml(code, language);
      part('explanation').textContent = explanation
        ? `${translate('kivoPages.explanation')} ${explanation}`
        : '';
      part('sources').textContent =
        citations.length > 0 ? `${translate('kivoPages.sources')} ${citations.join(', ')}` : '';
    },
  };
}
