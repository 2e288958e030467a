/*
 * Draws the dialog whose id is in the UI store, and sees to it that the id does not outlive what
 * it draws. A command or another caller sets the id, the table turns it into an element, and the
 * drawn dialog enters itself in a second store of open dialogs. The host compares the two: an id
 * with no open dialog behind it is taken back. Opening another project under a dialog mounts that
 * dialog anew.
 */
import { Fragment, type ReactElement, useEffect } from 'react';
import { CapacityPlanningDialog } from '../enterprise/capacity/capacity-planning-dialog';
import { EpsDialog } from '../enterprise/eps/eps-dialog';
import { PortfoliosDialog } from '../enterprise/portfolios/portfolios-dialog';
import { OfProject } from '../panes/of-project';
import { closeP6Dialog, type P6DialogId, p6UiStore } from '../state/p6-ui-store';
import { projectStore } from '../state/project-store';
import { dialogStore, hasOpenDialog } from '../ui/dialogs/dialog';
import { AssignActivityCodesDialog } from './activities/assign-activity-codes-dialog';
import { AssignPredecessorsDialog, AssignSuccessorsDialog } from './activities/assign-relationships-dialog';
import { AssignResourcesDialog } from './activities/assign-resources-dialog';
import { AssignRolesDialog } from './activities/assign-roles-dialog';
import { RenumberActivityIdsDialog } from './activities/renumber-activity-ids-dialog';
import { BucketPlanningDialog } from './assignments/bucket-planning-dialog';
import { TopDownEstimationDialog } from './assignments/top-down-estimation-dialog';
import { BarChartOptionsDialog } from './bars/bar-chart-options-dialog';
import { MaintainBaselinesDialog } from './baselines/maintain-baselines-dialog';
import { BudgetsDialog } from './budgets/budgets-dialog';
import { CalendarsDialog } from './calendars/calendars-dialog';
import { ClaimDiggerDialog } from './claims/claim-digger-dialog';
import { ActivityCodesDialog } from './codes/activity-codes-dialog';
import { ProjectCodesDialog } from './codes/project-codes-dialog';
import { ResourceCodesDialog } from './codes/resource-codes-dialog';
import { CostAccountsDialog } from './costs/cost-accounts-dialog';
import { ExpenseCategoriesDialog } from './costs/expense-categories-dialog';
import { DocumentWindow } from './documents/document-window';
import { FiltersDialog } from './filters/filters-dialog';
import { GlobalChangeDialog } from './global-change/global-change-dialog';
import { GroupAndSortDialog } from './grouping/group-and-sort-dialog';
import { ColumnsDialog } from './layouts/columns-dialog';
import { OpenLayoutDialog } from './layouts/open-layout-dialog';
import { TimescaleDialog } from './layouts/timescale-dialog';
import { NetworkBoxTemplateDialog } from './network/network-box-template-dialog';
import { ObsDialog } from './organisation/obs-dialog';
import { FinancialPeriodCalendarDialog } from './periods/financial-period-calendar-dialog';
import { StorePeriodPerformanceDialog } from './periods/store-period-performance-dialog';
import { UserPreferencesDialog } from './preferences/user-preferences-dialog';
import { PageSetupDialog } from './printing/page-setup-dialog';
import { ProjectDetailsDialog } from './project/project-details-dialog';
import { PublishWebSiteDialog } from './publishing/publish-web-site-dialog';
import { RegisterDetailDialog } from './registers/register-detail-dialog';
import { RiskScoringMatrixDialog } from './registers/risk-scoring-matrix-dialog';
import { ResourceCurvesDialog } from './resources/resource-curves-dialog';
import { ResourceRatesDialog } from './resources/resource-rates-dialog';
import { ResourceShiftsDialog } from './resources/resource-shifts-dialog';
import { RolesDialog } from './resources/roles-dialog';
import { CheckScheduleDialog } from './scheduling/check-schedule-dialog';
import { LevelResourcesDialog } from './scheduling/level-resources-dialog';
import { ScheduleDialog } from './scheduling/schedule-dialog';
import { ScheduleLogDialog } from './scheduling/schedule-log-dialog';
import { ScheduleOptionsDialog } from './scheduling/schedule-options-dialog';
import { UpdateProgressDialog } from './scheduling/update-progress-dialog';
import { ExcelImportDialog } from './sheets/excel-import-dialog';
import { SpellingDialog } from './spelling/spelling-dialog';
import { UserDefinedFieldsDialog } from './user-fields/user-defined-fields-dialog';
import { NewActivityWizard } from './wizards/new-activity-wizard';
import { NewResourceWizard } from './wizards/new-resource-wizard';

/**
 * The type asks for an entry for each P6DialogId, so a new id does not compile until it has a
 * dialog here. The elements are made once, when the module loads, but a component mounts only when
 * the host returns its element. As the elements stay the same objects, React can skip a dialog
 * when just the host renders again. A view that takes the schedule as a prop, such as
 * CostAccountsDialog, goes through OfProject; one drawn directly gets no props and has to find its
 * data itself, as ProjectCodesDialog does with the project store.
 */
