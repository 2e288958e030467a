import { remembered, rememberedLast } from '../../basics/remembered';
import type { TeamBar } from '../../core/tasks/work/team-plan';
import { type Stretch, stretchOf, type Timescale } from '../../panes/gantt/timescale';

interface PlacedBar extends Stretch {
  bar: TeamBar;
  /** Another bar lies over a part of it. */
  isCovered: boolean;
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
  return { ...placeOfBar(bar, scale), bar, isCovered: false };
}

/** Only in a row with more bars than this are some left out. */
const crowd = 300;
/** In pixels. With less of them in sight, nobody could read the names of bars in a crowd. */
const enoughInSight = 40;

/**
 * The bars of a row without those that are buried: somebody may have thousands of tasks, which all lie upon each other. At
 * a larger scale, more of them come to light.
 */
const drawnBars = remembered((bars: readonly TeamBar[]) =>
  rememberedLast((scale: Timescale): readonly PlacedBar[] => {
    const all = bars.map((bar) => placed(bar, scale));
    const lanes = [0, 1].map((lane) => {
      const own = all.filter(({ bar }) => bar.lane === lane);
      const drawn = all.length > crowd ? withoutBuried(own) : own;
      return drawn.map((bar, place) => ({ ...bar, isCovered: drawn[place + 1]?.left < endOf(bar) }));
    });
    return lanes.flat().sort(byStart);
  }),
);

/** The bars of a lane but for those that begin just behind another, as far as no time looks free for that. */
function withoutBuried(bars: readonly PlacedBar[]): PlacedBar[] {
  const drawn: PlacedBar[] = [];
  let end = -Infinity;
  /** Of the bars left out, the one that reaches furthest. */
  let longest: PlacedBar | undefined;
  const draw = (bar: PlacedBar) => {
    drawn.push(bar);
    end = Math.max(end, endOf(bar));
    if (longest && endOf(longest) <= end) longest = undefined;
  };
  for (const bar of bars) {
    if (longest && bar.left > end) draw(longest);
    if (bar.left >= end || bar.left - drawn.at(-1)!.left >= enoughInSight) draw(bar);
    else if (endOf(bar) > (longest ? endOf(longest) : end)) longest = bar;
  }
  if (longest) draw(longest);
  return drawn.sort(byStart);
}

function byStart(a: Stretch, b: Stretch): number {
  return a.left - b.left;
}

function endOf({ left, width }: Stretch): number {
  return left + width;
}
