/*
 * Divides the resource sheet among printed pages. The resources are cut to the greatest number of
 * rows, the columns are widened for their texts, and a plan is made of which rows and columns go
 * on which page. Each part of the plan becomes one drawn page, and these are handed on together
 * with a note of how many resources were left out. The pages look rows up by their position in the
 * whole schedule, so the cut must keep the order and start at the first resource.
 */
import type { Schedule } from '../../core/schedule/schedule';
import { overallocatedDays } from '../../core/tasks/work/overallocations';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages, sheetsOf } from '../../panes/printing/printed-view';
import { roomOnSheet } from '../../panes/printing/sheet';
import { planSheets, type SheetPart, type SheetPlan, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { classNames } from '../../ui/class-names';
import { textMeasure } from '../../ui/text-width';
import { PrintedRows } from '../sheet/printed-rows';
import { positionTop, sheetHeaderHeight, sheetRowHeight } from '../sheet/sheet-view';
import { paddingAndLine } from '../sheet/text-widths';
import { ResourceHead, shownResourceColumns } from './resource-head';
import { Overallocation } from './resource-row';

type PrintedColumn = ReturnType<typeof shownResourceColumns>[number] & { id: string };

/** The resource sheet as pages of whole rows. */
export function resourcePages(schedule: Schedule, setup: PageSetup): PrintedPages {
  const resources = schedule.resources.slice(0, mostPrintedRows);
  const textWidth = textMeasure('.msp-sheet-pane');
  // The widest text of the column plus padding and line: texts of 40 and 75 pixels need 75 and the
  // padding. Columns without a text, such as the ID and the indicators, ask for nothing here.
  const neededWidth = ({ text }: PrintedColumn) =>
    text ? resources.reduce((most, one) => Math.max(most, textWidth(text(one, schedule)) + paddingAndLine), 0) : 0;
  const room = roomOnSheet(setup);
  const columns = shownResourceColumns(schedule).map((column) => ({ ...column, id: column.key }));
  // The plan needs only the number of rows and their depth, and resources have no outline, so each
  // is a plain row at depth 0.
  const plan = planSheets(room, {
    rows: resources.map(() => ({ depth: 0 })),
    isHeading: () => false,
    rowHeight: sheetRowHeight,
    headHeight: sheetHeaderHeight,
    columns: withRoomForTexts(columns, neededWidth, { room, hasChart: false }),
    hasChart: false,
  });
  const parts = plan.pages.map((part) => <ResourcePart key={part.first} schedule={schedule} plan={plan} part={part} />);
  return sheetsOf(parts, { setup, schedule, note: noteOfCut(schedule.resources.length - resources.length) });
}

interface ResourcePartProps {
  schedule: Schedule;
  plan: SheetPlan<PrintedColumn>;
  part: SheetPart<PrintedColumn>;
}

/**
 * Draws the rows of one page with the columns that the plan gave it.
 */
function ResourcePart({ schedule, plan, part: { first, end, columns } }: ResourcePartProps) {
  const overallocated = overallocatedDays(schedule);
  const drawRow = (position: number) => {
    // The position counts from the first resource of the schedule, not of the page. Position 49 is
    // thus printed with the ID 50 on whichever page it falls.
    const resource = schedule.resources[position];
    const isOverallocated = overallocated.has(resource.id);
    return (
      <div
        key={resource.id}
        className={classNames('msp-row', isOverallocated && 'overallocated')}
        style={{ top: positionTop(position) }}
      >
        {columns.map(({ key, width, align, text }) => (
          <div key={key} className={classNames('msp-td', align, key === 'id' && key)} style={{ width }}>
            {text?.(resource, schedule)}
            {key === 'id' && position + 1}
            {key === 'ind' && isOverallocated && <Overallocation />}
          </div>
        ))}
      </div>
    );
  };
  // The width is that of the table before scaling: 1000 pixels at a scale of 0.8 take up 800.
  return (
    <div className="msp-sheet sheet-panes" style={{ width: plan.tableWidth, scale: plan.scale }}>
      <PrintedRows
        className="resource-sheet"
        width={plan.tableWidth}
        head={<ResourceHead columns={columns} />}
        first={first}
        end={end}
        drawRow={drawRow}
      />
    </div>
  );
}
