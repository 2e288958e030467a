export function TwoResources() {
  return null;
}
