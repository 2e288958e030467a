/** To be built. */
export function UserDefinedFieldsDialog() {
  return null;
}
