import { memo } from 'react';
import { monthAbbrev } from '../../basics/time';
import { monthTier, tierCells, years } from '../../panes/gantt/tiers';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';

interface MonthsProps {
  scale: Timescale;
  inView: Stretch;
}

/** The years and months in view, for the head of the diagram. */
export const MonthLabels = memo(function MonthLabels({ scale, inView }: MonthsProps) {
  const namesAll = scale.pxPerDay >= leastForAllNames;
  const months = monthTier(1, (date) => (namesAll || date.getUTCMonth() % 3 === 0 ? monthAbbrev(date) : ''));
  return [years, months].map((tier) =>
    tierCells(tier, scale, inView).map(({ start, left, width, label }) => (
      <div key={start} className={tier === years ? 'year' : 'month'} style={{ left, width }}>
        {width >= narrowestNamed && <span>{label}</span>}
      </div>
    )),
  );
});

/** In pixels per day; below, only the months that begin a quarter are named. */
const leastForAllNames = 3;
/** In pixels. */
const narrowestNamed = 27;

/** A line down the diagram at the start of every month in view, the stronger ones for January. */
export const MonthLines = memo(function MonthLines({ scale, inView }: MonthsProps) {
  return tierCells(monthTier(1, monthAbbrev), scale, inView).map(({ start, left, label }) => (
    <div key={start} className={label === 'Jan' ? 'p6l-line january' : 'p6l-line'} style={{ left }} />
  ));
});
