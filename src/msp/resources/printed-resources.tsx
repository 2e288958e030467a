import { memo } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { overallocatedDays } from '../../core/tasks/work/daily-loading';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages } from '../../panes/printing/print-pages';
import { PageRows, roomOnSheet, Sheet } from '../../panes/printing/sheet';
import { planSheets, type SheetPlan, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { classNames } from '../../ui/class-names';
import { textMeasure } from '../../ui/text-width';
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
  return (
    <Sheet setup={setup} schedule={schedule} page={place + 1}>
      <div className="msp-sheet sheet-panes" style={{ width: plan.tableWidth, scale: plan.scale }}>
        <div className="msp-sheet-pane resource-sheet" style={{ width: plan.tableWidth }}>
          <ResourceHead columns={columns} />
          <PageRows first={first} end={end} rowHeight={sheetRowHeight}>
            <div className="msp-sheet-body" style={{ height: positionTop(end) }}>
              {schedule.resources.slice(first, end).map((resource, index) => {
                const isOverallocated = overallocated.has(resource.id);
                return (
                  <div
                    key={resource.id}
                    className={classNames('msp-row', isOverallocated && 'overallocated')}
                    style={{ top: positionTop(first + index) }}
                  >
                    {columns.map(({ key, width, align, text }) => (
                      <div key={key} className={classNames('msp-td', align, key === 'id' && key)} style={{ width }}>
                        {text?.(resource, schedule)}
                        {key === 'id' && first + index + 1}
                        {key === 'ind' && isOverallocated && <Overallocation />}
                      </div>
                    ))}
                  </div>
                );
              })}
            </div>
          </PageRows>
        </div>
      </div>
    </Sheet>
  );
});
