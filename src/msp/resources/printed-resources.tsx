import { memo } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { overallocatedDays } from '../../core/tasks/work/daily-loading';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages } from '../../panes/printing/print-pages';
import { roomOnSheet, Sheet } from '../../panes/printing/sheet';
import { planSheets, type SheetPlan, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { classNames } from '../../ui/class-names';
import { textMeasure } from '../../ui/text-width';
import { PrintedRows } from '../sheet/printed-rows';
import { positionTop, sheetHeaderHeight, sheetRowHeight } from '../sheet/sheet-view';
import { paddingAndLine } from '../sheet/text-widths';
import { ResourceHead, shownColumns } from './resource-head';
import { Overallocation } from './resource-row';

type PrintedColumn = (typeof shownColumns)[number] & { id: string };

/** The resource sheet as pages of whole rows. */
export function resourcePages(schedule: Schedule, setup: PageSetup): PrintedPages {
  const resources = schedule.resources.slice(0, mostPrintedRows);
  const textWidth = textMeasure('.msp-sheet-pane');
  const neededWidth = ({ text }: PrintedColumn) =>
    text ? resources.reduce((most, one) => Math.max(most, textWidth(text(one, schedule)) + paddingAndLine), 0) : 0;
  const room = roomOnSheet(setup);
  const columns = shownColumns.map((column) => ({ ...column, id: column.key }));
  const plan = planSheets(room, {
    rows: resources.map(() => ({ depth: 0 })),
    isHeading: () => false,
    rowHeight: sheetRowHeight,
    headHeight: sheetHeaderHeight,
    columns: withRoomForTexts(columns, neededWidth, { room, hasChart: false }),
    hasChart: false,
  });
  return {
    count: plan.pages.length,
    draw: (count) =>
      plan.pages
        .slice(0, count)
        .map((part, place) => (
          <ResourcePage key={part.first} schedule={schedule} setup={setup} plan={plan} place={place} />
        )),
    note: noteOfCut(schedule.resources.length - resources.length),
  };
}

interface ResourcePageProps {
  schedule: Schedule;
  setup: PageSetup;
  plan: SheetPlan<PrintedColumn>;
  /** Among the pages. */
  place: number;
}

const ResourcePage = memo(function ResourcePage({ schedule, setup, plan, place }: ResourcePageProps) {
  const { first, end, columns } = plan.pages[place];
  const overallocated = overallocatedDays(schedule);
  const drawRow = (position: number) => {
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
  return (
    <Sheet setup={setup} schedule={schedule} page={place + 1}>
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
    </Sheet>
  );
});
