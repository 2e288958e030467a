export function CalendarDay() {
  return null;
}
