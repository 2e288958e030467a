/*
 * Lays out the resource planner: a head with the months, the given rows, and a separator above the
 * unassigned tasks. The caller picks the rows and the look, and heights come from the planner
 * layout, so the same board serves a scrolling pane and a stretch on paper. Whatever is placed in
 * the body has begin taken off its top.
 */
import { memo, type RefObject } from 'react';
import { formatMonth } from '../../basics/time';
import type { Schedule } from '../../core/schedule/schedule';
import { unassignedBars } from '../../core/tasks/work/team-plan';
import { useCellNames } from '../../panes/gantt/cell-names';
import { monthTier, shortMonthNames, tierCells } from '../../panes/gantt/tiers';
import { headHeight, nameWidth, type PlannerPlace as Row, rowAt, rowCount, separatorHeight } from './planner-layout';
import { PlannerRow, type RowLook } from './planner-rows';

interface PlannerBoardProps {
  schedule: Schedule;
  /** Those that are drawn. */
  rows: readonly Row[];
  /**
   * Its scale and the part in view are shared by the months and the rows, which keeps bars under
   * their months.
   */
  look: RowLook;
  /** None on paper. */
  pane?: RefObject<HTMLElement | null> | undefined;
  /** The height at which the board begins. */
  begin?: number;
  /** The resource on which something would be dropped. */
  target?: string | undefined;
}

/** The months, and below them people, machines and the tasks that nobody works on. */
export function PlannerBoard({ schedule, rows, look, pane, begin = 0, target }: PlannerBoardProps) {
  const wholeWidth = nameWidth + look.scale.width;
  // The row of the unassigned tasks, whose lower edge is the end of the board. With 3 workers it
  // begins at 3 * 44 + 26 = 158 and ends at 220; if begin is 88, the body is 132 high. It is
  // looked up here because rows may not contain it, while the separator is drawn in either case.
  const last = rowAt(schedule, rowCount(schedule) - 1);
  return (
    <>
      <div className="msp-team-head" style={{ width: wholeWidth, height: headHeight }}>
        <div className="msp-team-name">Resource Name</div>
        <Months scale={look.scale} inView={look.inView} pane={pane} />
      </div>
      <div className="msp-team-body" style={{ width: wholeWidth, height: last.top + last.height - begin }}>
        {rows.map(({ worker, top, height }) => (
          <PlannerRow
            key={worker?.id ?? ''}
            schedule={schedule}
            worker={worker}
            top={top - begin}
            height={height}
            look={look}
            isTarget={target !== undefined && target === worker?.id}
          />
        ))}
        <div
          className="msp-team-separator"
          style={{ top: last.top - separatorHeight - begin, height: separatorHeight }}
        >
          <span>Unassigned Tasks: {unassignedBars(schedule).length}</span>
        </div>
      </div>
    </>
  );
}

/**
 * Made once for the module, so that all renderings use the same tier. The name from formatMonth
 * comes first, followed by the short ones.
 */
const months = monthTier(1, (date) => [formatMonth(date.getTime()), ...shortMonthNames(date)]);

/**
 * Memoized on the scale, the part in view and the pane, so a change of the drop target alone does
 * not draw the months again.
 */
const Months = memo(function Months({
  scale,
  inView,
  pane,
}: Pick<RowLook, 'scale' | 'inView'> & Pick<PlannerBoardProps, 'pane'>) {
  // The width of the name column is given as covered, and the cells below are moved right by the
  // same width, since their left counts from the start of the timescale.
  const nameOf = useCellNames({ letters: '.msp-team-head', margins: 6, pane, drawn: inView, coveredWidth: nameWidth });
  return tierCells(months, scale, inView).map((cell) => (
    <div key={cell.start} className="month" style={{ left: nameWidth + cell.left, width: cell.width }}>
      <span>{nameOf(cell)}</span>
    </div>
  ));
});
