export function Concurrency() {
  return null;
}
