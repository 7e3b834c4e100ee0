// All that figures take to become pictures.

export { visualHoleIds } from '../../common/recall.ts';
export { miniProblem } from '../../common/render/mini.ts';
export { renderVisualImage } from './images.ts';
