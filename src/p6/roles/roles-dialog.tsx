/** To be built. */
export function RolesDialog() {
  return null;
}
