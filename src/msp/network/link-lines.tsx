import { memo, useMemo } from 'react';
import type { NetworkLayout } from '../../core/layouts/network';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area } from '../../panes/gantt/link-routes';
import { diagramLinks } from './diagram-links';

interface LinkLinesProps {
  schedule: Schedule;
  layout: NetworkLayout;
  area: Area;
}

/** The lines of the links within an area. Their layer covers only that, as the whole diagram may be millions of pixels wide. */
export const LinkLines = memo(function LinkLines({ schedule, layout, area }: LinkLinesProps) {
  const linesIn = useMemo(() => diagramLinks(schedule, layout), [schedule, layout]);
  const { plain, critical } = linesIn(area);
  return (
    <svg className="msp-network-links" style={area} aria-hidden>
      <path className="lines" d={plain.lines} />
      <path className="arrowheads" d={plain.arrowheads} />
      <path className="critical lines" d={critical.lines} />
      <path className="critical arrowheads" d={critical.arrowheads} />
    </svg>
  );
});
