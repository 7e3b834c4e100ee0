// Writes tiny models in the place of real ones, for tests:
//
//   node tools/make-test-models.ts FOLDER
//   ORVANE_VAULT=… ULMAR_SEMANTIC_MODEL_DIR=FOLDER npm start
//
// Each word has a fixed random direction, and words of one meaning share it. So texts are close when
// they share words, or meanings of the table below. The application reads them as it reads real ones.

import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

/** Without accents, in small letters. */
const MEANINGS: readonly (readonly string[])[] = [
  ['voiture', 'automobile', 'vehicule', 'car', 'coche'],
  ['medecin', 'docteur', 'doctor', 'physician', 'medico'],
  ['maison', 'logement', 'house', 'home', 'casa'],
  ['argent', 'monnaie', 'money', 'cash', 'dinero'],
  ['joie', 'bonheur', 'joy', 'happiness', 'alegria'],
  ['mer', 'ocean', 'sea', 'mar'],
  ['sommeil', 'dormir', 'sleep', 'dormant', 'sueno'],
  ['travail', 'emploi', 'work', 'job', 'trabajo'],
];

const WIDTH = 384;
const SPECIAL = ['[PAD]', '[UNK]', '[CLS]', '[SEP]'];

export async function writeTestModels(folder: string): Promise<void> {
  const { vocabulary, table } = makeWords();
  const models = {
    'paraphrase-multilingual-MiniLM-L12-v2': embeddingModel(table),
    'mmarco-mMiniLMv2-L12-H384-v1': crossEncoder(table),
  };
  for (const [name, model] of Object.entries(models)) {
    await mkdir(join(folder, name, 'onnx'), { recursive: true });
    await writeFile(join(folder, name, 'onnx/model_quantized.onnx'), model);
    await writeFile(join(folder, name, 'tokenizer.json'), JSON.stringify(tokenizer(vocabulary)));
    await writeFile(join(folder, name, 'tokenizer_config.json'), '{"model_max_length":512}');
  }
}

/** The words of the table whole, and pairs of letters from which all others are put together. */
function makeWords() {
  const letters = [...'abcdefghijklmnopqrstuvwxyz0123456789'];
  const pieces = letters.flatMap((first) => [first, ...letters.map((second) => first + second)]);
  const directions = [
    ...MEANINGS,
    ...pieces.map((piece) => [piece]),
    ...pieces.map((piece) => [`##${piece}`]),
  ];
  const vocabulary: Record<string, number> = {};
  for (const [id, word] of SPECIAL.entries()) vocabulary[word] = id;
  const rows: Float32Array[] = SPECIAL.map(() => new Float32Array(WIDTH)); // they mean nothing
  const random = createRandom();
  for (const [place, words] of directions.entries()) {
    const weight = place < MEANINGS.length ? 4 : 1; // texts share pairs of letters by chance
    const row = Float32Array.from({ length: WIDTH }, () => weight * (random() - 0.5));
    for (const word of words) {
      vocabulary[word] = rows.length;
      rows.push(row);
    }
  }
  const table = Buffer.concat(rows.map((row) => Buffer.from(row.buffer)));
  return { vocabulary, table: tensor('table', [rows.length, WIDTH], table) };
}

