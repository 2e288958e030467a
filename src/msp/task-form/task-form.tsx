export function MspTaskForm() {
  return <div />;
}
