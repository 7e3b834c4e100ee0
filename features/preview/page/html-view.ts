// A page of the vault in a frame that reaches nobody. Its scripts run only when the user says so, in a
// document of an origin of its own: the one that the application serves for this.

import { iconHtml } from '#base/common/icons.ts';
import { NOTE_FRAME_URL } from '#base/common/note-frame.ts';
import { translate } from '#base/page/i18n.ts';
import type { PreviewContext } from './context.ts';
import { prepareHtmlFile } from './html-file.ts';
import { showUnreadable } from './text-views.ts';

export async function htmlView(stage: HTMLElement, context: PreviewContext): Promise<void> {
  const text = await context.readText();
  if (text === null) return showUnreadable(stage, context);
  const page = await prepareHtmlFile(text, context.path, context.readTextAt);
  if (!context.alive()) return;
  let runsScripts = false;
  const show = () => {
    const frame = runsScripts ? scriptedFrame(page.open) : stillFrame(page.still);
    frame.className = 'fpv-frame';
    frame.referrerPolicy = 'no-referrer';
    frame.title = context.name;
    stage.replaceChildren(frame);
    context.syncExtraAction();
  };
  context.setExtraAction({
    label: translate('preview.html.toggle'),
    icon: iconHtml('bolt'),
    pressed: () => runsScripts,
    run(): void {
      runsScripts = !runsScripts;
      show();
    },
  });
  show();
}

function stillFrame(page: string): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', '');
  frame.srcdoc = page;
  return frame;
}

/** The served document writes what it is given, and keeps its own policy. */
function scriptedFrame(page: string): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', 'allow-scripts');
  frame.addEventListener('load', () => frame.contentWindow?.postMessage(page, '*'), { once: true });
  frame.src = NOTE_FRAME_URL;
  return frame;
}
