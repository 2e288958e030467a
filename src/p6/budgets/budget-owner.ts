import { isMultiProject } from '../../core/merged-projects/members';
import { byId, wbsTree } from '../../core/schedule/lookups';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { wbsChoices } from '../../panes/wbs-choices';
import type { Choice } from '../../ui/controls/choices';

/** What a budget belongs to: a WBS element, or with null for its id the whole project. */
interface BudgetOwner {
  id: string | null;
  code: string;
  /** How texts name it. */
  label: string;
}

/** What the pages of the dialog are about. */
export interface BudgetPageProps {
  schedule: Schedule;
  owner: BudgetOwner;
}

/**
 * The owner with an id; the project when there is no such element any more. Several that are open as one have no budget
 * together: then it is the first of them.
 */
export function budgetOwner(schedule: Schedule, wbsId: string | null): BudgetOwner {
  const { wbs, projectCode } = schedule;
  const element = byId(wbs).get(wbsId ?? '') ?? (isMultiProject(schedule) ? wbsTree(wbs).topDown[0] : undefined);
  if (!element) return { id: null, code: projectCode, label: `${projectCode} (project)` };
  const { id, code, name } = element;
  return { id, code, label: `${code} ${name}` };
}

const mostOffered = 3000;

/** The project, unless there are several, and the first WBS elements to choose from, and always the one that is shown. */
export function ownerChoices(
  wbs: readonly WbsNode[],
  projectCode: string | null,
  shownId: string | null,
): readonly Choice<string>[] {
  const isOffered = ([id]: Choice<string>, place: number) => place < mostOffered || id === shownId;
  const elements = wbsChoices(wbs).filter(isOffered);
  return projectCode === null ? elements : [['', `${projectCode} (whole project)`], ...elements];
}
