// Numbers for the ids of elements that name each other.

let last = 0;

export function nextElementNumber(): number {
  return ++last;
}
