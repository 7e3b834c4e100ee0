// Some servers begin a model's thoughts themselves: its reply then holds nothing but their end.

const END_OF_THOUGHTS = /^[ \t]*<\/think>[ \t]*$/m;

/** What was said after thoughts that never began; any other text as it is. */
export function afterThoughts(text: string): string {
  const end = END_OF_THOUGHTS.exec(text);
  if (!end || text.slice(0, end.index).includes('<think>')) return text;
  return text.slice(end.index + end[0].length).trimStart();
}
