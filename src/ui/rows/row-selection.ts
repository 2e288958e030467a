import { toggled } from '../../basics/lists';

/** A list of rows, of which some can be selected; the others, such as headings, are passed over. */
export interface SelectableRows {
  count: number;
  /** None for a row that cannot be selected. */
  idAt: (place: number) => string | undefined;
  placeOf: (id: string) => number | undefined;
}

export interface RowSelection {
  ids: ReadonlySet<string>;
  /** The row that keys act on. */
  focus: string | null;
  /** Where a range begins. */
  anchor: string | null;
}

export interface RowPress {
  /** Shift: the range from the anchor. */
  range: boolean;
  /** Ctrl or Cmd: what is selected stays so. */
  add: boolean;
  /** The button that opens the menu. */
  menu: boolean;
}

/** The selection after a press on a row. */
export function afterPress(before: RowSelection, rows: SelectableRows, id: string, press: RowPress): RowSelection {
  const range = press.range && before.anchor !== null ? idsBetween(rows, before.anchor, id) : [];
  if (range.length > 0) return { ...before, ids: new Set(press.add ? [...before.ids, ...range] : range), focus: id };
  if (press.add) {
    const ids = toggled(before.ids, id);
    return { ids, focus: ids.has(id) ? id : (ids.values().next().value ?? null), anchor: id };
  }
  // The menu acts on all that is selected.
  if (press.menu && before.ids.size > 1 && before.ids.has(id)) return { ...before, anchor: id };
  return only(id);
}

/**
 * The selection after the focus has moved some rows down, or up; extending, it takes in the rows on the way. Without a
 * focus among the rows, the way begins above the first.
 */
export function afterMove(before: RowSelection, rows: SelectableRows, steps: number, extend: boolean): RowSelection {
  const from = (before.focus === null ? undefined : rows.placeOf(before.focus)) ?? -1;
  const place = placeAfterMove(rows.count, from, steps, (place) => rows.idAt(place) !== undefined);
  if (place === undefined) return before;
  const id = rows.idAt(place)!;
  if (!extend) return only(id);
  const passed = from < 0 ? [id] : idsBetween(rows, before.focus!, id);
  return { ...before, ids: new Set([...before.ids, ...passed]), focus: id };
}

/** The row some steps down, or up, among those that can be selected; none if there is no such row at all. */
export function placeAfterMove(
  count: number,
  from: number,
  steps: number,
  isSelectable: (place: number) => boolean,
): number | undefined {
  const aim = Math.max(0, Math.min(from + steps, count - 1));
  const firstFrom = (way: number) => {
    for (let place = aim; place >= 0 && place < count; place += way) if (isSelectable(place)) return place;
    return undefined;
  };
  return firstFrom(Math.sign(steps)) ?? firstFrom(-Math.sign(steps));
}

function only(id: string): RowSelection {
  return { ids: new Set([id]), focus: id, anchor: id };
}

/** Both ends included; none when one of them is not among the rows. */
function idsBetween({ idAt, placeOf }: SelectableRows, one: string, other: string): string[] {
  const [a, b] = [placeOf(one), placeOf(other)];
  if (a === undefined || b === undefined) return [];
  const ids: string[] = [];
  for (let place = Math.min(a, b); place <= Math.max(a, b); place++) {
    const id = idAt(place);
    if (id !== undefined) ids.push(id);
  }
  return ids;
}
