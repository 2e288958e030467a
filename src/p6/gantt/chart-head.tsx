import { memo } from 'react';
import type { TimescaleSetting } from '../../core/layouts/layout';
import { cellCount, tierCells } from '../../panes/gantt/tiers';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';
import { p6Timescale } from './p6-timescale';

interface ScaleProps {
  scale: Timescale;
  setting: TimescaleSetting;
  inView: Stretch;
}

/** The two rows of dates above the chart, as far as they are in view. */
export const HeadCells = memo(function HeadCells({ scale, setting, inView }: ScaleProps) {
  const tiers = p6Timescale(setting, scale.pxPerDay);
  return (['top', 'bottom'] as const).map((tier) =>
    tierCells(tiers[tier], scale, inView).map(({ start, left, width, label }) => (
      <div key={`${tier} ${start}`} className={`tier ${tier}`} style={{ left, width }}>
        {width >= label.length * letterWidth[tier] && <span>{label}</span>}
      </div>
    )),
  );
});

/** In pixels. A cell at the edge of the chart may be too narrow for its label. */
const letterWidth = { top: 7, bottom: 8 };

/** A line down the chart for every cell of the lower row of dates. */
export const GridLines = memo(function GridLines({ scale, setting, inView }: ScaleProps) {
  const { bottom } = p6Timescale(setting, scale.pxPerDay);
  if (cellCount(bottom, scale) >= tooManyGridLines) return null;
  return tierCells(bottom, scale, inView).map(({ start, left }) => (
    <div key={start} className="p6g-vline" style={{ left }} />
  ));
});

const tooManyGridLines = 3000;
