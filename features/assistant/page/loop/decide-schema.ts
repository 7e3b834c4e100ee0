// The form of a decision, for the providers that hold a model to one.

import type { AssistantTool, ToolParam } from '#features/commands/common/tools.ts';
import { runActionSchemas } from '#features/commands/page/actions/call-schemas.ts';
import { MAX_CALLS_PER_DECISION, MAX_THOUGHT_CHARS } from '../tools/model-json.ts';

const NOTE_TOOLS = ['read_note', 'open_note', 'propose_edit'];

type Schema = Readonly<Record<string, unknown>>;

/** With `knownPaths`, no other note can be read, opened or changed. */
export function buildDecideSchema(
  offered: readonly AssistantTool[],
  knownPaths: readonly string[] = [],
): Schema {
  const calls = offered.flatMap(({ name, params }) =>
    name === 'run_action'
      ? runActionSchemas()
      : strictObject({
          tool: { type: 'string', enum: [name] },
          params: strictObject(
            Object.fromEntries(
              params.map((param) => {
                const isKnown = param.name === 'path' && NOTE_TOOLS.includes(name);
                const values = isKnown && knownPaths.length > 0 ? { enum: knownPaths } : {};
                return [param.name, { ...paramSchema(param), ...values }];
              }),
            ),
          ),
        }),
  );
  return strictObject({
    thought: {
      type: 'string',
      maxLength: MAX_THOUGHT_CHARS,
      description: `ce que tu cherches à savoir, en une phrase (≤ ${MAX_THOUGHT_CHARS} c.)`,
    },
    done: {
      type: 'boolean',
      description: 'true quand tu en sais assez : calls est alors vide',
    },
    calls: {
      type: 'array',
      maxItems: MAX_CALLS_PER_DECISION,
      description: `1 à ${MAX_CALLS_PER_DECISION} appels INDÉPENDANTS, ou [] quand done est true`,
      items: calls.length > 0 ? { anyOf: calls } : strictObject({}),
    },
  });
}

/** All that is listed must be there, and nothing else may: providers ask for it. */
function strictObject(properties: Schema): Schema {
  return {
    type: 'object',
    properties,
    required: Object.keys(properties),
    additionalProperties: false,
  };
}

function paramSchema({ kind, desc, required }: ToolParam): Schema {
  const type = kind === 'int' ? 'integer' : 'string';
  const description = kind === 'json' ? `${desc} — objet JSON écrit en texte` : desc;
  return { type: required ? type : [type, 'null'], description };
}
