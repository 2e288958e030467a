/** One line of the report: name, ratio, the ratio to reach, and the two times in milliseconds. */
export function report(name: string, goal: number, subject: number, yardstick: number): void {
  console.log([name, (subject / yardstick).toFixed(2), goal, subject.toFixed(1), yardstick.toFixed(1)].join('\t'));
}

interface Comparison {
  name: string;
  /** The ratio to reach. */
  goal: number;
  subject: () => unknown;
  yardstick: () => unknown;
  rounds?: number;
}

/** Runs the two in turn, so that both meet the same machine, and reports their medians. */
export function compare({ name, goal, subject, yardstick, rounds = 15 }: Comparison): void {
  const subjects: number[] = [];
  const yardsticks: number[] = [];
  for (let round = 0; round < rounds; round++) {
    subjects.push(timeOf(subject));
    yardsticks.push(timeOf(yardstick));
  }
  report(name, goal, median(subjects), median(yardsticks));
}

/** The time of a second run in a row: the first has to clear away what the other one left behind. */
function timeOf(action: () => unknown): number {
  action();
  const start = performance.now();
  action();
  return performance.now() - start;
}

function median(values: number[]): number {
  return values.sort((a, b) => a - b)[Math.floor(values.length / 2)];
}

export function megabytesInUse(): number {
  globalThis.gc?.();
  const { heapUsed, external } = process.memoryUsage();
  return (heapUsed + external) / 1_000_000;
}
