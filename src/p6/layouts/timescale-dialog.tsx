/*
 * Offers the timescale settings as radio buttons that read from and write to p6LayoutStore
 * directly. There is no draft to confirm or discard.
 */
import type { TimescaleSetting } from '../../core/layouts/layout';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { type Choice, RadioGroup } from '../../ui/controls/choices';

const timescales: readonly Choice<TimescaleSetting>[] = [
  ['auto', 'Fit to window'],
  ['day', 'Month / Day'],
  ['week', 'Month / Week'],
  ['month', 'Year / Month'],
  ['quarter', 'Year / Quarter'],
  ['year', 'Year / Half'],
];

/** Chooses the two rows of the Gantt chart's timescale; a choice shows at once. */
export function TimescaleDialog() {
  const current = p6LayoutStore.useValue(({ layout }) => layout.timescale);
  // A choice writes the timescale and a zoom of 1 in one call, so an earlier zoom does not carry
  // over to the new timescale.
  return (
    <P6DialogFrame title="Timescale">
      <RadioGroup
        label="Date interval shown on the two timescale rows."
        value={current}
        options={timescales}
        onChange={(timescale) => p6LayoutStore.getState().set({ timescale, zoom: 1 })}
      />
    </P6DialogFrame>
  );
}