const dialogs: Record<P6DialogId, ReactElement> = {
  // The layout
  columns: <ColumnsDialog />,
  filters: <FiltersDialog />,
  groupSort: <GroupAndSortDialog />,
  bars: <BarChartOptionsDialog />,
  timescale: <TimescaleDialog />,
  layouts: <OpenLayoutDialog />,
  pageSetup: <PageSetupDialog />,
  netBox: <NetworkBoxTemplateDialog />,
  // The project
  scheduleRun: <OfProject view={ScheduleDialog} />,
  scheduleOptions: <OfProject view={ScheduleOptionsDialog} />,
  scheduleLog: <OfProject view={ScheduleLogDialog} />,
  level: <OfProject view={LevelResourcesDialog} />,
  documentDetail: <OfProject view={DocumentWindow} />,
  spelling: <OfProject view={SpellingDialog} />,
  claimDigger: <OfProject view={ClaimDiggerDialog} />,
  publishSite: <OfProject view={PublishWebSiteDialog} />,
  excelImport: <OfProject view={ExcelImportDialog} />,
  projectInfo: <OfProject view={ProjectDetailsDialog} />,
  baselines: <OfProject view={MaintainBaselinesDialog} />,
  checkSchedule: <OfProject view={CheckScheduleDialog} />,
  updateProgress: <OfProject view={UpdateProgressDialog} />,
  globalChange: <OfProject view={GlobalChangeDialog} />,
  // Money, periods and what threatens the project
  budgets: <OfProject view={BudgetsDialog} />,
  topDown: <OfProject view={TopDownEstimationDialog} />,
  buckets: <OfProject view={BucketPlanningDialog} />,
  periods: <OfProject view={StorePeriodPerformanceDialog} />,
  financialPeriods: <OfProject view={FinancialPeriodCalendarDialog} />,
  riskMatrix: <OfProject view={RiskScoringMatrixDialog} />,
  registerDetail: <RegisterDetailDialog />,
  // Activities
  activityWizard: <OfProject view={NewActivityWizard} />,
  renumber: <OfProject view={RenumberActivityIdsDialog} />,
  assignPred: <OfProject view={AssignPredecessorsDialog} />,
  assignSucc: <OfProject view={AssignSuccessorsDialog} />,
  assignRes: <OfProject view={AssignResourcesDialog} />,
  assignRole: <OfProject view={AssignRolesDialog} />,
  assignCode: <OfProject view={AssignActivityCodesDialog} />,
  // What activities refer to
  calendars: <OfProject view={CalendarsDialog} />,
  activityCodes: <OfProject view={ActivityCodesDialog} />,
  projectCodes: <ProjectCodesDialog />,
  resourceCodes: <OfProject view={ResourceCodesDialog} />,
  udfs: <OfProject view={UserDefinedFieldsDialog} />,
  resourceWizard: <OfProject view={NewResourceWizard} />,
  roles: <OfProject view={RolesDialog} />,
  resourceRates: <OfProject view={ResourceRatesDialog} />,
  shifts: <OfProject view={ResourceShiftsDialog} />,
  curves: <OfProject view={ResourceCurvesDialog} />,
  costAccounts: <OfProject view={CostAccountsDialog} />,
  expenseCategories: <OfProject view={ExpenseCategoriesDialog} />,
  obs: <OfProject view={ObsDialog} />,
  // All projects
  eps: <EpsDialog />,
  portfolios: <PortfoliosDialog />,
  capacity: <CapacityPlanningDialog />,
  // The user
  preferences: <UserPreferencesDialog />,
};

/** Draws the one open dialog. One that draws nothing, as its project or its record has gone, is closed. */
export function P6DialogHost() {
  // Null when no dialog is wanted; the host then draws nothing and the effect below does nothing.
  // There is a single id, so opening a second dialog replaces the first.
  const id = p6UiStore.useValue(({ dialog }) => dialog);
  // Becomes part of the key of the drawn dialog. If it went from 3 to 4 under the budgets, the key
  // would change from "budgets 3" to "budgets 4", and React would drop the old dialog with its
  // state and mount a new one. Ordinary edits of the schedule must not change it, or half-filled
  // dialogs would be reset.
  const opened = projectStore.useValue((state) => state.opened);
  // Counts whatever is open in the dialog store, not this dialog in particular. Reduced to a
  // boolean, it changes only between none and some, so a question opened on top of a dialog does
  // not set off the effect.
  const isDrawn = dialogStore.useValue(({ open }) => open.length > 0);
  // Has to be an effect, as the dialog must have had its chance to be drawn before its absence
  // means anything. On opening, the value from the render is still false, and the direct question
  // to the store keeps the new dialog from being closed at once. When a dialog later draws
  // nothing, the value turns false, the effect runs again, finds the store empty and clears the
  // id. Without that the id would stay set, and the dialog would come back by itself as soon as it
  // had something to draw.
  useEffect(() => {
    // A dialog that has just been drawn is in the store before this screen has heard of it.
    if (id !== null && !isDrawn && !hasOpenDialog()) closeP6Dialog();
  }, [id, isDrawn]);
  // A project may arrive under a dialog, which then starts afresh: it holds the dates and options of the one before.
  return id && <Fragment key={`${id} ${opened}`}>{dialogs[id]}</Fragment>;
}
