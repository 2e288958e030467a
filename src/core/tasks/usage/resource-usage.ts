/*
 * Builds one flat list in which each resource stands right before its assignments, with depth 0
 * and 1 telling the two levels apart. The assignments are measured first and the resource's total
 * is their sum, so both levels always agree.
 */
import { joined } from '../../../basics/lists';
import { sum } from '../../../basics/numbers';
import { nameOrCode } from '../../../basics/texts';
import { assignmentsOfResource, distinctResources } from '../../merged-projects/same-resource';
import { countedSchedule } from '../../schedule/counted';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { assignmentQuantity } from '../work/daily-loading';
import { hoursOfWork, type UsageRow } from './usage-rows';

/** Each resource with what it has to do, or what is used of it, and below it the same for each of its assignments. */
export function resourceUsageRows(project: Schedule): UsageRow[] {
  const schedule = countedSchedule(project);
  return joined(
    distinctResources(schedule).map((resource): UsageRow[] => {
      // Shared by the resource and its assignments, so the sum below adds amounts of one kind.
      const unit = resource.type === 'material' ? resource.unit : hoursOfWork;
      const own = assignmentsOfResource(schedule, resource.id);
      const parts = own.map((assignment): UsageRow => {
        // An assignment whose activity is not found keeps its row and counts in the total, with an
        // empty label.
        const label = findActivity(schedule.activities, assignment.activityId)?.name ?? '';
        return { kind: 'assignment', record: assignment, depth: 1, label, total: assignmentQuantity(assignment), unit };
      });
      const total = sum(parts.map((part) => part.total));
      return [{ kind: 'resource', record: resource, depth: 0, label: nameOrCode(resource), total, unit }, ...parts];
    }),
  );
}
