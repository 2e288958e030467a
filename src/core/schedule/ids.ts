let lastMillisecond = 0;
const drawnThisMillisecond = new Set<string>();

/** A new record identifier: the prefix that names the kind, the time and some random characters. */
export function makeId(prefix = 'id'): string {
  const now = Date.now();
  if (now !== lastMillisecond) {
    lastMillisecond = now;
    drawnThisMillisecond.clear();
  }
  // Records made in bulk share their millisecond, and there a twin is likely enough to matter.
  let random: string;
  do random = Math.random().toString(36).slice(2, 8);
  while (drawnThisMillisecond.has(random));
  drawnThisMillisecond.add(random);
  return `${prefix}-${now.toString(36)}-${random}`;
}
