import { remembered, rememberedLast } from '../../basics/remembered';
import type { TeamBar } from '../../core/tasks/work/team-plan';
import { type Stretch, stretchOf, type Timescale } from '../../panes/gantt/timescale';

export interface PlacedBar extends Stretch {
  bar: TeamBar;
}

/** The bars of a row that can be seen in a part of it, each in its place; that of the selected task is always among them. */
export function visibleBars(
  bars: readonly TeamBar[],
  scale: Timescale,
  inView: Stretch,
  selected: string | null,
): PlacedBar[] {
  const isInView = ({ left, width }: Stretch) => left < inView.left + inView.width && left + width > inView.left;
  const visible = drawnBars(bars)(scale).filter(isInView);
  if (selected === null || visible.some(({ bar }) => bar.task.id === selected)) return visible;
  const hidden = bars.filter(({ task }) => task.id === selected).map((bar) => placed(bar, scale));
  return [...visible, ...hidden.filter(isInView)];
}

/** Where a bar lies in its row. Even the shortest can be seen and taken hold of. */
export function placeOfBar({ start, finish }: TeamBar, scale: Timescale): Stretch {
  return stretchOf(scale, start, finish, 4);
}

function placed(bar: TeamBar, scale: Timescale): PlacedBar {
  return { ...placeOfBar(bar, scale), bar };
}

/** Only in a row with more bars than this are some left out. */
const crowd = 300;
/** In pixels. Of bars in a crowd that have less of them in sight, nobody could read the names. */
const leastInSight = 40;

/**
 * The bars of a row without those that are buried: somebody may have thousands of tasks, which all lie upon each other. At
 * a larger scale, more of them come to light.
 */
const drawnBars = remembered((bars: readonly TeamBar[]) =>
  rememberedLast((scale: Timescale): readonly PlacedBar[] => {
    const all = bars.map((bar) => placed(bar, scale));
    return all.length > crowd
      ? [0, 1].flatMap((lane) => withoutBuried(all.filter(({ bar }) => bar.lane === lane)))
      : all;
  }),
);

/** The bars of a lane of which enough can be seen beside those that begin later, and so lie above them. */
function withoutBuried(bars: readonly PlacedBar[]): PlacedBar[] {
  const drawn: PlacedBar[] = [];
  // What the bars above cover without a gap.
  let from = Infinity;
  let to = -Infinity;
  for (const bar of bars.toReversed()) {
    const right = bar.left + bar.width;
    if (from - bar.left < leastInSight && right <= to) continue;
    to = right < from ? right : Math.max(right, to);
    from = bar.left;
    drawn.push(bar);
  }
  return drawn.reverse();
}
