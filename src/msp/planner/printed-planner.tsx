import type { ReactNode } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import type { SheetRoom } from '../../panes/printing/sheet-plan';
import { PlannerBoard } from './planner-board';
import { headHeight, nameWidth, rowsBetween, separatorHeight } from './planner-layout';
import type { RowLook } from './planner-rows';
import { printedScales } from './planner-scale';

/** By how much it is drawn smaller than on the screen. */
const print = 0.8;

/** All rows of the planner on pages, with the whole time beside them if bars can be told apart there. */
export function plannerPages(schedule: Schedule, room: SheetRoom): ReactNode[] {
  const width = room.width / print;
  const looks = printedScales(schedule, width - nameWidth).map(
    (scale): RowLook => ({ scale, inView: { left: 0, width: scale.width }, press: () => {} }),
  );
  const begins = beginsOfPages(schedule, room.height / print - headHeight);
  return begins.flatMap((begin, place) => {
    const end = begins[place + 1] ?? Infinity;
    const rows = rowsBetween(schedule, begin, end - 1);
    const last = rows[rows.length - 1];
    const height = headHeight + last.top + last.height - begin;
    return looks.map((look) => (
      <div key={`${begin} ${look.scale.origin}`} style={{ width, height, scale: print }}>
        <PlannerBoard schedule={schedule} rows={rows} look={look} begin={begin} />
      </div>
    ));
  });
}

/** The heights at which pages begin that cut no row. */
function beginsOfPages(schedule: Schedule, pageHeight: number): number[] {
  const begins = [0];
  for (const { worker, top, height } of rowsBetween(schedule, 0, Infinity)) {
    if (top + height - begins[begins.length - 1] > pageHeight) begins.push(worker ? top : top - separatorHeight);
  }
  return begins;
}
