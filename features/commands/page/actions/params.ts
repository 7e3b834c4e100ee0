// What an action takes, and whether what it was given fits.

import { parseRecord } from '#base/common/parse-json.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { isRecord } from '#base/common/records.ts';
import { findTool } from '../../common/tools.ts';

export interface ParamsSchema {
  readonly $schema: string;
  readonly type: 'object';
  readonly properties: Readonly<Record<string, ParamSchema>>;
  readonly required?: readonly string[];
  readonly additionalProperties: false;
}

export interface ParamSchema {
  readonly type: 'string' | 'number' | 'boolean';
  /** For the model. */
  readonly description?: string;
  readonly maxLength?: number;
  readonly enum?: readonly string[];
  readonly minimum?: number;
  readonly maximum?: number;
  /** The text has to be of this kind: see `ParamFormats`. */
  readonly 'x-orvane'?: string;
}

export type ParamValues = Readonly<Record<string, string | number | boolean | undefined>>;

/** Answers the text as it is to be used, or nothing to refuse it. */
export type ParamFormats = Readonly<Record<string, (text: string) => string | null | false>>;

export type ValidatedParams = { ok: true; values: ParamValues } | { ok: false; error: string };

export const NOTE_PATH = 'note-path';
const NOTE_PATH_LENGTH = 512;

export function paramsSchema(
  properties: Readonly<Record<string, ParamSchema>>,
  required: readonly string[] = [],
): ParamsSchema {
  return Object.freeze({
    $schema: 'https://json-schema.org/draft/2020-12/schema',
    type: 'object',
    properties: Object.freeze(properties),
    ...(required.length > 0 && { required: Object.freeze([...required]) }),
    additionalProperties: false,
  });
}

export const NO_PARAMS = paramsSchema({});

export function notePathParam(description: string): ParamSchema {
  return { type: 'string', maxLength: NOTE_PATH_LENGTH, 'x-orvane': NOTE_PATH, description };
}

/** What one of Kivo's tools takes, in the same form. */
export function toolParamsSchema(name: string): ParamsSchema {
  const tool = findTool(name);
  if (!tool) throw new Error(`[actions] outil de Kivo inconnu : ${name}`);
  const properties = tool.params.map(({ name, kind, desc }): [string, ParamSchema] => {
    const isPath = ['path', 'a', 'b'].includes(name);
    return [
      name,
      {
        type: kind === 'int' ? 'number' : 'string',
        ...(isPath && { 'x-orvane': NOTE_PATH }),
        description: desc,
      },
    ];
  });
  const required = tool.params.filter(({ required }) => required).map(({ name }) => name);
  return paramsSchema(Object.fromEntries(properties), required);
}

/** Such as "path: chemin .md, passage?: string". */
export function describeActionParams({ properties, required = [] }: ParamsSchema): string {
  return Object.entries(properties)
    .map(([name, param]) => {
      const type = param['x-orvane'] === NOTE_PATH ? 'chemin .md' : param.type;
      return `${name}${required.includes(name) ? '' : '?'}: ${param.enum?.join('|') ?? type}`;
    })
    .join(', ');
}

/** An error tells the model what to correct. */
export function validateActionParams(
  id: string,
  { properties, required = [] }: ParamsSchema,
  raw: unknown,
  formats: ParamFormats = {},
): ValidatedParams {
  const refuse = (detail: string) => ({
    ok: false as const,
    error: `invalid_params:${id} — ${detail}`,
  });
  const given = paramsObject(raw);
  if (!given) return refuse('les paramètres doivent être un objet JSON');
  const unknown = Object.keys(given).find((name) => !Object.hasOwn(properties, name));
  if (unknown !== undefined) {
    const known = Object.keys(properties).join(', ') || 'aucun';
    return refuse(`« ${cutText(unknown, 40)} » inconnu ; paramètres permis : ${known}`);
  }
  const values: Record<string, string | number | boolean> = {};
  for (const [name, param] of Object.entries(properties)) {
    const value = Object.hasOwn(given, name) ? given[name] : undefined;
    if (value === undefined || value === null || value === '') {
      if (!required.includes(name)) continue;
      return refuse(`« ${name} » manquant (${param.description ?? name})`);
    }
    const read = READERS[param.type](param, value, formats);
    if ('fault' in read) return refuse(`« ${name} » ${read.fault}`);
    values[name] = read.value;
  }
  return { ok: true, values };
}

function paramsObject(raw: unknown): Record<string, unknown> | undefined {
  if (raw === undefined || raw === null || raw === '') return {};
  if (typeof raw === 'string') return parseRecord(raw);
  return isRecord(raw) ? raw : undefined;
}

type Read = { value: string | number | boolean } | { fault: string };
type Reader = (param: ParamSchema, value: unknown, formats: ParamFormats) => Read;

const READERS: Readonly<Record<ParamSchema['type'], Reader>> = {
  string(param, value, formats) {
    const text = Number.isFinite(value) ? String(value) : value;
    if (typeof text !== 'string') return { fault: 'doit être du texte' };
    const { maxLength = Infinity, enum: allowed, 'x-orvane': format } = param;
    if (text.length > maxLength) return { fault: `dépasse ${maxLength} caractères` };
    if (allowed) {
      const wanted = text.trim().toLowerCase();
      const known = allowed.find((option) => option.toLowerCase() === wanted);
      if (known !== undefined) return { value: known };
      return { fault: `= « ${cutText(text, 40)} » ; valeurs : ${allowed.join(', ')}` };
    }
    if (format === undefined) return { value: text };
    const formatted = Object.hasOwn(formats, format) && formats[format]!(text);
    return formatted ? { value: formatted } : { fault: `refusé : ${cutText(text, 120)}` };
  },
  number({ minimum = -Infinity, maximum = Infinity }, value) {
    const number = typeof value === 'string' && value.trim() ? Number(value) : value;
    if (typeof number !== 'number' || !Number.isFinite(number)) {
      return { fault: 'doit être un nombre' };
    }
    return number < minimum || number > maximum ? { fault: 'hors bornes' } : { value: number };
  },
  boolean(_param, value) {
    if (typeof value === 'boolean') return { value };
    if (value === 'true' || value === 'false') return { value: value === 'true' };
    return { fault: 'doit être true ou false' };
  },
};
