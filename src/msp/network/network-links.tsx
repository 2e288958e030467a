/*
 * Turns the ways of a placed network into line paths for one area, critical ones apart from the
 * others, and hands them to the shared link layer. As it is memoized, callers should keep the
 * network and area objects while nothing changes.
 */
import { memo } from 'react';
import type { Area } from '../../panes/gantt/link-routes';
import { linePaths } from '../../panes/network/line-paths';
import type { PlacedNetwork } from '../../panes/network/placed-network';
import { LinkLayer } from '../gantt/link-layer';

interface LinkLinesProps {
  network: PlacedNetwork;
  area: Area;
}

/** The lines of the links within an area of the diagram. */
export const LinkLines = memo(function LinkLines({ network, area }: LinkLinesProps) {
  const { critical, others } = network.ways;
  const links = { critical: linePaths(network, critical, area), plain: linePaths(network, others, area) };
  return <LinkLayer className="msp-network-links" area={area} links={links} />;
});
