export function ScheduleLevels() {
  return null;
}
