import { Fragment, type Key, type ReactNode } from 'react';

/** Stands in a table for rows out of view. */
export function RoomOfRows({ height }: { height: number }) {
  return (
    <tr aria-hidden>
      <td style={{ border: 0, height, padding: 0 }} />
    </tr>
  );
}

interface DrawnRowsProps {
  /** Those of the rows to draw, in order. */
  places: readonly number[];
  count: number;
  rowHeight: number;
  keyAt: (place: number) => Key;
  children: (place: number) => ReactNode;
}

/** Some rows of a long table, each where it would be if all were drawn. */
export function DrawnRows({ places, count, rowHeight, keyAt, children }: DrawnRowsProps) {
  const roomOf = (count: number) => count > 0 && <RoomOfRows height={count * rowHeight} />;
  return (
    <>
      {places.map((place, index) => (
        <Fragment key={keyAt(place)}>
          {roomOf(place - (places[index - 1] ?? -1) - 1)}
          {children(place)}
        </Fragment>
      ))}
      {roomOf(count - (places.at(-1) ?? -1) - 1)}
    </>
  );
}
