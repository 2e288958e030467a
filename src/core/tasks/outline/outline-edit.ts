import type { Schedule } from '../../schedule/schedule';

/** What indenting or outdenting rows has done. */
export interface OutlineEditResult {
  schedule: Schedule;
  /** How many of the selected rows have moved, by themselves or along with what they stand under. */
  moved: number;
  /** Why no row has moved. */
  message?: string;
}
