export function Baseline() {
  return null;
}
