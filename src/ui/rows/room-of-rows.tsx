/** Stands in a table for rows out of view. */
export function RoomOfRows({ height }: { height: number }) {
  return (
    <tr aria-hidden>
      <td style={{ border: 0, height, padding: 0 }} />
    </tr>
  );
}
