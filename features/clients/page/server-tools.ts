// The tools of the servers that the user has connected, as actions that Kivo can propose. Each call waits
// for a yes: nobody knows what such a tool does.

import { parseJson } from '#base/common/parse-json.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { plainSlug } from '#base/common/prose/letters.ts';
import { recordOf } from '#base/common/records.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ServerTool } from '#contract/channels/clients.ts';
import {
  actionDone,
  actionSurfaces,
  PLAIN_ACTION,
  type RunnableAction,
} from '#features/commands/page/actions/action.ts';
import { setPassingActions } from '#features/commands/page/actions/catalogue.ts';
import { type ParamSchema, paramsSchema } from '#features/commands/page/actions/params.ts';

/** A model is told of all of them at each request. */
const MOST_TOOLS = 40;
/**
 * Holds for the description of a tool and for that of each parameter.
 */
const DESCRIPTION_CHARS = 200;
const ANSWER_CHARS = 8000;

/**
 * Loads once at the start and again at each 'mcp:servers'. A load that fails hands nothing on, so
 * the actions of the load before stay in place.
 */
export function followServerTools(): void {
  const load = () => void loadActions().then(setPassingActions, () => {});
  eventBus.on('mcp:servers', load);
  load(); // they outlive the page
}

/**
 * Sends one call over the bridge and gives back the answer as text. It throws where there is no
 * bridge or the call was refused, with the reason as message, and also where the tool itself
 * reports an error.
 */
export async function askServerTool(id: string, tool: string, args: object): Promise<string> {
  const answer = await getOrvane()?.mcp?.call?.({ id, tool, args: { ...args } });
  if (!answer?.ok) throw new Error(answer?.reason ?? 'no_bridge');
  const { content, isError } = recordOf(answer.result);
  const parts = (Array.isArray(content) ? content : []).map(recordOf);
  // A part without text leaves its type as a trace: a text "Il pleut." and a part of type image
  // give "Il pleut." and "[image]", with an empty line between them.
  const text = parts.map((part) => part.text ?? `[${part.type}]`).join('\n\n');
  // A tool that failed still comes in an answer that is ok, so the flag inside the result has to
  // be looked at separately.
  if (isError === true) throw new Error(text);
  return cutText(text, ANSWER_CHARS);
}

/**
 * Without a bridge the result is an empty list, no error. A server whose answer is not ok adds no
 * tools, but a call that rejects makes the whole load fail.
 */
async function loadActions(): Promise<RunnableAction[]> {
  const { mcp } = getOrvane() ?? {};
  const servers = (await mcp?.list?.())?.servers ?? [];
  const actions = servers
    .filter(({ connected }) => connected)
    .map(async (server) => {
      const answer = await mcp?.tools?.(server.id);
      return answer?.ok ? answer.tools.map((tool) => toolAction(server, tool)) : [];
    });
  // Promise.all keeps the order of the servers, whichever answers first, so the limit cuts from
  // the end: of two servers with 30 and 20 tools, the second keeps its first 10.
  return (await Promise.all(actions)).flat().slice(0, MOST_TOOLS);
}

/**
 * Builds the action from the server's own words and schema. The id joins the slug of the server
 * name with the unchanged tool name, as in "meteo.weather"; a name that leaves no slug counts as
 * "server".
 */
function toolAction(
  server: { id: string; name: string },
  { name, description = '', inputSchema }: ServerTool,
): RunnableAction {
  const { properties, required } = recordOf(inputSchema);
  const kinds = Object.entries(recordOf(properties)).map(
    ([param, schema]) => [param, recordOf(schema)] as const,
  );
  const needed = (Array.isArray(required) ? required : []).map(String);
  const title = `${server.name} : ${name}`;
  return {
    ...PLAIN_ACTION,
    id: `${plainSlug(server.name) || 'server'}.${name}`,
    titleKey: title, // what is no key is its own text
    descKey: cutText(description || title, DESCRIPTION_CHARS),
    trust: 'modify',
    params: paramsSchema(
      Object.fromEntries(kinds.map(([param, schema]) => [param, paramOf(schema)])),
      needed,
    ),
    caps: ['vault'],
    effort: 'E1',
    surfaces: actionSurfaces({ kivo: true }),
    keywords: `${title} ${description}`,
    owner: server.name,
    needs: ['askServerTool'],
    async run(values, { ports }) {
      // Goes through the parameters of the schema, not the given values, so an undeclared one is
      // not sent and a missing one is left out. For a type that is not plain the text is parsed:
      // "[1,2]" becomes a list. Text that yields nothing when parsed goes as it was written.
      const given = kinds.flatMap(([param, { type }]) => {
        const value = values[param];
        if (value === undefined) return [];
        return [[param, isPlain(type) ? value : (parseJson(String(value)) ?? value)]];
      });
      const text = await ports.askServerTool!(server.id, name, Object.fromEntries(given));
      return actionDone('actions.done.serverTool', { title, text });
    },
  };
}

/** Lists and objects are written as text. */
function paramOf({ type, description, enum: allowed }: Record<string, unknown>): ParamSchema {
  const said = typeof description === 'string' ? cutText(description, DESCRIPTION_CHARS) : '';
  if (type === 'boolean') return { type, ...(said && { description: said }) };
  if (type === 'number' || type === 'integer') {
    return { type: 'number', ...(said && { description: said }) };
  }
  const words = isPlain(type) ? said : `${said} (JSON)`.trim();
  // Choices are passed on only if all of them are strings, since the parameter itself is declared
  // as one.
  const isChoice = Array.isArray(allowed) && allowed.every((value) => typeof value === 'string');
  return {
    type: 'string',
    ...(words && { description: words }),
    ...(isChoice && { enum: allowed }),
  };
}

/**
 * Both paramOf and run ask this, so that exactly what is announced as JSON is parsed later. A
 * missing type, or a list of several types, is not plain.
 */
function isPlain(type: unknown): boolean {
  return ['string', 'number', 'integer', 'boolean'].includes(String(type));
}
