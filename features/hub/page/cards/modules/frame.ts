// Around the content of every module card.

import './modules.css';

export function moduleFrame(module: string, content: string): string {
  return `<div class="dash-m dash-m-${module}">${content}</div>`;
}
