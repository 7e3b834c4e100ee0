// The colours that a note gives to its words, while it is written.

import type { Extension } from '@codemirror/state';
import { Decoration } from '@codemirror/view';
import {
  CLOSE_TAG,
  COLOR_SPAN_RE,
  openTag,
  TEXT_COLOR_IDS,
} from '#features/rendering/common/text-colors.ts';
import { enclosing } from '../syntax.ts';
import { matchMarks } from './marks.ts';
import './blocks.css';

const tag = Decoration.mark({ class: 'cm-c-tag' });
const texts = new Map<string, Decoration>(
  TEXT_COLOR_IDS.map((id) => [id, Decoration.mark({ class: `cm-c-text cm-c-${id}` })]),
);

export function colorSpanMarks(): Extension {
  return matchMarks(COLOR_SPAN_RE, (mark, from, [span, id = ''], view) => {
    if (enclosing(view.state, from, ['FencedCode'], 1)) return;
    const start = from + openTag(id).length;
    const end = from + span.length - CLOSE_TAG.length;
    mark(from, start, tag);
    if (start < end) mark(start, end, texts.get(id)!);
    mark(end, from + span.length, tag);
  });
}
