export function Effort() {
  return null;
}
