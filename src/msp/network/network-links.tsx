import { memo, useMemo } from 'react';
import type { NetworkLayout } from '../../core/layouts/network';
import type { Schedule } from '../../core/schedule/schedule';
import type { Area } from '../../panes/gantt/link-routes';
import { LinkLayer } from '../gantt/link-layer';
import { diagramLinks } from './diagram-links';

interface LinkLinesProps {
  schedule: Schedule;
  layout: NetworkLayout;
  area: Area;
}

/** The lines of the links within an area of the diagram. */
export const LinkLines = memo(function LinkLines({ schedule, layout, area }: LinkLinesProps) {
  const linesIn = useMemo(() => diagramLinks(schedule, layout), [schedule, layout]);
  return <LinkLayer className="msp-network-links" area={area} links={linesIn(area)} />;
});
