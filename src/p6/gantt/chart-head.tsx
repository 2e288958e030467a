import { memo, type RefObject } from 'react';
import type { TimescaleSetting } from '../../core/layouts/layout';
import { TierRows } from '../../panes/gantt/tier-rows';
import { cellCount, tierCells } from '../../panes/gantt/tiers';
import type { Stretch, Timescale } from '../../panes/gantt/timescale';
import { p6Timescale } from './p6-timescale';

interface ScaleProps {
  scale: Timescale;
  setting: TimescaleSetting;
  inView: Stretch;
}

/** The two rows of dates above the chart, as far as they are in view. */
export const HeadCells = memo(function HeadCells({
  setting,
  ...place
}: ScaleProps & { pane?: RefObject<HTMLElement | null> }) {
  return <TierRows tiers={p6Timescale(setting, place.scale.pxPerDay)} {...place} />;
});

/** A line down the chart for every cell of the lower row of dates. */
export const GridLines = memo(function GridLines({ scale, setting, inView }: ScaleProps) {
  const { bottom } = p6Timescale(setting, scale.pxPerDay);
  if (cellCount(bottom, scale) >= tooManyGridLines) return null;
  return tierCells(bottom, scale, inView).map(({ start, left }) => (
    <div key={start} className="p6g-vline" style={{ left }} />
  ));
});

const tooManyGridLines = 3000;
