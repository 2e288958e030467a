import { aText, listOf, orNull, recordOf } from '../../basics/shapes';
import { sameContent, withFields } from '../../basics/unchanged';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { someSlices } from '../../core/reports/dashboard/read-dashboard';
import { hasSomeOf } from '../../core/reports/progress/slices';
import type { Slice } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { kept } from '../../platform/kept';
import { createStore } from '../../ui/create-store';
import { reportsStore, shownDashboard } from './reports-store';

/**
 * What somebody wants to see in a dashboard without customising it: another project, baseline or part of the project. It
 * stays in this browser, as others read the dashboard too, and get it by mail. What is not named is as it is stored.
 */
export type Look = Partial<Pick<Dashboard, 'projectId' | 'baselineId' | 'slices'>>;

interface KeptLook {
  place: string;
  dashboardId: string;
  look: Look;
}

const aLook = recordOf<Look>({ projectId: orNull(aText), baselineId: orNull(aText), slices: someSlices }, []);
const someLooks = listOf(
  recordOf<KeptLook>({ place: aText, dashboardId: aText, look: aLook }, ['place', 'dashboardId', 'look']),
);
const keptLooks = kept(
  'vantrel.reports.looks.v1',
  (stored) => someLooks(stored) ?? [],
  (looks) => looksStore.setState({ looks }),
);
const looksStore = createStore(() => ({ looks: keptLooks.initial }));

/** The latest stay; those at dashboards that have been deleted go in time. */
const mostLooks = 100;
const noLook: Look = {};

/** Looks at the shown dashboard in another way. */
export function lookAt(choice: Look): void {
  const { projectId, baselineId = null, slices = [] } = shownDashboard()!;
  const stored: Look = { projectId, baselineId, slices };
  changeLook((before) => {
    const fields = Object.entries({ ...before, ...choice });
    // Who has gone back to what is stored sees it change from then on.
    return Object.fromEntries(fields.filter(([name, value]) => !sameContent(value, stored[name as keyof Look])));
  });
}

/** Shows all of the shown dashboard as it is stored. */
export function endLook(): void {
  changeLook(() => noLook);
}

function changeLook(change: (look: Look) => Look): void {
  const { backend, shownId } = reportsStore.getState();
  const [place, dashboardId] = [backend!.place, shownId!];
  keptLooks.change((looks) => {
    const own = lookIn(looks, place, dashboardId);
    const look = change(own?.look ?? noLook);
    const others = looks.filter((one) => one !== own);
    return Object.keys(look).length > 0 ? [...others, { place, dashboardId, look }].slice(-mostLooks) : others;
  });
}

/** Ends the looks at projects that a place has no longer. */
export function endLooksAtGone(place: string, projects: readonly ProjectListEntry[]): void {
  const ids = new Set(projects.map(({ id }) => id));
  const isGone = (one: KeptLook) => one.place === place && !!one.look.projectId && !ids.has(one.look.projectId);
  if (looksStore.getState().looks.some(isGone)) keptLooks.change((looks) => looks.filter((one) => !isGone(one)));
}

const lookIn = (looks: readonly KeptLook[], place: string | undefined, id: string) =>
  looks.find((one) => one.place === place && one.dashboardId === id);

/** How this browser looks at a dashboard. Who customises it sees what is stored, as that is what changes. */
export function useLook(dashboardId: string | undefined): Look {
  const place = reportsStore.useValue(({ backend }) => backend?.place);
  const isEditing = reportsStore.useValue((state) => state.isEditing);
  const look = looksStore.useValue(({ looks }) => lookIn(looks, place, dashboardId ?? '')?.look);
  return (!isEditing && look) || noLook;
}

/** The projects that a dashboard shows, its own being the first; null stands for the open one. */
export function projectsOf({ projectId, widgets }: Pick<Dashboard, 'projectId' | 'widgets'>): (string | null)[] {
  return [...new Set([projectId, ...widgets.map((widget) => widget.projectId ?? projectId)])];
}

/**
 * A stored dashboard as it is looked at. Where its project has a chosen baseline no longer, or none of its projects has
 * anything of a chosen filter, what is stored holds again. Projects that are still being read may have both.
 */
export function withLook(
  stored: Dashboard,
  { baselineId, slices, ...look }: Look,
  scheduleOf: (projectId: string | null) => Schedule | null | undefined,
): Dashboard {
  const seen = { ...stored, ...look };
  const schedules = projectsOf(seen).map(scheduleOf);
  const [own] = schedules;
  const hasBaseline = !baselineId || !own || own.baselines?.some(({ id }) => id === baselineId);
  const mayFind = (slice: Slice) =>
    schedules.some((schedule) => schedule === undefined || (schedule && hasSomeOf(schedule, slice)));
  return withFields(stored, {
    ...look,
    ...(baselineId !== undefined && hasBaseline && { baselineId }),
    ...(slices?.every(mayFind) && { slices }),
  });
}
