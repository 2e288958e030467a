export function NetworkDiagramView() {
  return <div />;
}
