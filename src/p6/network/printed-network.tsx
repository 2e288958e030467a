/*
 * Prints a network as SVG, with the colours, measures and text rules that the canvas drawing uses.
 * PrintedNetwork puts nothing on the screen; it hands a function to the printing hook that turns
 * an area of the network into a NetworkPart. Lines come first in each part, so that the boxes lie
 * over them.
 */
import type { LineWeb } from '../../core/layouts/line-web';
import type { Area } from '../../panes/gantt/link-routes';
import { linePaths } from '../../panes/network/line-paths';
import { networkPages } from '../../panes/printing/network-pages';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import { measureIn } from '../../ui/text-width';
import {
  baselines,
  colorOfStatus,
  cornerRadius,
  drawnBoxes,
  type NetworkPicture,
  textMargin,
  textWithin,
} from './network-drawing';
import { networkBoxHeight } from './network-view';

type ShownNetwork = Pick<NetworkPicture, 'network' | 'activities' | 'textsOf' | 'bright'>;

/** Has a network printed for as long as it is shown. */
export function PrintedNetwork(shown: ShownNetwork) {
  const draw = (area: Area) => <NetworkPart shown={shown} area={area} />;
  usePrintedPages((room) => networkPages(shown.network, room, draw));
  return null;
}

/** What the canvas shows on the screen, in lines and letters that are sharp in any print. */
function NetworkPart({ shown, area }: { shown: ShownNetwork; area: Area }) {
  const { network, textsOf, bright } = shown;
  const { boxWidth } = network.form;
  const { left, top, width, height } = area;
  // The translation moves the origin of the paths to the corner of the area, as the viewBox counts
  // in the lengths of the whole network.
  const lines = (web: LineWeb) => ({
    d: linePaths(network, web, area).lines,
    transform: `translate(${left} ${top})`,
  });
  // A box 150 wide leaves 138 for text. At 4.2 a letter that is 32 letters, so textWithin cuts a
  // longer text to 31 and an ellipsis.
  const room = boxWidth - 2 * textMargin;
  const { fontFamily } = getComputedStyle(document.body);
  // One measure for each line, in the weight and size that the canvas uses; with another font the
  // test for squeezing would go wrong.
  const measures = baselines.map((_, line) => measureIn(`${line === 0 ? 600 : 400} 11px ${fontFamily}`));
  return (
    <svg className="p6n-paper" style={area} viewBox={`${left} ${top} ${width} ${height}`} aria-label="Activity Network">
      <path {...lines(network.ways.others)} />
      <path className="critical" {...lines(network.ways.critical)} />
      {drawnBoxes(shown, area).map(({ x, y, activity }) => (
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
            // textLength would also stretch a short text to the full room, so it is set only for
            // one that is too wide. On the canvas the last argument of fillText does this, as it
            // only ever narrows.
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
