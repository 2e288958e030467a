/** To be built. */
export function AssignActivityCodesDialog() {
  return null;
}
