import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

/** Holds what projects ask of resources against what these can give. */
export function CapacityPlanningDialog() {
  return (
    <P6DialogFrame title="Capacity Planning" help="capacity">
      {null}
    </P6DialogFrame>
  );
}
