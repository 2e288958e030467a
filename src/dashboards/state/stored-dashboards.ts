import { messageOf } from '../../basics/errors';
import { copyDashboard, type Dashboard } from '../../core/reports/dashboard/dashboard';
import { dashboardFileText, readDashboardFile, reportFileName } from '../../interchange/dashboard-file';
import { pickFile, saveBlob } from '../../platform/files';
import { configStore } from '../../state/config-store';
import { onDashboardsStoredElsewhere, tellDashboardsStored } from '../../state/dashboards-stored';
import { projectStore } from '../../state/project-store';
import { storedCopy } from '../../state/stored-copy';
import { mayOnlyRead } from '../../storage/administration';
import type { StorageBackend } from '../../storage/backend';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { storeChoice } from './edit-dashboard';
import { takeKeptChanges } from './kept-changes';
import { endLooksAtGone } from './looks';
import { dashboardFrom, type WizardAnswer } from './new-dashboard';
import { holdDashboards, reportsStore, sayInReports, setEditing, showing, shownDashboard } from './reports-store';
import { changesOf } from './saved-changes';

/** Lists the dashboards and projects of the place that is in use, and keeps a dashboard shown. */
export async function reloadDashboards(): Promise<void> {
  const { backend } = configStore.getState();
  if (reportsStore.getState().backend !== backend) {
    const nothing = { dashboards: null, projects: [], wizard: null, unsaved: null };
    reportsStore.setState({ ...showing(null), ...nothing, backend, isEditing: false });
    deletedIds.clear();
  }
  sayInReports('');
  await Promise.all([reporting(() => listDashboards(backend)), reporting(() => listProjects(backend))]);
}

/** Shows what other windows store of the dashboards, until the result is called. */
export function followOtherWindows(): () => void {
  return onDashboardsStoredElsewhere(() => {
    const { backend } = reportsStore.getState();
    if (backend) void reporting(() => listDashboards(backend));
  });
}

/** Offers the open project among the stored ones as soon as it is saved, until the result is called. */
export function followOpenProject(): () => void {
  return projectStore.subscribe((project, before) => {
    const { backend } = reportsStore.getState();
    if (!backend || project.copies === before.copies) return;
    const [copy, last] = [project, before].map((stored) => storedCopy(stored, backend));
    if (copy?.version && (copy.id !== last?.id || !last.version)) void reporting(() => listProjects(backend));
  });
}

/** A new dashboard from a built-in template or one of the user's own, for the open project; "blank" gives an empty one. */
export function createFromTemplate(templateId: string): Promise<void> {
  return alone(async () => {
    const { schedule } = projectStore.getState();
    const made = dashboardFrom(templateId, reportsStore.getState().dashboards ?? [], schedule);
    await saveAndOpenDashboard({ ...made, projectId: openProjectId() ?? made.projectId });
  });
}

/** Makes the dashboard that the wizard was asked for, or sets up the shown one. */
export function applyWizardResult({ projectId, baselineId, template, name, schedule }: WizardAnswer): Promise<void> {
  reportsStore.setState({ wizard: null });
  const setup = { projectId, baselineId };
  if (template === undefined) {
    if (shownDashboard()) storeChoice(setup);
    return Promise.resolve();
  }
  return alone(async () => {
    const { schedule: open } = projectStore.getState();
    const made = dashboardFrom(template, reportsStore.getState().dashboards ?? [], schedule ?? open);
    await saveAndOpenDashboard({ ...made, ...setup, name });
  });
}

export function duplicateDashboard(dashboard: Dashboard): Promise<void> {
  return alone(() => saveAndOpenDashboard(copyDashboard(dashboard, `${dashboard.name} (copy)`)));
}

/** Keeps a copy among the user's own templates; the dashboard itself stays shown. */
export function saveAsTemplate(dashboard: Dashboard): Promise<void> {
  return alone(async () => {
    const template = copyDashboard(dashboard, `${dashboard.name} (template)`, true);
    await save(template);
    sayInReports(`Saved "${template.name}" under My templates.`);
  });
}

export function exportDashboardFile(dashboard: Dashboard): void {
  const name = reportFileName(dashboard.name, '.vantrel-dashboard.json');
  saveBlob(name, dashboardFileText(dashboard), 'application/json');
}

