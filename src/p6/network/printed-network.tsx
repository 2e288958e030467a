import type { Area } from '../../panes/gantt/link-routes';
import { networkPages } from '../../panes/printing/network-pages';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import { measureIn } from '../../ui/text-width';
import {
  baselines,
  boxesIn,
  colorOfStatus,
  cornerRadius,
  eachLine,
  type NetworkPicture,
  textMargin,
  textWithin,
} from './network-drawing';
import type { LineWeb } from './network-lines';
import { type CellsInView, columnPitch, networkBoxHeight, rowPitch } from './network-view';

type ShownNetwork = Pick<NetworkPicture, 'layout' | 'lines' | 'activities' | 'boxWidth' | 'textsOf' | 'bright'>;

/** Has a network printed for as long as it is shown. */
export function PrintedNetwork(network: ShownNetwork) {
  const pitch = { width: columnPitch(network.boxWidth), height: rowPitch };
  const draw = (area: Area) => <NetworkPart network={network} area={area} />;
  usePrintedPages((room) => networkPages({ layout: network.layout, pitch, draw }, room));
  return null;
}

/** To the left of the first boxes and above them, in pixels. */
const margin = 12;

/** What the canvas shows on the screen, in lines and letters that are sharp in any print. */
function NetworkPart({ network, area }: { network: ShownNetwork; area: Area }) {
  const { lines, boxWidth, textsOf, bright } = network;
  const { left, top, width, height } = area;
  const cells = cellsOf(area, boxWidth);
  const room = boxWidth - 2 * textMargin;
  const { fontFamily } = getComputedStyle(document.body);
  const measures = baselines.map((_, line) => measureIn(`${line === 0 ? 600 : 400} 11px ${fontFamily}`));
  return (
    <svg
      className="p6n-paper"
      style={area}
      viewBox={`${left - margin} ${top - margin} ${width} ${height}`}
      aria-label="Activity Network"
    >
      <path d={pathOf(lines.others, cells, boxWidth)} />
      <path className="critical" d={pathOf(lines.critical, cells, boxWidth)} />
      {boxesIn(network, cells).map(({ x, y, activity }) => (
        <g
          key={activity.id}
          transform={`translate(${x} ${y})`}
          color={`var(${colorOfStatus(activity)})`}
          opacity={bright?.has(activity.id) === false ? 0.35 : 1}
        >
          <rect width={boxWidth} height={networkBoxHeight} rx={cornerRadius} />
          <path d={`M0 4a4 4 0 0 1 4-4H${boxWidth - 4}a4 4 0 0 1 4 4z`} />
          {textsOf(activity).map((text, line) => {
            const shown = textWithin(room, text);
            const isSqueezed = measures[line](shown) > room;
            return (
              <text
                // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a box have no other name
                key={line}
                x={textMargin}
                y={baselines[line]}
                textLength={isSqueezed ? room : undefined}
                lengthAdjust="spacingAndGlyphs"
              >
                {shown}
              </text>
            );
          })}
        </g>
      ))}
    </svg>
  );
}

/** The cells that a page has as a whole. */
function cellsOf({ left, top, width, height }: Area, boxWidth: number): CellsInView {
  const [firstCol, endCol] = [left, left + width].map((x) => Math.round(x / columnPitch(boxWidth)));
  const [firstRow, endRow] = [top, top + height].map((y) => Math.floor(y / rowPitch));
  return { firstCol, lastCol: endCol - 1, firstRow, lastRow: endRow - 1 };
}

function pathOf(web: LineWeb, cells: CellsInView, boxWidth: number): string {
  const path: string[] = [];
  eachLine(web, cells, boxWidth, (fromX, fromY, toX, toY) => path.push(`M${fromX} ${fromY}L${toX} ${toY}`));
  return path.join('');
}
