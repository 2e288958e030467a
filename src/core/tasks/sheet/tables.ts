import type { MspTableId } from './records';

export interface MspTable {
  id: MspTableId;
  label: string;
  /** Keys of columns. */
  cols: readonly string[];
}

export const mspTables: readonly MspTable[] = [
  table('entry', 'Entry', 'id ind mode name duration start finish pred res'),
  table('schedule', 'Schedule', 'id name start finish lateStart lateFinish freeSlack totalSlack'),
  table('tracking', 'Tracking', 'id name actualStart actualFinish pct physPct actualDur remDur actualCost actualWork'),
  table('cost', 'Cost', 'id name cost baselineCost costVar actualCost remainingCost'),
  table('variance', 'Variance', 'id name start finish baselineStart baselineFinish startVar finishVar'),
  table('work', 'Work', 'id name work baselineWork workVar actualWork remainingWork pctWork'),
  table('summary', 'Summary', 'id name duration start finish pct cost work'),
  table('earned', 'Earned Value', 'id name bcws bcwp acwp sv cv eac bac vac'),
];

/** What a user has changed in the tables. Keys of columns by table. */
interface TableChanges {
  extraCols: Partial<Record<MspTableId, readonly string[]>>;
  hiddenCols: Partial<Record<MspTableId, readonly string[]>>;
}

/** The keys of the columns that a table shows: its own, then those added to it. Task Name cannot be hidden. */
export function tableColumnKeys(id: MspTableId, { extraCols, hiddenCols }: TableChanges): string[] {
  const { cols } = mspTables.find((one) => one.id === id)!;
  const hidden = new Set(hiddenCols[id]);
  hidden.delete('name');
  return [...new Set([...cols, ...(extraCols[id] ?? [])])].filter((key) => !hidden.has(key));
}

function table(id: MspTableId, label: string, cols: string): MspTable {
  return { id, label, cols: cols.split(' ') };
}
