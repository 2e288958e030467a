/** A copy in random order, which is never the given one where there is another. */
export function shuffled<Item>(list: readonly Item[], random: () => number = Math.random): Item[] {
  const copy = [...list];
  for (let last = copy.length - 1; last > 0; last--) swap(copy, last, Math.floor(random() * (last + 1)));
  if (copy.length > 1 && copy.every((item, place) => item === list[place])) swap(copy, 0, copy.length - 1);
  return copy;
}

function swap(list: unknown[], one: number, other: number): void {
  [list[one], list[other]] = [list[other], list[one]];
}
