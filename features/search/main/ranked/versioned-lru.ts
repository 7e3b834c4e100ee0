// Answers that hold for one version of what they are about: a newer one forgets them all.

export class VersionedLru<Value> {
  readonly #capacity: number;
  readonly #entries = new Map<string, Value>(); // the one used last stands at the end
  #version: number | undefined;

  constructor(capacity: number) {
    this.#capacity = capacity;
  }

  get size(): number {
    return this.#entries.size;
  }

  get(version: number, key: string): Value | undefined {
    this.#turnTo(version);
    const value = this.#entries.get(key);
    if (value !== undefined) this.#put(key, value);
    return value;
  }

  set(version: number, key: string, value: Value): void {
    this.#turnTo(version);
    this.#put(key, value);
    if (this.#entries.size > this.#capacity) {
      this.#entries.delete(this.#entries.keys().next().value!);
    }
  }

  #put(key: string, value: Value): void {
    this.#entries.delete(key);
    this.#entries.set(key, value);
  }

  #turnTo(version: number): void {
    if (version !== this.#version) this.#entries.clear();
    this.#version = version;
  }
}
