// Shows the page that an HTML block makes, below its source.

import { Decoration, WidgetType } from '@codemirror/view';
import { createPreviewStage } from '#features/rendering/page/html-preview.ts';
import { drawnBlocks } from './drawn.ts';
import { drawnFences } from './fence-scan.ts';

export const htmlPreviewBlocks = drawnBlocks({
  scan: ({ doc }) => drawnFences(doc).filter(({ info }) => info.preview && info.group === null),
  draw({ to, code, info }) {
    const widget = new PreviewWidget(code, info.height);
    return Decoration.widget({ widget, block: true, side: 1 }).range(to);
  },
  isOneStep: false,
});

class PreviewWidget extends WidgetType {
  readonly code: string;
  readonly height: number | null;

  constructor(code: string, height: number | null) {
    super();
    this.code = code;
    this.height = height;
  }

  override eq(other: PreviewWidget): boolean {
    return this.code === other.code && this.height === other.height;
  }

  override toDOM(): HTMLElement {
    const dom = document.createElement('div');
    dom.className = 'cm-lp-preview';
    dom.append(createPreviewStage(this.code, this.height));
    return dom;
  }

  override ignoreEvent(): boolean {
    return true;
  }
}
