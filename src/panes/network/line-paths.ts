import type { LineWeb } from '../../core/layouts/line-web';
import type { Area } from '../gantt/link-routes';
import { drawLines, type PlacedNetwork } from './placed-network';

/**
 * The lines of a network within an area as SVG paths, counted from its corner: a whole drawing may be millions of pixels
 * long.
 */
export function linePaths(network: PlacedNetwork, web: LineWeb, area: Area): { lines: string; arrowheads: string } {
  const lines: string[] = [];
  const tips: string[] = [];
  // The middle of a pixel, so that a thin line fills it.
  const x = (place: number) => Math.floor(place - area.left) + 0.5;
  const y = (place: number) => Math.floor(place - area.top) + 0.5;
  drawLines(network, web, area, {
    line: (fromX, fromY, toX, toY) =>
      lines.push(`M${x(fromX)} ${y(fromY)}${fromY === toY ? `H${x(toX)}` : `V${y(toY)}`}`),
    bend: (cornerX, cornerY, toSide, toLine) =>
      lines.push(`M${x(cornerX) + toSide} ${y(cornerY)}q${-toSide} 0 ${-toSide} ${toLine}`),
    tip: (tipX, tipY) => tips.push(`M${x(tipX)} ${y(tipY)}l-6 -3v6z`),
  });
  return { lines: lines.join(''), arrowheads: tips.join('') };
}
