import { remembered } from '../../basics/remembered';
import { treeRows } from '../../basics/tree';
import type { Activity } from '../../core/schedule/activity';
import { byId, wbsPaths, wbsTree } from '../../core/schedule/lookups';
import { activitiesUnder } from '../../core/schedule/outline';
import type { Schedule } from '../../core/schedule/schedule';

/** A WBS element with its own activities. */
export interface OutlineElement {
  /** Null for the project itself, under which activities without a WBS element stand. */
  id: string | null;
  label: string;
  depth: number;
  acts: Activity[];
}

/** The WBS elements from the top down, each with its activities by start. */
export const webSiteOutline = remembered((schedule: Schedule): readonly OutlineElement[] => {
  const { wbs, projectName } = schedule;
  const nodes = byId(wbs);
  const paths = wbsPaths(wbs);
  const activities = schedule.activities.map((activity) =>
    nodes.has(activity.wbsId ?? '') ? activity : { ...activity, wbsId: null },
  );
  const underNode = (id: string | null) => [...activitiesUnder({ ...schedule, activities }, id)];
  const project: OutlineElement = { id: null, label: projectName, depth: 0, acts: underNode(null) };
  const elements = treeRows(wbsTree(wbs)).map(({ node: { id, name }, depth }) => {
    return { id, label: `${paths.get(id)} ${name}`, depth, acts: underNode(id) };
  });
  return project.acts.length > 0 ? [project, ...elements] : elements;
});
