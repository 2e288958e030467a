import { inertText, toCsv } from '../csv';
import type { ComparedActivity, ComparedField, ScheduleComparison } from './compare-schedules';

/** The fields whose texts come from the other party as they are. The others hold texts such as "-2d". */
const nameFields: ReadonlySet<ComparedField> = new Set(['Activity Name', 'WBS', 'Calendar'] as const);

/** A whole comparison as a table for spreadsheets. */
export function claimDiggerCsv({ added, deleted, changed, relationships }: ScheduleComparison): string {
  const whole = (type: string) => (activity: ComparedActivity) => [type, ...nameCells(activity), '', '', ''];
  const rows = [
    ['Type', 'Activity ID', 'Activity Name', 'Field', 'Base', 'Current'],
    ...added.map(whole('Activity added')),
    ...deleted.map(whole('Activity deleted')),
    ...changed.flatMap((activity) =>
      activity.changes.map(({ field, before, after }) => {
        const texts = nameFields.has(field) ? [inertText(before), inertText(after)] : [before, after];
        return ['Activity changed', ...nameCells(activity), field, ...texts];
      }),
    ),
    ...relationships.map(({ kind, pred, succ, before, after }) => [
      `Relationship ${kind}`,
      inertText(`${pred} → ${succ}`),
      '',
      '',
      before,
      after,
    ]),
  ];
  return toCsv(rows, () => true);
}

function nameCells({ code, name }: ComparedActivity): string[] {
  return [inertText(code), inertText(name)];
}
