/** One line of the report. Whatever it needs is set up only when it is measured. */
export interface Subject {
  name: string;
  /** The ratio to reach. */
  goal: number;
  measure: () => Figures | Promise<Figures>;
}

/** Milliseconds, unless the name of the subject says otherwise. */
export interface Figures {
  subject: number;
  yardstick: number;
}

/** Measures a subject and prints its line: name, ratio, the ratio to reach, and the two figures. */
export async function report({ name, goal, measure }: Subject): Promise<void> {
  const { subject, yardstick } = await measure();
  console.log([name, (subject / yardstick).toFixed(2), goal, subject.toFixed(1), yardstick.toFixed(1)].join('\t'));
}

/** What several subjects share, made when the first of them asks for it. */
export function once<Value>(make: () => Value): () => Value {
  let value: Value | undefined;
  return () => (value ??= make());
}

interface Comparison {
  subject: () => unknown;
  yardstick: () => unknown;
  rounds?: number;
}

/** Runs the two in turn, so that both meet the same machine, and tells their medians. */
export function compare({ subject, yardstick, rounds = 15 }: Comparison): Figures {
  const subjects: number[] = [];
  const yardsticks: number[] = [];
  for (let round = 0; round < rounds; round++) {
    subjects.push(timeOf(subject));
    yardsticks.push(timeOf(yardstick));
  }
  return { subject: median(subjects), yardstick: median(yardsticks) };
}

/** The time of a second run in a row: the first has to clear away what the other one left behind. */
export function timeOf(action: () => unknown): number {
  action();
  const start = performance.now();
  action();
  return performance.now() - start;
}

export function median(values: number[]): number {
  return values.sort((a, b) => a - b)[Math.floor(values.length / 2)];
}

export function megabytesInUse(): number {
  globalThis.gc?.();
  const { heapUsed, external } = process.memoryUsage();
  return (heapUsed + external) / 1_000_000;
}
