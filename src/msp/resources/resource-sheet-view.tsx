export function ResourceSheetView() {
  return <div />;
}
