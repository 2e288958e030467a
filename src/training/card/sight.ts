import type { Box } from './placement';

/** The part of something that can be seen: what lies around it may have been scrolled, and the window ends. */
export function boxInSight(target: Element | Range): Box | null {
  let { left, top, right, bottom } = target.getBoundingClientRect();
  const cut = (frame: Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>) => {
    left = Math.max(left, frame.left);
    top = Math.max(top, frame.top);
    right = Math.min(right, frame.right);
    bottom = Math.min(bottom, frame.bottom);
  };
  for (const part of around(target)) {
    if (getComputedStyle(part).overflow !== 'visible') cut(part.getBoundingClientRect());
  }
  cut({ left: 0, top: 0, right: innerWidth, bottom: innerHeight });
  return right > left && bottom > top ? { left, top, width: right - left, height: bottom - top } : null;
}

/** Scrolls what the user could scroll too, as little as shows the target, or its beginning if it is larger. */
export function scrollIntoSight(target: Element | Range): void {
  const behavior = matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
  let { left, top, right, bottom } = target.getBoundingClientRect();
  for (const part of around(target)) {
    const { overflowX, overflowY } = getComputedStyle(part);
    const frame = part.getBoundingClientRect();
    const x = canScroll(overflowX) ? wayInto(left, right, frame.left, frame.left + part.clientWidth) : 0;
    const y = canScroll(overflowY) ? wayInto(top, bottom, frame.top, frame.top + part.clientHeight) : 0;
    if (x === 0 && y === 0) continue;
    part.scrollBy({ left: x, top: y, behavior });
    left -= x;
    right -= x;
    top -= y;
    bottom -= y;
  }
}

/** How far something has to move to lie between two edges; the near end counts where there is no room for all of it. */
function wayInto(start: number, end: number, from: number, to: number): number {
  if (start < from) return start - from;
  return end > to ? Math.min(end - to, start - from) : 0;
}

const canScroll = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

function* around(target: Element | Range): Generator<Element> {
  const inner = target instanceof Range ? (target.commonAncestorContainer as Element) : target.parentElement;
  for (let part = inner; part; part = part.parentElement) yield part;
}
