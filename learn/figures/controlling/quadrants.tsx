export function Quadrants() {
  return null;
}
