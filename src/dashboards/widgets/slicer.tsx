/*
 * Offers the values of a dimension as buttons and turns presses into slices. What is chosen is
 * read from the slices on each render, so nothing is kept here; toggling one value and clearing
 * them all both go through onSlices. Without it, the buttons get no handler and the clear link is
 * left out.
 */
import { dimensionValues } from '../../core/reports/progress/dimensions';
import { chosenValues, slicedDimension, toggleSliceValue, withChosenValues } from '../../core/reports/progress/slices';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import { classNames } from '../../ui/class-names';
import { usePrinting } from '../../ui/use-printing';
import { isLongList, ValueButtons } from './value-buttons';
import type { WidgetProps } from './widget-props';

/** A button for each value of a dimension, which the other cards are then restricted to. */
export function SlicerWidget({ widget, schedule, slices, onSlices }: WidgetProps) {
  const dimension = slicedDimension(schedule, slices, widgetGrouping(widget).dimension);
  const chosen = chosenValues(slices, dimension);
  // The full list is kept beside the drawn one to choose the empty text: a long list printed with
  // nothing chosen says that all values apply, not that there are none.
  const all = dimensionValues(schedule, dimension);
  // A list of thousands would fill pages.
  const values = usePrinting() && isLongList(all) ? chosen : all;
  // The frame goes by the values drawn, so a long list cut to a few on paper gets no set height,
  // unless the widget asks for a list.
  return (
    <div
      className={classNames('slicer-frame', (isLongList(values) || widget.slicerStyle === 'list') && 'list set-height')}
    >
      <ValueButtons
        values={values}
        chosen={new Set(chosen)}
        onToggle={onSlices && ((value) => onSlices(toggleSliceValue(slices, dimension, value)))}
        empty={all.length > 0 ? 'All values' : 'No values to choose from.'}
      />
      {onSlices && chosen.length > 0 && (
        <button type="button" className="link" onClick={() => onSlices(withChosenValues(slices, dimension, []))}>
          clear
        </button>
      )}
    </div>
  );
}
