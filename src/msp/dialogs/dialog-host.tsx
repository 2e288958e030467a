/*
 * Turns the dialog key held in `mspUiStore` into a mounted component. The commands write that key;
 * this host reads it, looks the component up in a table and gives it no props, so a dialog fetches
 * what it needs from the stores. It also guards the dialogs: without a project, nothing is drawn
 * unless `needsNoProject` lets the key through.
 */
import type { ComponentType } from 'react';
import { type MspDialogKey, mspUiStore, needsNoProject } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { MspAssignResourcesDialog } from '../resources/assign-resources-dialog';
import { MspLevelingDialog } from '../resources/leveling-dialog';
import { MspResourceInformationDialog } from '../resources/resource-information-dialog';
import { ChangeWorkingTimeDialog } from '../working-time/change-working-time-dialog';
import { CustomFieldsDialog } from './custom-fields-dialog';
import { MspClearBaselineDialog, MspSetBaselineDialog } from './project/baseline-dialog';
import { MspMoveProjectDialog } from './project/move-project-dialog';
import { MspProjectInformationDialog } from './project/project-information-dialog';
import { MspProjectOptionsDialog } from './project/project-options-dialog';
import { MspProjectStatisticsDialog } from './project/project-statistics-dialog';
import { MspUpdateProjectDialog } from './project/update-project-dialog';
import { RecurringTaskDialog } from './recurring-task-dialog';
import { MspTaskInformationDialog } from './task-information/task-information-dialog';
import { BarStylesDialog } from './view/bar-styles-dialog';
import { MspDateRangeDialog } from './view/date-range-dialog';
import { FilterDefinitionDialog } from './view/filter-definition-dialog';
import { MspSortDialog } from './view/sort-dialog';
import { MspZoomDialog } from './view/zoom-dialog';

/**
 * Typed as a full `Record`, so a new `MspDialogKey` does not compile until it has a component
 * here. Some keys differ from the names of their components: `filter` leads to the date range,
 * `timescale` to the zoom.
 */
const dialogs: Record<MspDialogKey, ComponentType> = {
  taskInfo: MspTaskInformationDialog,
  projectInfo: MspProjectInformationDialog,
  statistics: MspProjectStatisticsDialog,
  workingTime: ChangeWorkingTimeDialog,
  setBaseline: MspSetBaselineDialog,
  clearBaseline: MspClearBaselineDialog,
  assignResources: MspAssignResourcesDialog,
  resourceInfo: MspResourceInformationDialog,
  options: MspProjectOptionsDialog,
  updateProject: MspUpdateProjectDialog,
  moveProject: MspMoveProjectDialog,
  levelOptions: MspLevelingDialog,
  timescale: MspZoomDialog,
  sort: MspSortDialog,
  filter: MspDateRangeDialog,
  recurring: RecurringTaskDialog,
  customFields: CustomFieldsDialog,
  filterEdit: FilterDefinitionDialog,
  barStyles: BarStylesDialog,
};

/** Draws the one open dialog. */
export function MspDialogHost() {
  const key = mspUiStore.useValue(({ dialog }) => dialog);
  // Goes into the React key below. When it changes, say from `sort 3` to `sort 4`, React discards
  // the mounted dialog with its state and mounts a new one.
  const opened = projectStore.useValue((state) => state.opened);
  // Reduced to a boolean, since the host needs to know only whether there is a project, not what
  // an edit changed in it.
  const hasProject = projectStore.useValue(({ schedule }) => schedule !== null);
  // With no dialog open the key is falsy and the lookup is skipped; the return below then yields
  // null.
  const OpenDialog = key && dialogs[key];
  // A project may arrive under a dialog, which then starts afresh: it holds the values of the one before.
  return OpenDialog && (hasProject || needsNoProject(key)) ? <OpenDialog key={`${key} ${opened}`} /> : null;
}
