export function TwoGaps() {
  return null;
}
