/** A dab of a colour, before the words that name it. */
export function Swatch({ color }: { color: string }) {
  return <span className="swatch painted" style={{ backgroundColor: color }} />;
}
