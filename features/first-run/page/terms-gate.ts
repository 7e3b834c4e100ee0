// Before the first use, and after each change of the terms: they are accepted, or nothing starts.

import './terms-gate.css';
import { translate, translateMarkup } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { TERMS_VERSION } from '../common/legal-docs.ts';
import { dialHtml } from './dial.ts';
import { getLegalDocViewer } from './legal-doc-viewer.ts';

/** Resolves when the start may go on. Settings that cannot be read hold nobody back. */
export async function ensureTermsAccepted(): Promise<void> {
  try {
    const settings = await getOrvane()?.settings?.read?.();
    if (!settings || settings.legal?.termsAcceptedVersion === TERMS_VERSION) return;
  } catch (error) {
    console.warn('[legal-gate] settings.read() a échoué — gate non bloquant:', error);
    return;
  }
  await askForAcceptance();
  try {
    await getOrvane()?.settings?.write?.({
      legal: { termsAcceptedAt: Date.now(), termsAcceptedVersion: TERMS_VERSION },
    });
  } catch (error) {
    console.warn('[legal-gate] échec de la persistance de l’acceptation:', error);
  }
}

function askForAcceptance(): Promise<void> {
  const gate = document.createElement('div');
  gate.id = 'legal-gate';
  gate.className = 'lg-root tx-modal-root on';
  const link = (id: string, key: string) =>
    `<button type="button" class="lg-doc-link" data-doc="${id}">${translate(key)}</button>`;
  gate.innerHTML = `
    <div class="tx-modal lg-card" role="dialog" aria-modal="true" aria-labelledby="lgt-title" aria-describedby="lgt-sub">
      <div aria-hidden="true">${dialHtml()}</div>
      <h1 id="lgt-title">${translate('legal.gate.title')}</h1>
      <p id="lgt-sub">${translate('legal.gate.subtitle')}</p>
      <label class="lg-accept">
        <input type="checkbox" class="ui-check" />
        <span>${translateMarkup('legal.gate.checkbox')
          .replace('{{privacy}}.', '<span class="lg-end">{{privacy}}.</span>')
          .replace('{{terms}}', link('terms', 'legal.gate.linkTerms'))
          .replace('{{privacy}}', link('privacy', 'legal.gate.linkPrivacy'))}</span>
      </label>
      <footer class="fw-foot">
        <button type="button" class="btn-primary lg-activate" disabled>${translate('legal.gate.accept')}</button>
      </footer>
    </div>`;
  const box = gate.querySelector<HTMLInputElement>('input')!;
  const accept = gate.querySelector<HTMLButtonElement>('.lg-activate')!;
  box.addEventListener('change', () => {
    accept.disabled = !box.checked;
  });
  box.addEventListener('keydown', ({ key }) => {
    if (key === 'Enter') accept.click(); // does nothing as long as it is disabled
  });
  gate.addEventListener('click', (event) => {
    const id = (event.target as HTMLElement).closest<HTMLElement>('[data-doc]')?.dataset.doc;
    if (id !== 'terms' && id !== 'privacy') return;
    event.preventDefault(); // the link stands in the label of the box
    getLegalDocViewer().open(id);
  });
  document.body.append(gate);
  box.focus();
  return new Promise((resolve) => {
    accept.addEventListener('click', () => {
      gate.remove();
      resolve();
    });
  });
}
