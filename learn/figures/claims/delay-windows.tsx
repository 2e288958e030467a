export function DelayWindows() {
  return null;
}
