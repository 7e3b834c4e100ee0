// What was asked about sources and authors, kept as long as the page lives: some of it costs a call to a
// model.

export type Answers<Value> = ReturnType<typeof createAnswers<Value>>;

/** A failure is not kept: the next one who asks tries again. */
export function createAnswers<Value>() {
  const known = new Map<string, Value>();
  const running = new Map<string, Promise<Value>>();

  return {
    known: (key: string) => known.get(key),
    ask(key: string, make: () => Promise<Value>): Promise<Value> {
      const value = known.get(key);
      if (value !== undefined) return Promise.resolve(value);
      const asked = running.get(key);
      if (asked) return asked;
      const answer = make();
      running.set(key, answer);
      const end = () => {
        if (running.get(key) === answer) running.delete(key);
      };
      answer.then((value) => {
        if (running.get(key) === answer) known.set(key, value);
        end();
      }, end);
      return answer;
    },
    forget(key: string): void {
      known.delete(key);
      running.delete(key);
    },
  };
}
