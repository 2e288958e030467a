import type { Activity } from '../../schedule/activity';
import type { Assignment, Resource } from '../../schedule/resources';
import type { WbsNode } from '../../schedule/schedule';

/** A line of a usage view: whose work it is, and how much in all. */
export type UsageRow = UsageRecord & {
  depth: number;
  label: string;
  total: number;
  /** That of the total. */
  unit: string;
};

type UsageRecord =
  | { kind: 'summary'; record: WbsNode }
  | { kind: 'task'; record: Activity }
  | { kind: 'assignment'; record: Assignment }
  | { kind: 'resource'; record: Resource };

export const hoursOfWork = 'hrs';

/** The task that a row is about, or a part of; none for what stands above several. */
export function taskOfRow({ kind, record }: UsageRow): string | undefined {
  if (kind === 'task') return record.id;
  return kind === 'assignment' ? record.activityId : undefined;
}
