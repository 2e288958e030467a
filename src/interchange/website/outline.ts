import { remembered } from '../../basics/remembered';
import type { Activity } from '../../core/schedule/activity';
import { byId, wbsPaths } from '../../core/schedule/lookups';
import { buildOutlineRows } from '../../core/schedule/outline';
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
  const project: OutlineElement = { id: null, label: projectName, depth: 0, acts: [] };
  const elements = [project];
  for (const row of buildOutlineRows({ ...schedule, activities }, 'current')) {
    if (row.kind === 'activity') elements.at(-1)!.acts.push(row.activity);
    else {
      const label = `${paths.get(row.id)} ${nodes.get(row.id)!.name}`;
      elements.push({ id: row.id, label, depth: row.depth, acts: [] });
    }
  }
  return project.acts.length > 0 ? elements : elements.slice(1);
});
