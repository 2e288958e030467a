import { useSyncExternalStore } from 'react';
import { entryOf } from '../../basics/grouping';
import { rememberedLast } from '../../basics/remembered';
import { type ColumnDef, cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { displaySettings } from '../../core/fields/display';
import { dateSamples, longestTexts } from '../../core/fields/longest-texts';
import { kindOfInput } from '../../core/fields/typed-cell';
import { depthInBands } from '../../core/layouts/activity-bands';
import { editedPlaces } from '../../core/layouts/edited-rows';
import type { GroupOptions } from '../../core/layouts/layout';
import type { Activity } from '../../core/schedule/activity';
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
import { drawnBandStyles } from './table-look';

/** Tells how wide the column at a place must be to show all its texts in whole, in pixels. */
export type NeededWidth = (column: ColumnDef, place: number) => number;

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
  const bandSizes = drawnBandStyles(layout, prefsStore.getState().p6Look)?.map(({ size }) => size) ?? [fontSize - 1];
  const bandLetters = groupTotals ? `600 ${Math.max(...bandSizes)}px ${stack}` : null;
  const isLoaded = document.fonts.check(letters);
  return memory()(groupBy, groupOptions, letters, bandLetters, isLoaded, displaySettings)(schedule);
}

/** The same for a table on the screen, whose columns stay as they are while something is typed. */
export function useNeededWidths(schedule: Schedule): NeededWidth {
  const settled = useSettled(schedule);
  return useSyncExternalStore(subscribe, () => neededWidths(settled));
}

const subscribeToStores = subscribeToAll(p6LayoutStore, prefsStore, configStore);

function subscribe(listener: () => void): () => void {
  const stops = [subscribeToStores(listener), onFontsLoaded(listener)];
  return () => {
    for (const stop of stops) stop();
  };
}

const memory = rememberedForProject(() => rememberedLast(measuring));

/** Gives a function that after a small edit measures only what was edited. Until a larger one, columns then only grow. */
function measuring(
  groupBy: string,
  groupOptions: GroupOptions | undefined,
  letters: string,
  bandLetters: string | null,
  ..._whatTextsDependOn: unknown[]
): (schedule: Schedule) => NeededWidth {
  const textWidth = measureIn(letters);
  const figuresWidth = measureFiguresIn(letters);
  const bandWidth = bandLetters ? widthForTexts(dateSamples(), measureFiguresIn(bandLetters)) : 0;
  const widthFor = (column: ColumnDef, isIndented: boolean, schedule: Schedule, activities: readonly Activity[]) => {
    const context = columnContext(schedule);
    const widthOf = kindOfInput(column) === 'text' ? textWidth : figuresWidth;
    let width = bandTotals.has(column.id) ? bandWidth : 0;
    if (isIndented) {
      const depthOf = depthInBands(schedule, { groupBy, ...groupOptions });
      for (const activity of activities) {
        width = Math.max(width, indentAt(depthOf(activity)) + widthOf(cellText(column, activity, context)));
      }
    } else width = Math.max(width, widthForTexts(longestTexts(column, activities, context), widthOf));
    return Math.ceil(width) + 2 * cellPadding;
  };

  let last: { schedule: Schedule; widths: ReadonlyMap<string, number> } | undefined;
  return rememberedLast((schedule: Schedule) => {
    const places = last && editedPlaces(last.schedule, schedule, { groupBy, sort: namedElsewhere });
    const edited = Array.from(places ?? [], (place) => schedule.activities[place]);
    const earlier = places ? last!.widths : null;
    const widths = new Map<string, number>();
    last = { schedule, widths };
    return (column, place) => {
      const isIndented = place === 0 && groupBy !== 'none';
      const key = `${isIndented} ${column.id}`;
      return entryOf(widths, key, () => {
        const before = earlier?.get(key);
        if (before === undefined) return widthFor(column, isIndented, schedule, schedule.activities);
        return Math.max(before, widthFor(column, isIndented, schedule, edited));
      });
    };
  });
}

/** Columns whose texts are the names of other records. */
const namedElsewhere = [{ field: 'calendar' }, { field: 'obs' }];
