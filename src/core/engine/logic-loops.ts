import { counted } from '../../basics/texts';
import type { Activity } from '../schedule/activity';

/** Links that lead back to their own start; nothing on such a loop or after it can be dated. */
export class LogicLoopError extends Error {
  /** The activities on each loop, in the order of its links. */
  readonly loops: readonly (readonly Activity[])[];

  constructor(loops: readonly (readonly Activity[])[]) {
    super(loopText(loops, ({ code }) => code));
    this.loops = loops;
  }
}

/** Names the activities on the first of some loops as the user's layout calls them. */
export function loopText(loops: LogicLoopError['loops'], nameOf: (activity: Activity) => string): string {
  const [loop, ...others] = loops;
  if (loop.length === 1) return `Logic loop: ${nameOf(loop[0])} is its own predecessor${moreLoops(others.length)}`;
  const names = loop.slice(0, 12).map(nameOf).join(', ');
  return `Logic loop between: ${names}${loop.length > 12 ? ' …' : ''}${moreLoops(others.length)}`;
}

function moreLoops(count: number): string {
  return count === 0 ? '' : ` (and ${counted(count, 'more loop')})`;
}

/** Links between activities that go by their place, each activity's outgoing ones side by side. */
interface OutgoingLinks {
  to: Int32Array;
  /** The links out of activity a are outgoing[firstOutgoing[a]] up to outgoing[firstOutgoing[a + 1]]. */
  outgoing: Int32Array;
  firstOutgoing: Int32Array;
}

/**
 * The activities on each loop that links make, in the order of these links. Of loops that share activities, one is told:
 * the shortest through the first of them.
 */
export function findLogicLoops(links: OutgoingLinks): number[][] {
  const knots = findKnots(links);
  const isDone = new Uint8Array(knots.length);
  /** By activity: the one that it was reached from. */
  const before = new Int32Array(knots.length).fill(-1);
  const loops: number[][] = [];
  for (let first = 0; first < knots.length; first++) {
    if (isDone[knots[first]]) continue;
    isDone[knots[first]] = 1;
    const loop = shortestLoop(links, knots, before, first);
    if (loop) loops.push(loop);
  }
  return loops;
}

/** The shortest way from an activity back to itself, if there is any; none leads out of its knot. */
function shortestLoop(
  { to, outgoing, firstOutgoing }: OutgoingLinks,
  knots: Int32Array,
  before: Int32Array,
  first: number,
): number[] | null {
  const reached = [first];
  for (const a of reached) {
    for (let i = firstOutgoing[a]; i < firstOutgoing[a + 1]; i++) {
      const next = to[outgoing[i]];
      if (next === first) {
        const loop = [a];
        while (loop[loop.length - 1] !== first) loop.push(before[loop[loop.length - 1]]);
        return loop.reverse();
      }
      if (knots[next] !== knots[first] || before[next] >= 0) continue;
      before[next] = a;
      reached.push(next);
    }
  }
  return null;
}

/**
 * For each activity the number of its knot, which holds all activities that both follow from it and lead to it. This is
 * Tarjan's algorithm, with the way so far in a list of its own: chains of links are longer than calls can be deep.
 */
function findKnots({ to, outgoing, firstOutgoing }: OutgoingLinks): Int32Array {
  const count = firstOutgoing.length - 1;
  const knots = new Int32Array(count).fill(-1);
  /** When each activity was met, from 1 on, and the earliest one that is known to follow from it. */
  const met = new Int32Array(count);
  const earliest = new Int32Array(count);
  const nextLink = firstOutgoing.slice();
  const way: number[] = [];
  const withoutKnot: number[] = [];
  let clock = 0;
  const meet = (a: number) => {
    met[a] = earliest[a] = ++clock;
    way.push(a);
    withoutKnot.push(a);
  };
  for (let root = 0; root < count; root++) {
    if (met[root] === 0) meet(root);
    while (way.length > 0) {
      const a = way[way.length - 1];
      if (nextLink[a] < firstOutgoing[a + 1]) {
        const next = to[outgoing[nextLink[a]++]];
        if (met[next] === 0) meet(next);
        else if (knots[next] < 0) earliest[a] = Math.min(earliest[a], met[next]);
        continue;
      }
      way.pop();
      if (way.length > 0) {
        const previous = way[way.length - 1];
        earliest[previous] = Math.min(earliest[previous], earliest[a]);
      }
      if (earliest[a] < met[a]) continue;
      for (const one of withoutKnot.splice(withoutKnot.lastIndexOf(a))) knots[one] = a;
    }
  }
  return knots;
}
