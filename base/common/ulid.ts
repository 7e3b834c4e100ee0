// Ids that sort in the order in which they were made.

const ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
const ULID = /^[0-9A-HJKMNP-TV-Z]{26}$/;
const TIME_LENGTH = 10;

let lastTime = -1;
let lastDigits: number[] = [];

/** Strictly increasing within one process, also when the clock steps back. */
export function ulid(now: number): string {
  const time = Math.max(now, lastTime);
  lastDigits = time === lastTime ? nextDigits(lastDigits) : randomDigits();
  lastTime = time;
  return timeText(time) + lastDigits.map((digit) => ALPHABET[digit]).join('');
}

export function isUlid(value: unknown): value is string {
  return typeof value === 'string' && ULID.test(value);
}

/** When the id was made, as far as its maker's clock knew. */
export function ulidTime(id: string): number {
  const digits = [...id.slice(0, TIME_LENGTH)];
  return digits.reduce((time, digit) => time * 32 + ALPHABET.indexOf(digit), 0);
}

function timeText(time: number): string {
  let text = '';
  for (let rest = time; text.length < TIME_LENGTH; rest = Math.floor(rest / 32)) {
    text = ALPHABET[rest % 32] + text;
  }
  return text;
}

function randomDigits(): number[] {
  return Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte % 32);
}

function nextDigits(digits: readonly number[]): number[] {
  const next = [...digits];
  for (let i = next.length - 1; i >= 0; i--) {
    next[i] = ((next[i] ?? 0) + 1) % 32;
    if (next[i] !== 0) break;
  }
  return next;
}
