// Which model of the user's own server answers: the usual one, else the first that can.

import { parseJson } from '#base/common/parse-json.ts';
import { recordOf } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { readStart, readWhole } from './http.ts';

type LocalServer = Settings['qwenLocal'];

interface Requests {
  /** Sends the request to the model of this name. */
  ask(model: string): Promise<Response>;
  /** The models that the server has. */
  list(): Promise<Response>;
}

const MOST_TRIED = 5;
/** They make no text, or the server has it made in a cloud. */
const OTHER_KINDS = /embed|rerank|\bbge\b|whisper|tts|diffusion|[:-]cloud$/i;
/** A key, a queue or a pause: another model would fare no better. */
const OTHER_REASONS = [401, 403, 408, 429];

/** `remember` keeps the name with the address, for the next run and for the settings. */
export function createLocalModels(remember: (server: Required<LocalServer>) => unknown) {
  /** By the address of their server. */
  const known = new Map<string, string>();
  const modelOf = ({ url, model }: LocalServer, usual: string) =>
    known.get(url) ?? (model && !OTHER_KINDS.test(model) ? model : usual);

  return {
    modelOf,
    async ask(server: LocalServer, usual: string, { ask, list }: Requests): Promise<Response> {
      const { url } = server;
      const first = modelOf(server, usual);
      const answered = (model: string, response: Response) => {
        known.set(url, model);
        if (model !== (server.model ?? usual)) remember({ url, model });
        return response;
      };
      const response = await ask(first);
      if (response.ok) return answered(first, response);
      if (!(await lacksModel(response.clone()))) return response;
      for (const model of (await namesIn(list())).filter((name) => name !== first)) {
        const other = await ask(model);
        void (other.ok ? response : other).body?.cancel();
        if (other.ok) return answered(model, other);
      }
      return response;
    },
  };
}

export type LocalModels = ReturnType<typeof createLocalModels>;

async function lacksModel(response: Response): Promise<boolean> {
  const text = await readStart(response);
  if (OTHER_REASONS.includes(response.status)) return false;
  return response.status === 404 || /model/i.test(text);
}

async function namesIn(list: Promise<Response>): Promise<string[]> {
  const { text } = await list.then(({ body }) => readWhole(body)).catch(() => ({ text: '' }));
  const { data } = recordOf(parseJson(text));
  const names = (Array.isArray(data) ? data : []).map((model) => recordOf(model).id);
  return names
    .filter((name) => typeof name === 'string')
    .filter((name) => !OTHER_KINDS.test(name))
    .slice(0, MOST_TRIED);
}
