// Rules that are asked of thousands of notes, folder by folder, work out each folder once.

/** `rule`, which remembers its last answer. */
export function keepLast<Answer>(rule: (text: string) => Answer): (text: string) => Answer {
  let last: { text: string; answer: Answer } | undefined;
  return (text) => {
    if (last?.text !== text) last = { text, answer: rule(text) };
    return last.answer;
  };
}
