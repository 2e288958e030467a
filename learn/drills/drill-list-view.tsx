export function DrillListView() {
  return null;
}
