export function EarnedScheduleGap() {
  return null;
}
