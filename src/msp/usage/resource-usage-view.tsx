export function ResourceUsageView() {
  return <div />;
}
