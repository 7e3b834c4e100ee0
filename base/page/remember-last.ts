// For dear results that are asked for again and again with the same arguments.

/** Works the value out anew only when an argument is another one. */
export function rememberLast<Args extends readonly unknown[], Value>(
  compute: (...args: Args) => Value,
): (...args: Args) => Value {
  let last: { args: Args; value: Value } | undefined;
  return (...args) => {
    if (!last || args.some((arg, at) => arg !== last!.args[at]))
      last = { args, value: compute(...args) };
    return last.value;
  };
}
