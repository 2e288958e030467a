/** To be built. */
export function ResourceRatesDialog() {
  return null;
}
