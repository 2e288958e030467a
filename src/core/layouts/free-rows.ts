import type { Time } from '../../basics/time';

/**
 * Rows that are taken up to some time each. A tree over them knows the earliest time of every stretch of rows, so that
 * the first free one of thousands is found in a few steps.
 */
export class FreeRows {
  /** How many rows have been taken so far. */
  taken = 0;
  /** The root is at 1, the two below a place at twice it, and the rows from `width` on. Rows not taken are always free. */
  private readonly earliest: Float64Array;
  private readonly width: number;

  constructor(most: number) {
    this.width = 2 ** Math.ceil(Math.log2(Math.max(1, most)));
    this.earliest = new Float64Array(2 * this.width).fill(Number.NEGATIVE_INFINITY);
  }

  isFree(row: number, at: Time): boolean {
    return this.earliest[this.width + row] <= at;
  }

  /** The first row that is free, or the one after all that are taken. */
  firstFree(at: Time): number {
    let place = 1;
    while (place < this.width) place = this.earliest[2 * place] <= at ? 2 * place : 2 * place + 1;
    return place - this.width;
  }

  take(row: number, until: Time): void {
    this.taken = Math.max(this.taken, row + 1);
    let place = this.width + row;
    this.earliest[place] = until;
    for (place >>= 1; place >= 1; place >>= 1) {
      this.earliest[place] = Math.min(this.earliest[2 * place], this.earliest[2 * place + 1]);
    }
  }
}
