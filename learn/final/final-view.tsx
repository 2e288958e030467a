export function FinalView() {
  return null;
}
