/** To be built. */
export function AssignRolesDialog() {
  return null;
}
