import type { MspTableId } from './records';

export interface MspTable {
  id: MspTableId;
  label: string;
  /** Keys of columns. */
  cols: readonly string[];
}

export const mspTables: readonly MspTable[] = [];
