export function CalendarView() {
  return <div />;
}
