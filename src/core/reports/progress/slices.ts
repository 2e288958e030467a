import { fewOf } from '../../../basics/texts';
import { sameContent } from '../../../basics/unchanged';
import type { Activity } from '../../schedule/activity';
import { countedSchedule } from '../../schedule/counted';
import { fieldToday } from '../../schedule/field-names';
import { activityMember, datesOfAll } from '../../schedule/own-project';
import { asPartOf, wholeProject } from '../../schedule/part-of-project';
import type { Schedule } from '../../schedule/schedule';
import { withoutStrayBaseline } from '../../schedule/stray-dates';
import { rememberedFigures } from '../remembered-figures';
import type { Slice, Widget, WidgetKind } from '../widget';
import { dimensionName, dimensionReader } from './dimensions';

/** The part of a project that counts and passes all slices. Where they take nothing away, it is the very same project. */
export function applySlices(project: Schedule, slices: readonly Slice[] | undefined): Schedule {
  const schedule = countedSchedule(project);
  const effective = effectiveSlices(slices ?? []);
  return effective.length === 0 ? schedule : slicedSchedule(schedule, effective);
}

const slicedSchedule = rememberedFigures((schedule, slices: readonly Slice[]): Schedule => {
  const filters = slices.map(({ dimension, values }) => {
    const read = dimensionReader(schedule, dimension);
    return { read, values: new Set(values) };
  });
  const activities = schedule.activities.filter((activity) =>
    filters.every(({ read, values }) => values.has(read(activity))),
  );
  if (activities.length === schedule.activities.length) return schedule;
  const kept = new Set(activities.map(({ id }) => id));
  return asPartOf(schedule, {
    ...schedule,
    ...datesOfPart(schedule, activities),
    activities,
    relationships: schedule.relationships.filter(
      ({ predecessorId, successorId }) => kept.has(predecessorId) && kept.has(successorId),
    ),
    assignments: schedule.assignments.filter(({ activityId }) => kept.has(activityId)),
  });
}, 6);

/** Of several open projects, the dates of those that a part is of. */
function datesOfPart(schedule: Schedule, activities: readonly Activity[]): Partial<Schedule> {
  const members = new Set(activities.map((activity) => activityMember(schedule, activity)));
  const projects = schedule.projects?.filter(({ key }) => members.has(key)) ?? [];
  if (projects.length === 0) return {};
  const { dataDate, noStatusDate } = datesOfAll(projects);
  return { dataDate, ...(noStatusDate && { noStatusDate }) };
}

/**
 * What slices leave of a project, for whoever reads its figures: "WBS level 1 = Construction; Area = North, South". Where
 * there is little room, it names only as many values of each as a number of letters take.
 */
export function slicesText(schedule: Schedule | null, slices: readonly Slice[] = [], room = Infinity): string {
  return effectiveSlices(slices)
    .map(({ dimension, values }) => `${dimensionName(fieldToday(schedule, dimension))} = ${fewOf(values, room)}`)
    .join('; ');
}

/** What a card has to say because it shows another part of its project than the page names; empty for most. */
export function ownScopeText(
  schedule: Schedule | null,
  { kind, ignoreSlicers, where }: WidgetScope,
  slices: readonly Slice[] | undefined,
): string {
  if (kind && kindsWithoutFigures.has(kind)) return '';
  const isFiltered = effectiveSlices(slices ?? []).length > 0;
  if (kind === 'portfolio') return isFiltered ? 'Whole projects' : '';
  return [isFiltered && ignoreSlicers && 'Whole project', slicesText(schedule, where)].filter(Boolean).join(' · ');
}

const kindsWithoutFigures: ReadonlySet<WidgetKind> = new Set(['banner', 'text', 'image', 'slicer']);

function effectiveSlices(slices: readonly Slice[]): readonly Slice[] {
  return slices.filter(({ values }) => values.length > 0);
}

/** Whether two filters leave the same, in whatever order their values were chosen. */
export function isSameFilter(one: readonly Slice[] = [], other: readonly Slice[] = []): boolean {
  const choices = (slices: readonly Slice[]) =>
    slices.flatMap(({ dimension, values }) => values.map((value) => JSON.stringify([dimension, value]))).sort();
  return sameContent(choices(one), choices(other));
}

/** Whether a project has an activity with one of the values of a slice. */
export function hasSomeOf(schedule: Schedule, { dimension, values }: Slice): boolean {
  const read = dimensionReader(schedule, dimension);
  const wanted = new Set(values);
  return schedule.activities.some((activity) => wanted.has(read(activity)));
}

/** Whether slices have taken all activities away, as those of another project do. */
export function isSlicedAway(schedule: Schedule): boolean {
  return schedule.activities.length === 0 && wholeProject(schedule).activities.length > 0;
}

/** What decides on the part of a project that a widget shows. Nothing stands for the dashboard itself. */
export type WidgetScope = Partial<Pick<Widget, 'kind' | 'projectId' | 'ignoreSlicers' | 'where'>>;

/** What a widget shows of a project: a slicer always all of it, as it has to offer all values. */
export function widgetSchedule(
  schedule: Schedule | null,
  { kind, ignoreSlicers, where }: WidgetScope,
  slices: readonly Slice[] | undefined,
): Schedule | null {
  if (!schedule || kind === 'slicer') return schedule;
  const sound = withoutStrayBaseline(schedule);
  return applySlices(ignoreSlicers ? sound : applySlices(sound, slices), where);
}

/** A dimension by the name that the slices have for it: an older card may know a renamed field by another one. */
export function slicedDimension(schedule: Schedule | null, slices: readonly Slice[], dimension: string): string {
  const today = fieldToday(schedule, dimension);
  return slices.find((slice) => fieldToday(schedule, slice.dimension) === today)?.dimension ?? dimension;
}

/** The values that are chosen under a dimension. */
export function chosenValues(slices: readonly Slice[], dimension: string): readonly string[] {
  return slices.find((slice) => slice.dimension === dimension)?.values ?? [];
}

/** The slices with other values under a dimension, which becomes the last; without values it is left out. */
export function withChosenValues(slices: readonly Slice[], dimension: string, values: readonly string[]): Slice[] {
  const others = slices.filter((slice) => slice.dimension !== dimension);
  return values.length === 0 ? others : [...others, { dimension, values: [...values] }];
}

/** The slices with one value added under a dimension, or taken away where it was chosen. */
export function toggleSliceValue(slices: readonly Slice[], dimension: string, value: string): Slice[] {
  const chosen = chosenValues(slices, dimension);
  const others = chosen.filter((other) => other !== value);
  return withChosenValues(slices, dimension, others.length < chosen.length ? others : [...chosen, value]);
}

/** The slices with one value alone under a dimension, or with none where it was among the chosen ones. */
export function withOnlyValue(slices: readonly Slice[], dimension: string, value: string): Slice[] {
  return withChosenValues(slices, dimension, chosenValues(slices, dimension).includes(value) ? [] : [value]);
}
