export function TeamPlannerView() {
  return <div />;
}
