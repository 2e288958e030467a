/** Long work in short steps, after each of which it tells what share is done. */
export type Steps<Result = void> = Generator<number, Result>;

/** The same where a step has to wait for something. */
export type AsyncSteps<Result = void> = AsyncGenerator<number, Result>;

/** Does all steps at once. */
export function resultOf<Result>(steps: Steps<Result>): Result {
  let step = steps.next();
  while (!step.done) step = steps.next();
  return step.value;
}

/** So many rows or records take some thousandths of a second. */
const batchLength = 500;

/** Hands a list on in batches, one for each step. */
export function* inBatches<Item>(items: readonly Item[], take: (batch: Item[]) => void): Steps {
  for (let from = 0; from < items.length; from += batchLength) {
    take(items.slice(from, from + batchLength));
    yield Math.min(1, (from + batchLength) / items.length);
  }
}

/** Visits the items of a list, a batch of them in each step. */
export function eachInSteps<Item>(items: readonly Item[], visit: (item: Item, index: number) => void): Steps {
  let index = 0;
  return inBatches(items, (batch) => {
    for (const item of batch) visit(item, index++);
  });
}

/** Makes the steps of one stage tell the share of the whole work. */
type Stage = <Result>(steps: Steps<Result>) => Steps<Result>;

/** The stages of a work, one for each weight. The weights tell how long they take compared with each other. */
export function stages(weights: readonly number[]): Stage[] {
  const total = weights.reduce((sum, weight) => sum + weight, 0) || 1;
  let sum = 0;
  return weights.map((weight) => {
    const before = sum;
    sum += weight;
    return function* (steps) {
      let step = steps.next();
      for (; !step.done; step = steps.next()) yield (before + step.value * weight) / total;
      return step.value;
    };
  });
}
