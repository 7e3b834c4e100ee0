// A service that people connect: their keys, the way in and out, and what it may read.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { textElement } from '#base/ui/markup.ts';
import type { Connectors, SettingsPatch } from '#contract/channels/settings.ts';
import { actionButton, whileResting } from '../../rows.ts';
import type { SettingsTabContext } from '../../tab.ts';
import { bodyNote, createActionLine, createConsent, createCredentialField } from './fields.ts';
import { type ConnectorRow, createRowFrame, sourceText } from './row.ts';
import { refreshFiguresSoon, type Source, type SourceStatus } from './sources.ts';

export function createSourceRow(context: SettingsTabContext, source: Source): ConnectorRow {
  const { id, credential } = source;
  const connectors = () => context.getSettings().connectors;
  const record = () => connectors()[id] as Record<string, unknown>;
  const text = (name: string) => sourceText(id, name);

  const fields = source.fields.map(({ name, placeholder, isSecret = false }) =>
    createCredentialField({
      label: text(placeholder),
      marker: [`data-conn-${id}`, name],
      isSecret,
      read: () => String(record()[name] ?? ''),
      keep: (value) => context.save({ connectors: { [id]: { [name]: value } } }),
    }),
  );
  const key =
    credential &&
    createCredentialField({
      label: text(credential.placeholder),
      marker: [credential.marker],
      isSecret: true,
      read: () => credential.read(connectors()),
    });
  const redirect = textElement('p', 'conn-note conn-redirect');
  redirect.setAttribute(`data-conn-${id}-redirect`, '');
  const line = createActionLine(id);
  line.button.setAttribute(`data-conn-${id}-action`, '');
  const reconnect = actionButton(translate('settings.connectors.reconnect'), () => act('connect'));
  reconnect.className = 'btn-primary';
  reconnect.hidden = true;
  reconnect.setAttribute(`data-conn-${id}-reconnect`, '');
  line.dom.prepend(...(key ? [key.dom] : []), reconnect);
  const { flag, label, hint } = source.consent;
  const consent = createConsent({
    flag,
    label: text(label),
    ...(hint && { hint: translate(`settings.connectors.${hint}`) }),
    read: () => consentIn(connectors(), id, flag),
    async keep(isGiven) {
      const isSaved = await context.save({ connectors: consentPatch(id, flag, isGiven) });
      if (isSaved && isGiven) refreshFigures();
      return isSaved;
    },
  });
  const docs = source.docs && { label: text('docLink'), url: source.docs };
  const frame = createRowFrame(id, [
    ...(source.note ? [bodyNote(text(source.note), docs || undefined)] : []),
    ...(source.docs ? [redirect] : []),
    ...fields.map(({ dom }) => dom),
    line.dom,
    consent.dom,
  ]);

  let latest = 0;
  let isUnderWay = false;
  line.button.addEventListener('click', () => act(line.button.dataset.mode));
  key?.dom.addEventListener('keydown', ({ key, isComposing }) => {
    const { disabled, dataset } = line.button;
    if (key !== 'Enter' || isComposing || disabled || dataset.mode !== 'connect') return;
    void act();
  });
  void refresh();
  return {
    dom: frame.dom,
    update(): void {
      for (const field of [...fields, ...(key ? [key] : [])]) field.update();
      consent.update();
      void refresh();
    },
  };

  async function refresh(): Promise<void> {
    const turn = ++latest;
    const asked = source.status();
    if (!asked) {
      frame.say('—', '');
      line.result.textContent = '—';
      return;
    }
    const status = await asked.catch(() => undefined); // what was said last stays
    if (status && turn === latest && !isUnderWay) show(status);
  }

  function show({ isConnected, text: said, needsReconnect = false, redirectUri }: SourceStatus) {
    const isWorking = isConnected && !needsReconnect;
    const cta = isWorking ? translate('settings.connectors.manage') : text('connect');
    frame.say(said, cta, needsReconnect);
    line.result.textContent = said;
    line.button.textContent = text(isConnected ? 'disconnect' : 'connect');
    line.button.dataset.mode = isConnected ? 'disconnect' : 'connect';
    reconnect.hidden = !needsReconnect;
    redirect.textContent = redirectUri
      ? sourceText('social', 'redirectHint', { uri: redirectUri })
      : '';
  }

  function refreshFigures(): void {
    if (BRINGS_FIGURES.has(id)) refreshFiguresSoon();
  }

  async function act(mode = 'connect'): Promise<void> {
    isUnderWay = true;
    await whileResting([line.button, reconnect], async () => {
      try {
        if (mode === 'connect') await connect();
        else if (await source.disconnect()) context.saved();
      } catch (error) {
        context.status(ipcErrorMessage(error), 'err');
      }
    });
    isUnderWay = false;
    if (frame.dom.isConnected) await refresh();
  }

  async function connect(): Promise<void> {
    await Promise.all(fields.map((field) => field.saved())); // the service is asked with what stands there
    line.result.textContent = text('connecting');
    frame.say(text('connecting'), '');
    const answer = await source.connect(key?.value() ?? '');
    if (answer?.ok) {
      context.saved();
      key?.show();
      if (consentIn(connectors(), id, flag)) refreshFigures();
    } else if (answer) context.status(source.failureText(answer.error ?? ''), 'err');
  }
}

const BRINGS_FIGURES = new Set<Source['id']>(['gumroad', 'stripe', 'instagram', 'tiktok']);

/** Google's consents stand beside its account, since that has two; all others within theirs. */
function consentIn(connectors: Connectors, id: Source['id'], flag: string): boolean {
  const holder = flag in connectors ? connectors : connectors[id];
  const name = flag in connectors ? flag : 'enabled';
  return (holder as unknown as Record<string, unknown>)[name] === true;
}

function consentPatch(
  id: Source['id'],
  flag: string,
  isGiven: boolean,
): NonNullable<SettingsPatch['connectors']> {
  return id === 'google' || id === 'gmail' ? { [flag]: isGiven } : { [id]: { enabled: isGiven } };
}
