let lastMillisecond = 0;
let timeText = '';
const drawnThisMillisecond = new Set<number>();

/** A new record identifier: the prefix that names the kind, the time and some random characters. */
export function makeId(prefix = 'id'): string {
  const now = Date.now();
  if (now !== lastMillisecond) {
    lastMillisecond = now;
    timeText = now.toString(36);
    drawnThisMillisecond.clear();
  }
  // Records made in bulk share their millisecond, and there a twin is likely enough to matter.
  let random: number;
  do random = Math.floor(Math.random() * 36 ** 6);
  while (drawnThisMillisecond.has(random));
  drawnThisMillisecond.add(random);
  return `${prefix}-${timeText}-${random.toString(36)}`;
}