/** The same numbers at each run. */
function createRandom(): () => number {
  let state = 1;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

function tokenizer(vocabulary: Record<string, number>): object {
  const special = (id: string, type: number) => ({ SpecialToken: { id, type_id: type } });
  const text = (id: string, type: number) => ({ Sequence: { id, type_id: type } });
  const single = [special('[CLS]', 0), text('A', 0), special('[SEP]', 0)];
  return {
    version: '1.0',
    added_tokens: SPECIAL.map((content, id) => ({ id, content, special: true })),
    normalizer: {
      type: 'BertNormalizer',
      clean_text: true,
      handle_chinese_chars: true,
      strip_accents: true,
      lowercase: true,
    },
    pre_tokenizer: { type: 'BertPreTokenizer' },
    post_processor: {
      type: 'TemplateProcessing',
      single,
      pair: [...single, text('B', 1), special('[SEP]', 1)],
      special_tokens: {},
    },
    decoder: { type: 'WordPiece', prefix: '##', cleanup: true },
    model: {
      type: 'WordPiece',
      unk_token: '[UNK]',
      continuing_subword_prefix: '##',
      max_input_characters_per_word: 100,
      vocab: vocabulary,
    },
  };
}

// What follows writes the format of the models: messages of numbered fields.

const INPUTS = ['input_ids', 'attention_mask', 'token_type_ids'];
const FLOAT = 1;
const INT64 = 7;

/** Gives the direction of each word. */
function embeddingModel(table: Buffer): Buffer {
  const nodes = [node('Gather', ['table', 'input_ids'], 'last_hidden_state')];
  return model(nodes, table, value('last_hidden_state', FLOAT, ['texts', 'words', WIDTH]));
}

/** Gives one number for a question and a passage: ten times the cosine between the two. */
function crossEncoder(table: Buffer): Buffer {
  const nodes = [
    node('Gather', ['table', 'input_ids'], 'words'),
    node('Cast', ['token_type_ids'], 'passage', { to: FLOAT }),
    node('Cast', ['attention_mask'], 'all', { to: FLOAT }),
    node('Sub', ['all', 'passage'], 'question'),
    ...['passage', 'question'].flatMap((part) => [
      node('Unsqueeze', [part], `${part} row`, { axes: [1] }),
      node('MatMul', [`${part} row`, 'words'], `${part} sum`),
      node('LpNormalization', [`${part} sum`], `${part} direction`, { axis: 2, p: 2 }),
    ]),
    node('Mul', ['passage direction', 'question direction'], 'product'),
    node('ReduceSum', ['product'], 'cosine', { axes: [2], keepdims: 0 }),
    node('Mul', ['cosine', 'ten'], 'logits'),
  ];
  const ten = tensor('ten', [1], Buffer.from(Float32Array.of(10).buffer));
  return model(nodes, table, value('logits', FLOAT, ['texts', 1]), ten);
}

function model(nodes: Buffer[], table: Buffer, output: Buffer, ...constants: Buffer[]): Buffer {
  const graph = message(
    ...nodes.map((node) => field(1, node)),
    field(2, 'test'),
    ...[table, ...constants].map((constant) => field(5, constant)),
    ...INPUTS.map((name) => field(11, value(name, INT64, ['texts', 'words']))),
    field(12, output),
  );
  return message(field(1, 8), field(7, graph), field(8, message(field(1, ''), field(2, 11))));
}

function node(
  kind: string,
  inputs: string[],
  output: string,
  attributes: Record<string, number | number[]> = {},
): Buffer {
  return message(
    ...inputs.map((input) => field(1, input)),
    field(2, output),
    field(4, kind),
    ...Object.entries(attributes).map(([name, content]) =>
      field(
        5,
        Array.isArray(content)
          ? message(field(1, name), ...content.map((one) => field(8, one)), field(20, 7))
          : message(field(1, name), field(3, content), field(20, 2)),
      ),
    ),
  );
}

function tensor(name: string, sizes: number[], data: Buffer): Buffer {
  return message(
    ...sizes.map((size) => field(1, size)),
    field(2, FLOAT),
    field(8, name),
    field(9, data),
  );
}

function value(name: string, type: number, sizes: (number | string)[]): Buffer {
  const shape = message(
    ...sizes.map((size) => field(1, message(field(typeof size === 'string' ? 2 : 1, size)))),
  );
  const kind = message(field(1, message(field(1, type), field(2, shape))));
  return message(field(1, name), field(2, kind));
}

function message(...fields: Buffer[]): Buffer {
  return Buffer.concat(fields);
}

function field(number: number, content: number | string | Buffer): Buffer {
  if (typeof content === 'number') return Buffer.concat([whole(number * 8), whole(content)]);
  const bytes = Buffer.from(content);
  return Buffer.concat([whole(number * 8 + 2), whole(bytes.length), bytes]);
}

/** Seven bits in each byte, the lowest first. */
function whole(number: number): Buffer {
  const bytes: number[] = [];
  for (let rest = number; ; rest = Math.floor(rest / 128)) {
    if (rest < 128) return Buffer.from([...bytes, rest]);
    bytes.push((rest % 128) + 128);
  }
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const [folder] = process.argv.slice(2);
  if (!folder) throw new Error('Name the folder: node tools/make-test-models.ts FOLDER');
  await writeTestModels(folder);
}
