/*
 * Lays out a usage view for printing. The columns are first given their widths, then planSheets
 * divides rows and columns into pages, and each page becomes a table with the same head and lines
 * as on the screen. Unlike the screen, which draws only what is in view, this takes all rows and
 * periods.
 */
import type { ReactNode } from 'react';
import type { Period } from '../../core/cost/financial-periods';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import type { UsageRow } from '../../core/tasks/usage/usage-rows';
import { planSheets, type SheetRoom, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { textMeasure } from '../../ui/text-width';
import { indentOf } from '../sheet/sheet-cells';
import type { UsageColumns } from './usage-columns';
import { UsageHead } from './usage-head';
import { UsageLine } from './usage-line';
import { headHeight, leastNameWidth, rowHeight, workAndDetailsWidth } from './usage-window';

interface ShownUsage {
  schedule: Schedule;
  rows: readonly UsageRow[];
  columns: UsageColumns;
  title: string;
}

interface PrintedColumn {
  id: string;
  width: number;
  /** None for what stands before the periods. */
  period?: Period;
}

/** Years of days, which nobody means to print. */
const mostPeriods = 2000;

/** All rows of a usage view on pages, each with as many whole columns as there is room for beside the names. */
export function usagePages(usage: ShownUsage, room: SheetRoom): ReactNode[] {
  const { rows, columns } = usage;
  if (rows.length === 0) return [];
  // This comes before any period is built or text measured. 2000 periods still pass, 2001 do not;
  // days reach that number after about five and a half years.
  if (columns.count > mostPeriods) {
    throw new Error(`there are ${formatNumber(columns.count)} ${columns.unit}s beside each other. Zoom out first.`);
  }
  const widthOf = textMeasure('.usage-row', 'bold');
  // The widest name with its indent, rounded up, and 5 pixels to spare. It is handed over as a
  // function, so names are measured only when it is called.
  const longestName = () =>
    rows.reduce((most, { label, depth }) => Math.max(most, indentOf(depth) + Math.ceil(widthOf(label)) + 5), 0);
  const names: PrintedColumn = { id: 'name', width: leastNameWidth };
  const plan = planSheets<PrintedColumn, UsageRow>(room, {
    rows,
    // Rows of tasks and resources count as headings of the assignments below them.
    isHeading: ({ kind }) => kind !== 'assignment',
    rowHeight,
    headHeight,
    columns: [
      ...withRoomForTexts([names], longestName, { room, hasChart: true }),
      { id: 'work', width: workAndDetailsWidth },
      ...columns.buckets(0, columns.count).map((period) => ({ id: period.label, width: columns.width, period })),
    ],
    hasChart: false,
  });
  // Each page has to begin with the name and the work column, since they are taken off by their
  // place. At least one period must follow, because the key reads the first. Pages with the same
  // rows differ only in their periods, so the key needs both.
  return plan.pages.map(({ first, end, columns: [{ width: nameWidth }, , ...others] }) => {
    const buckets = others.flatMap(({ period }) => period ?? []);
    return (
      <div
        key={`${first} ${buckets[0].start}`}
        className={`msp-usage by-${columns.unit} sheet-rows`}
        style={{ width: plan.tableWidth, scale: plan.scale }}
      >
        <UsagePart usage={usage} first={first} end={end} nameWidth={nameWidth} buckets={buckets} />
      </div>
    );
  });
}

interface UsagePartProps {
  usage: ShownUsage;
  /** The first row, and the one after the last. */
  first: number;
  end: number;
  nameWidth: number;
  buckets: readonly Period[];
}

/**
 * The numbering of columns starts again on each page, while the places of rows run on through all
 * pages. No row is selectable, so the selection on the screen does not show in print.
 */
function UsagePart({ usage, first, end, nameWidth, buckets }: UsagePartProps) {
  const { schedule, rows, columns, title } = usage;
  return (
    <table>
      <UsageHead title={title} columns={columns} nameWidth={nameWidth} buckets={buckets} firstColumn={0} />
      <tbody>
        {rows.slice(first, end).map((row, index) => (
          <UsageLine
            key={`${row.kind} ${row.record.id}`}
            id={`printed-${first + index}`}
            schedule={schedule}
            row={row}
            place={first + index}
            buckets={buckets}
            firstColumn={0}
            isSelectable={false}
          />
        ))}
      </tbody>
    </table>
  );
}
