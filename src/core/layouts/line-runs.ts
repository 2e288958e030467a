/**
 * The straight pieces of lines that run through some gaps, each with an owner, who has no second one in a gap. They are
 * known by their numbers: a large network has a hundred thousand.
 */
export class Runs {
  private readonly gaps: Map<number, number>[];
  private readonly gapOf: number[] = [];
  private readonly from: number[] = [];
  private readonly to: number[] = [];
  /** Above zero for one that leads further on, below for one that leads back. */
  private readonly lead: number[] = [];
  /** Among those that run side by side. */
  private readonly place: number[] = [];

  constructor(gaps: number) {
    this.gaps = Array.from({ length: gaps }, () => new Map());
  }

  /** Lets the run of an owner in a gap lead from one place to another, and gives its number. */
  reach(gap: number, owner: number, from: number, to: number): number {
    let run = this.gaps[gap].get(owner);
    if (run === undefined) {
      run = this.gapOf.length;
      this.gaps[gap].set(owner, run);
      this.gapOf.push(gap);
      this.from.push(from);
      this.to.push(from);
      this.lead.push(0);
      this.place.push(0);
    }
    this.from[run] = Math.min(this.from[run], from, to);
    this.to[run] = Math.max(this.to[run], from, to);
    this.lead[run] += to - from;
    return run;
  }

  /** Puts all runs side by side, in an order in which few cross. Gives how many places each gap needs. */
  settle(): number[] {
    const { from, to, lead } = this;
    return this.gaps.map((gap) => {
      const runs = [...gap.values()];
      const forth = runs.filter((run) => lead[run] >= 0).sort((a, b) => from[a] - from[b]);
      const back = runs.filter((run) => lead[run] < 0).sort((a, b) => to[b] - to[a]);
      return this.settleInTurn(back, this.settleInTurn(forth, 0, 1), -1);
    });
  }

  /** From the last place on, each run gets the first one in which it is clear of those before it. */
  private settleInTurn(runs: readonly number[], taken: number, way: 1 | -1): number {
    const [starts, ends] = way > 0 ? [this.from, this.to] : [this.to, this.from];
    const reached: number[] = [];
    for (const run of runs) {
      let place = 0;
      while (reached[place] >= way * starts[run]) place++;
      reached[place] = way * ends[run];
      this.place[run] = place;
    }
    for (const run of runs) this.place[run] = taken + reached.length - 1 - this.place[run];
    return taken + reached.length;
  }

  /** The mark of a run, by those of the first place in each gap. */
  markOf(run: number, firsts: readonly number[]): number {
    return firsts[this.gapOf[run]] + this.place[run];
  }
}
