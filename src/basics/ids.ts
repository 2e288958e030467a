let lastMillisecond = 0;
let timeText = '';
const drawnThisMillisecond = new Set<number>();

/** A new record identifier: the prefix that names the kind, the time and some random characters. */
export function makeId(prefix: string): string {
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

/** Whether `makeId` has made an identifier. Those in files are others, most of them numbers. */
export function isMadeId(id: string): boolean {
  return /^[a-z]+-[\da-z]{8,}-[\da-z]{1,6}$/.test(id);
}

/** Names records that have no id. A changed one can go on under the name of the one before it. */
export class RecordKeys<Item extends object> {
  private readonly keys = new WeakMap<Item, string>();

  readonly keyOf = (item: Item): string => {
    const key = this.keys.get(item) ?? makeId('row');
    this.keys.set(item, key);
    return key;
  };

  handOn(before: Item, after: Item): void {
    this.keys.set(after, this.keyOf(before));
  }
}

/** A random UUID. `crypto.randomUUID` is missing from pages that another machine serves over plain http. */
export function randomUuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  // The bits that tell its version and its variant.
  bytes[6] = (bytes[6] & 0x0f) | 0x40;
  bytes[8] = (bytes[8] & 0x3f) | 0x80;
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

/** An id, with a number behind it when it is used already, which it then is. */
export function freeId(wanted: string, used: Set<string>): string {
  let id = wanted;
  for (let number = 2; used.has(id); number++) id = `${wanted}-${number}`;
  used.add(id);
  return id;
}
