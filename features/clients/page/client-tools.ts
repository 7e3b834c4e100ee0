// The tools as outside assistants see them: those of Kivo that make sense there, and four of their own.

import {
  ASSISTANT_TOOLS,
  type AssistantTool,
  CLIENT_HIDDEN_TOOLS,
} from '#features/commands/common/tools.ts';
import { CAPTURE_LIMITS as LIMITS } from '#features/review/common/capture.ts';

export const MCP_TOOL_PREFIX = 'orvane_';

interface ToolSchema {
  type: 'object';
  properties: Readonly<Record<string, object>>;
  required: readonly string[];
}

/** A tool as the protocol describes it. */
export interface OfferedTool {
  name: string;
  description: string;
  inputSchema: ToolSchema;
}

export interface McpToolSpec extends OfferedTool {
  /** `propose` adds to what waits for the user, `read` reads notes. */
  access: 'propose' | 'read';
}

const WAITS =
  " N'ÉCRIT RIEN : prépare une proposition que l'utilisateur approuve dans ORVANE ; l'appel attend sa décision.";
const RETURNS_AT_ONCE =
  ' Writes nothing: it adds a proposal the user accepts or declines in ORVANE; the call returns at once.';

const text = (maxLength: number, description: string) => ({
  type: 'string',
  maxLength,
  description,
});

export const MCP_CLIENT_TOOLS: readonly McpToolSpec[] = [
  proposing(
    'record_decision',
    'Propose recording a decision the user just made (what they chose, among which options, and why).',
    {
      title: text(LIMITS.title, 'Short name of the decision, e.g. "Move the backend to Postgres".'),
      options: {
        type: 'array',
        maxItems: LIMITS.options,
        items: { type: 'string', maxLength: LIMITS.option },
        description: 'Options that were considered (optional).',
      },
      chosen: text(LIMITS.title, 'The option the user chose.'),
      rationale: text(LIMITS.text, "Why, in the user's own reasoning."),
      expected: text(LIMITS.text, 'What the user expects to happen (optional).'),
    },
    ['title', 'chosen', 'rationale'],
  ),
  proposing(
    'record_prediction',
    'Propose recording a prediction the user made, with a probability and a date to check it.',
    {
      claim: text(LIMITS.claim, 'The prediction, stated so it can be judged true or false.'),
      probability: {
        type: 'number',
        minimum: 0,
        maximum: 1,
        description: 'How likely the user thinks it is, from 0 to 1.',
      },
      horizon_date: {
        type: 'string',
        pattern: '^\\d{4}-\\d{2}-\\d{2}$',
        description: 'Date to check the prediction (YYYY-MM-DD).',
      },
    },
    ['claim', 'probability', 'horizon_date'],
  ),
  proposing(
    'record_question',
    'Propose recording a lasting open question the user is asking themselves (not a quick factual one).',
    { question: text(LIMITS.question, 'The question, in the user’s words.') },
    ['question'],
  ),
  {
    name: 'get_context',
    access: 'read',
    description:
      "Read the user's ORVANE context (the files in .orvane/context/: identity, domains, map, decisions, tensions, recent notes). Call it before answering about their projects.",
    inputSchema: { type: 'object', properties: {}, required: [] },
  },
];

function proposing(
  name: string,
  description: string,
  properties: ToolSchema['properties'],
  required: readonly string[],
): McpToolSpec {
  const inputSchema = { type: 'object', properties, required } as const;
  return { name, access: 'propose', description: description + RETURNS_AT_ONCE, inputSchema };
}

export function isOfferedToClients({ name }: AssistantTool): boolean {
  return !CLIENT_HIDDEN_TOOLS.includes(name);
}

export function mcpToolSchemas(catalogue: readonly AssistantTool[]): OfferedTool[] {
  return catalogue.filter(isOfferedToClients).map(({ name, type, description, params }) => ({
    name: MCP_TOOL_PREFIX + name,
    description: type === 'write' ? description + WAITS : description,
    inputSchema: {
      type: 'object',
      properties: Object.fromEntries(
        params.map(({ name, kind, desc }) => [
          name,
          { type: kind === 'int' ? 'number' : 'string', description: desc },
        ]),
      ),
      required: params.filter(({ required }) => required).map(({ name }) => name),
    },
  }));
}

export function captureToolSchemas(): OfferedTool[] {
  return MCP_CLIENT_TOOLS.map(({ name, description, inputSchema }) => ({
    name: MCP_TOOL_PREFIX + name,
    description,
    inputSchema,
  }));
}

/** The tool of Kivo's that an assistant means; undefined for those that it is not offered. */
export function mcpToolFromPrefixedName(name: unknown): AssistantTool | undefined {
  const bare = bareName(name);
  return ASSISTANT_TOOLS.find((tool) => tool.name === bare && isOfferedToClients(tool));
}

export function captureToolFromPrefixedName(name: unknown): McpToolSpec | undefined {
  const bare = bareName(name);
  return MCP_CLIENT_TOOLS.find((tool) => tool.name === bare);
}

function bareName(name: unknown): string | undefined {
  const isOurs = typeof name === 'string' && name.startsWith(MCP_TOOL_PREFIX);
  return isOurs ? name.slice(MCP_TOOL_PREFIX.length) : undefined;
}
