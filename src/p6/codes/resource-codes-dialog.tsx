/** To be built. */
export function ResourceCodesDialog() {
  return null;
}
