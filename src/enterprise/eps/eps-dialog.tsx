import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

/** Maintains the structure in which the projects are filed. */
export function EpsDialog() {
  return (
    <P6DialogFrame title="Enterprise Project Structure (EPS)" help="eps">
      {null}
    </P6DialogFrame>
  );
}
