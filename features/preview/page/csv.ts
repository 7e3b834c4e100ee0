// Delimited text as a table: which sign parts its cells, and the first rows.

const DELIMITERS = [',', ';', '\t', '|'];
const SNIFFED_CHARACTERS = 65_536;
const SNIFFED_RECORDS = 10;

export interface ParsedCsv {
  /** The first record; null when there is none. */
  header: string[] | null;
  /** The first of the others. All are as wide as the widest. */
  rows: string[][];
  /** Records behind the header, kept or not. */
  totalRows: number;
  delimiter: string;
}

export function parseCsv(text: string, maxRows = 500): ParsedCsv {
  const content = text.replace(/^\uFEFF/, '');
  const delimiter = sniffDelimiter(content);
  const kept: string[][] = [];
  let count = 0;
  for (const record of readRecords(content, delimiter)) {
    if (count++ <= maxRows) kept.push(record);
  }
  const width = Math.max(0, ...kept.map((record) => record.length));
  const [header = null, ...rows] = kept.map((record) => [
    ...record,
    ...Array<string>(width - record.length).fill(''),
  ]);
  return { header, rows, totalRows: Math.max(0, count - 1), delimiter };
}

/** The sign that gives the widest records, above all if they are equally wide; else the comma. */
function sniffDelimiter(text: string): string {
  const sample = text.slice(0, SNIFFED_CHARACTERS);
  let best = { delimiter: ',', score: 0 };
  for (const delimiter of DELIMITERS) {
    const widths = readRecords(sample, delimiter)
      .take(SNIFFED_RECORDS)
      .map((record) => record.length)
      .toArray();
    const widest = Math.max(0, ...widths);
    const score = widest * (widths.every((width) => width === widest) ? 10 : 1);
    if (widest > 1 && score > best.score) best = { delimiter, score };
  }
  return best.delimiter;
}

/** Each record as its cells. Quotes may hold delimiters, line breaks and doubled quotes. */
function* readRecords(text: string, delimiter: string): Generator<string[], undefined> {
  const sign = delimiter.replace(/[|]/, '\\|');
  // A cell, or the next piece of it, then what ends it.
  const pieces = new RegExp(
    `"([^"]*(?:""[^"]*)*)(?:"|$)|([^${sign}\\r\\n]+)|(${sign})|\\r?\\n|\\r`,
    'y',
  );
  let record: string[] = [];
  let cell = '';
  for (let at = 0; at < text.length; at = pieces.lastIndex) {
    pieces.lastIndex = at;
    // A quote opens only an empty cell; elsewhere it is text.
    const isText = text[at] === '"' && cell !== '';
    const piece = isText ? undefined : pieces.exec(text);
    if (!piece) {
      cell += text[at];
      pieces.lastIndex = at + 1;
    } else if (piece[1] !== undefined) cell += piece[1].replaceAll('""', '"');
    else if (piece[2] !== undefined) cell += piece[2];
    else {
      record.push(cell);
      cell = '';
      if (piece[3]) continue;
      if (record.length > 1 || record[0] !== '') yield record;
      record = [];
    }
  }
  if (cell !== '' || record.length > 0) yield [...record, cell];
}
