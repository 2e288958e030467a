/** To be built. */
export function CheckScheduleDialog() {
  return null;
}
