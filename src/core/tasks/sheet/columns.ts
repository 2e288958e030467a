import type { MspColumn } from './records';

export const mspColumns: readonly MspColumn[] = [];

/** A column of the catalogue, or the one of a custom field ("udf:" and its name). */
export function columnByKey(_key: string): MspColumn | undefined {
  return undefined;
}
