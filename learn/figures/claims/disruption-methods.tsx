export function DisruptionMethods() {
  return null;
}
