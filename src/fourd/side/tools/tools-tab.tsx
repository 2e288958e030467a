import { Groups } from './groups';
import { Paths } from './paths';
import { Splits } from './splits';
import './tools.css';

/** Changes what the model is made of for the simulation, and leaves the model file alone. */
export function ToolsTab() {
  return (
    <>
      <Groups />
      <Splits />
      <Paths />
    </>
  );
}
