/*
 * Works out how many pixels each column needs for its texts, in the font and size that are in use.
 * The settings are read from the stores and handed on as arguments to remembered functions, so
 * that the same settings give back the same function with the widths it has already measured. The
 * hook depends on this, since `useSyncExternalStore` needs a steady result between changes. It
 * also listens for loaded fonts, which change the measures without any store changing.
 */
import { useDeferredValue, useSyncExternalStore } from 'react';
import { entryOf } from '../../basics/grouping';
import { rememberedLast } from '../../basics/remembered';
import { type ColumnDef, cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { displaySettings } from '../../core/fields/display';
import { dateSamples, longestTexts } from '../../core/fields/longest-texts';
import { kindOfInput } from '../../core/fields/typed-cell';
import { depthInBands } from '../../core/layouts/activity-bands';
import type { GroupOptions } from '../../core/layouts/layout';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { prefsStore } from '../../state/prefs-store';
import { rememberedForProject } from '../../state/project-memory';
import { subscribeToAll } from '../../ui/create-store';
import { houseFont } from '../../ui/fonts';
import { measureFiguresIn, measureIn, onFontsLoaded, widthForTexts } from '../../ui/text-width';
import { useSettled } from '../../ui/use-settled';
import { cellPadding, indentAt } from './activity-row';
import { bandTotals } from './band-cells';
import { drawnBandStyles, type NeededWidth } from './table-look';

/**
 * How wide the columns of a project must be, on the screen and on paper. Filters and closed bands have no say in it, so
 * that no column moves with them.
 */
export function neededWidths(schedule: Schedule): NeededWidth {
  const { layout } = p6LayoutStore.getState();
  const { groupBy, groupOptions, groupTotals } = layout;
  const { font, fontSize } = configStore.getState().config;
  const { stack } = houseFont(font);
  const letters = `${fontSize - 1}px ${stack}`;
  // Where the style sheet has the say over bands, their text is taken to be as large as that of
  // the rows.
  const bandSizes = drawnBandStyles(layout, prefsStore.getState().p6Look)?.map(({ size }) => size) ?? [fontSize - 1];
  // The largest band size counts, so that a date fits at every depth: sizes of 14 and 12 are
  // measured at 14. Null means that no band shows dates, and no column is widened for them.
  const bandLetters = groupTotals ? `600 ${Math.max(...bandSizes)}px ${stack}` : null;
  // The result of the check is not used in measuring, but its change from false to true makes new
  // measures once the font is there.
  const measures = measuresIn(letters, bandLetters, document.fonts.check(letters));
  return memory()(schedule, measures, groupBy, groupOptions, displaySettings);
}

/** The same for a table on the screen: its columns follow an edit once that is drawn, but not while something is typed. */
export function useNeededWidths(schedule: Schedule): NeededWidth {
  const settled = useDeferredValue(useSettled(schedule));
  return useSyncExternalStore(subscribe, () => neededWidths(settled));
}

const subscribeToStores = subscribeToAll(p6LayoutStore, prefsStore, configStore);

function subscribe(listener: () => void): () => void {
  const stops = [subscribeToStores(listener), onFontsLoaded(listener)];
  return () => {
    for (const stop of stops) stop();
  };
}

/** They hold until the font has been loaded. */
const measuresIn = rememberedLast((letters: string, bandLetters: string | null, _isLoaded: boolean) => ({
  text: measureIn(letters),
  figures: measureFiguresIn(letters),
  bandFigures: bandLetters && measureFiguresIn(bandLetters),
}));

const memory = rememberedForProject(() => rememberedLast(measuring));

/** Measures the texts of a column when it is first asked for. */
function measuring(
  schedule: Schedule,
  { text, figures, bandFigures }: ReturnType<typeof measuresIn>,
  groupBy: string,
  groupOptions: GroupOptions | undefined,
  _prefs: unknown,
): NeededWidth {
  const context = columnContext(schedule);
  const widthFor = (column: ColumnDef, isIndented: boolean) => {
    const widthOf = kindOfInput(column) === 'text' ? text : figures;
    // Dates in the bands need their room even if all activities have shorter texts in this column.
    let width = bandFigures && bandTotals.has(column.id) ? widthForTexts(dateSamples(), bandFigures) : 0;
    if (isIndented) {
      // The longest text alone does not decide here, since the indent counts too: 60 pixels
      // indented by 24 need more than 80 without an indent. So every activity is measured.
      const depthOf = depthInBands(schedule, { groupBy, ...groupOptions });
      for (const activity of schedule.activities) {
        width = Math.max(width, indentAt(depthOf(activity)) + widthOf(cellText(column, activity, context)));
      }
    } else width = Math.max(width, widthForTexts(longestTexts(column, schedule.activities, context), widthOf));
    return Math.ceil(width) + 2 * cellPadding;
  };
  const widths = new Map<string, number>();
  return (column, place) => {
    const isIndented = place === 0 && groupBy !== 'none';
    // The indent is part of the key because the same column needs another width when it stands
    // first in a grouped table.
    return entryOf(widths, `${isIndented} ${column.id}`, () => widthFor(column, isIndented));
  };
}
