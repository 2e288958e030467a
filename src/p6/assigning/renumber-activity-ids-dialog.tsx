/** To be built. */
export function RenumberActivityIdsDialog() {
  return null;
}
