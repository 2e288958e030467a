export function TaskUsageView() {
  return <div />;
}
