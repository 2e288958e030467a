/** Rows drawn above and below the visible ones, so that a small scroll finds them there. */
const margin = 6;

/** The first row to draw and the one after the last, of a list whose rows are all of one height. */
export function rowsInView(
  count: number,
  rowHeight: number,
  scrollTop: number,
  viewHeight: number,
): { first: number; end: number } {
  const first = Math.floor(scrollTop / rowHeight) - margin;
  const end = Math.ceil((scrollTop + viewHeight) / rowHeight) + margin;
  return { first: Math.max(0, Math.min(first, count)), end: Math.min(count, Math.max(0, end)) };
}

/** The places to draw: those in view, and one that is drawn wherever it is, as it holds what is being typed. */
export function drawnPlaces(first: number, end: number, pinned: number | undefined): number[] {
  const places = Array.from({ length: Math.max(0, end - first) }, (_, index) => first + index);
  if (pinned === undefined || (pinned >= first && pinned < end)) return places;
  return pinned < first ? [pinned, ...places] : [...places, pinned];
}
