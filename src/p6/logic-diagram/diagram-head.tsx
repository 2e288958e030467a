import { memo, type RefObject } from 'react';
import { useCellNames } from '../../panes/gantt/cell-names';
import { months, monthTier, shortMonthNames, tierCells, years } from '../../panes/gantt/tiers';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';

interface MonthsProps {
  scale: Timescale;
  inView: Stretch;
}

interface MonthLabelsProps extends MonthsProps {
  /** None on paper. */
  pane?: RefObject<HTMLElement | null> | undefined;
}

/** The years and months in view, for the head of the diagram. */
export const MonthLabels = memo(function MonthLabels({ scale, inView, pane }: MonthLabelsProps) {
  const nameOf = useCellNames({ letters: '.p6l-head .year', margins: 6, pane, drawn: inView });
  const named = scale.pxPerDay >= leastForAllNames ? months : quarterMonths;
  return [years, named].map((tier) =>
    tierCells(tier, scale, inView).map((cell) => (
      <div
        key={cell.start}
        className={tier === years ? 'year' : 'month'}
        style={{ left: cell.left, width: cell.width }}
      >
        <span>{nameOf(cell)}</span>
      </div>
    )),
  );
});

const quarterMonths = monthTier(1, (date) => (date.getUTCMonth() % 3 === 0 ? shortMonthNames(date) : []));

/** In pixels per day; below, only the months that begin a quarter are named. */
const leastForAllNames = 3;

/** A line down the diagram at the start of every month in view, the stronger ones for January. */
export const MonthLines = memo(function MonthLines({ scale, inView }: MonthsProps) {
  return tierCells(months, scale, inView).map(({ start, left }) => (
    <div
      key={start}
      className={new Date(start).getUTCMonth() === 0 ? 'p6l-line january' : 'p6l-line'}
      style={{ left }}
    />
  ));
});
