import { sameContent } from '../../basics/unchanged';
import { defaultGroupOptions, type P6Layout } from './layout';

/**
 * Whether planners would miss what has changed from one state of a layout to another. Sizes, the zoom and which panes are
 * open come and go with the day's work, and nobody wants to be asked about them.
 */
export function isRearranged(before: P6Layout, after: P6Layout): boolean {
  return !sameContent(whatWasArranged(before), whatWasArranged(after));
}

/** A layout with the sizes that its panes and columns have in another state of it. */
export function withSizesOf(layout: P6Layout, { columns, tableWidth, lowerHeight }: P6Layout): P6Layout {
  return { ...layout, columns, tableWidth, lowerHeight };
}

/** What is absent counts as its default: a dialog that is closed by OK writes it. */
function whatWasArranged(layout: P6Layout) {
  const { groupBy, groupTotals, filters, filterMatch, filterMode, timescale, rowHeight } = layout;
  return {
    ...{ groupBy, groupTotals, filters, filterMatch, filterMode, timescale, rowHeight },
    sort: layout.sort.map(({ field, desc = false }) => ({ field, desc })),
    columns: layout.columns.map(({ id, title }) => ({ id, title })),
    groupOptions: { ...defaultGroupOptions, ...layout.groupOptions },
    wbsPathLabels: layout.wbsPathLabels ?? false,
    bars: { progressLine: false, legend: false, custom: [], curtains: [], texts: [], ...layout.bars },
  };
}
