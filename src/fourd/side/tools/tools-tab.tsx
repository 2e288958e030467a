/** Changes what the model is made of for the simulation, and leaves the model file alone. */
export function ToolsTab() {
  return null;
}
