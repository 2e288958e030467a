/** Long work in short steps, after each of which it tells what share is done. */
export type Steps<Result = void> = Generator<number, Result>;

/** Does all steps at once. */
export function resultOf<Result>(steps: Steps<Result>): Result {
  let step = steps.next();
  while (!step.done) step = steps.next();
  return step.value;
}
