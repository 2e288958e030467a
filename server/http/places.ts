import { Refusal } from '../refusal';

/** Lets so many works be under way, and refuses whatever comes beyond them: it would wait in a queue without knowing. */
export function withPlaces(most: number, refusal: string): <Result>(work: () => Promise<Result>) => Promise<Result> {
  let taken = 0;
  return async (work) => {
    if (taken === most) throw new Refusal(503, refusal);
    taken++;
    try {
      return await work();
    } finally {
      taken--;
    }
  };
}
