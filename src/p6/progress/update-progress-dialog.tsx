/** To be built. */
export function UpdateProgressDialog() {
  return null;
}
