// The forms in which a model may call the application's actions.

import { isRunnableAction, type RunnableAction } from './action.ts';
import { offeredActions } from './offered.ts';
import type { ParamSchema } from './params.ts';

export interface StrictObject {
  type: 'object';
  additionalProperties: false;
  required: string[];
  properties: Record<string, unknown>;
}

/** One for all actions without parameters, then one for each of the others. */
export function runActionSchemas(): StrictObject[] {
  const actions = offeredActions()
    .filter(isRunnableAction)
    .filter(({ surfaces }) => surfaces.kivo);
  const takesParams = ({ params }: RunnableAction) => Object.keys(params.properties).length > 0;
  const plain = actions.filter((action) => !takesParams(action)).map(({ id }) => id);
  return [
    ...(plain.length > 0 ? [callSchema(plain, nullable(strictObject({})))] : []),
    ...actions.filter(takesParams).map(({ id, params: { properties, required = [] } }) => {
      const entries = Object.entries<ParamSchema>(properties).map(([name, param]) => [
        name,
        required.includes(name) ? param : nullable(param),
      ]);
      return callSchema([id], strictObject(Object.fromEntries(entries)));
    }),
  ];
}

function callSchema(ids: readonly string[], params: unknown): StrictObject {
  return strictObject({
    tool: { type: 'string', enum: ['run_action'] },
    params: strictObject({ id: { type: 'string', enum: ids }, params }),
  });
}

function strictObject(properties: Record<string, unknown>): StrictObject {
  return {
    type: 'object',
    additionalProperties: false,
    required: Object.keys(properties),
    properties,
  };
}

/** A value that may be left out has to be null: strict forms name every property. */
function nullable<Schema extends { type: string; enum?: readonly string[] }>(schema: Schema) {
  const { type, enum: allowed } = schema;
  return { ...schema, type: [type, 'null'], ...(allowed && { enum: [...allowed, null] }) };
}
