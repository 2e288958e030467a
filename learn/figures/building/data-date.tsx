export function DataDate() {
  return null;
}
