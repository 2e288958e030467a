/** To be built. */
export function ActivityCodesDialog() {
  return null;
}
