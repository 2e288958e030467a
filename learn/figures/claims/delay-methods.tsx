export function DelayMethods() {
  return null;
}