export async function importDashboardFile(): Promise<void> {
  const file = await pickFile('.json,application/json');
  if (!file) return;
  await alone(async () => {
    const read = readDashboardFile(await file.text());
    const dashboard = copyDashboard(read, read.name || 'Imported dashboard');
    await saveAndOpenDashboard({ ...dashboard, projectId: openProjectId() });
    sayInReports(`Imported "${dashboard.name}".`);
  });
}

export async function deleteDashboard({ id, name }: Dashboard): Promise<void> {
  if (!(await askBeforeLoss(`Delete dashboard "${name}" and its email schedules?`))) return;
  await alone(async () => {
    const { backend, dashboards } = reportsStore.getState();
    const dashboard = dashboards?.find((one) => one.id === id);
    if (!backend || !dashboard) return;
    const changes = changesOf(backend);
    const unsaved = changes.unsaved().get(id);
    // First off the list, where it can still be changed: a later save would bring it back.
    deletedIds.add(id);
    holdDashboards((held) => held.filter((one) => one !== dashboard));
    setEditing(false);
    try {
      await changes.drop(id);
      await backend.deleteDashboard(id);
      tellDashboardsStored();
    } catch (error) {
      deletedIds.delete(id);
      holdDashboards((held) => [...held, dashboard], id);
      if (unsaved) changes.resume(unsaved);
      throw error;
    }
  });
}

/** An answer that was on its way can still name them. */
const deletedIds = new Set<string>();
let listings = 0;

async function listDashboards(backend: StorageBackend): Promise<void> {
  const number = ++listings;
  const known = new Set(reportsStore.getState().dashboards);
  const changes = changesOf(backend);
  const unsaved = changes.unsaved();
  reportsStore.setState({ hasFailedListing: false });
  try {
    const listed = await backend.listDashboards();
    if (number !== listings) return;
    // A planner who has become a viewer sees what all see. The changes wait until they can be saved.
    const taken = mayOnlyRead(backend) ? [] : takeKeptChanges(backend, listed);
    const kept = taken.filter(({ dashboard }) => !changes.unsaved().has(dashboard.id));
    holdDashboards((held) => {
      const changed = [...unsaved.values(), ...kept].map(({ dashboard }) => dashboard);
      const newer = held.filter((one) => unsaved.has(one.id) || !known.has(one));
      const byId = new Map([...listed, ...changed, ...newer].map((one) => [one.id, one]));
      return [...byId.values()].filter(({ id }) => !deletedIds.has(id));
    });
    for (const change of kept) changes.resume(change);
    // Among them may be what could not be saved before this person signed in again.
    void changes.flush();
  } catch (error) {
    if (number !== listings) return;
    reportsStore.setState({ hasFailedListing: true });
    throw error;
  }
}

async function listProjects(backend: StorageBackend): Promise<void> {
  const projects = await backend.listProjects();
  endLooksAtGone(backend.place, projects);
  if (reportsStore.getState().backend === backend) reportsStore.setState({ projects });
}

async function saveAndOpenDashboard(dashboard: Dashboard): Promise<void> {
  await save(dashboard, dashboard.id);
  // Meanwhile the user may have gone to another place.
  if (shownDashboard()?.id === dashboard.id) setEditing(true);
}

async function save(dashboard: Dashboard, shownId?: string): Promise<void> {
  const { backend } = reportsStore.getState();
  await backend!.saveDashboard(dashboard);
  tellDashboardsStored();
  if (reportsStore.getState().backend === backend) holdDashboards((held) => [...held, dashboard], shownId);
}

/** The stored project that is open, in the place that is in use. */
function openProjectId(): string | null {
  const copy = storedCopy(projectStore.getState(), configStore.getState().backend);
  return copy?.version ? copy.id : null;
}

/** Does one thing at a time with the stored dashboards, so that a second click does not do it twice. */
async function alone(work: () => Promise<void>): Promise<void> {
  if (reportsStore.getState().isBusy) {
    return sayInReports('Another dashboard is still being saved. Try again in a moment.', true);
  }
  reportsStore.setState({ isBusy: true, message: null });
  await reporting(work);
  reportsStore.setState({ isBusy: false });
}

async function reporting(work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    sayInReports(messageOf(error), true);
  }
}
