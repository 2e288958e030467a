/*
 * Lists the resources other than materials with an editable limit beside their peak use, capacity
 * and overloaded days. The figures come from one summary of the schedule, mapped by resource id,
 * and are worked out again when the schedule changes. A limit is committed straight from its
 * input, so the new schedule comes back as a prop and the figures follow.
 */
import { type ReactNode, useMemo } from 'react';
import { commitTyping } from '../../commands/commit-schedule';
import { maxUnitsAt } from '../../core/cost/rates';
import { withResourceLimit } from '../../core/edits/schedule-settings';
import { type ResourceOverload, summarizeOverloads } from '../../core/engine/overloads';
import { limitingRecord } from '../../core/engine/resource-days';
import { formatNumber } from '../../core/fields/display';
import { distinctResources } from '../../core/merged-projects/same-resource';
import { byId } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { UnitsInput } from '../../panes/units-input';
import { FieldGroup } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** What each resource can deliver, which is stored as it is typed, beside what is asked of it. */
export function ResourceLimits({ schedule }: { schedule: Schedule }) {
  // The summary covers the whole schedule, so it is made once per schedule and looked up by the
  // cells, not worked out for each of them.
  const overloads = useMemo(
    () => new Map(summarizeOverloads(schedule).map((overload) => [overload.resourceId, overload])),
    [schedule],
  );
  // The last argument contains the id, so edits of different resources can be told apart. A null
  // limit is what clearing the input sends.
  const setLimit = (id: string, limit: number | null) =>
    commitTyping((project) => withResourceLimit(project, id, limit), 'Resource limit', `Resource limit ${id}`);
  const shifts = byId(schedule.shifts ?? []);
  const figure = (head: string, cell: (overload: ResourceOverload) => ReactNode): GridColumn<Resource> => ({
    head,
    align: 'right',
    cell: ({ id }) => {
      const overload = overloads.get(id);
      // A resource without an entry in the summary gets an empty cell rather than zeros.
      return overload && cell(overload);
    },
  });
  const columns: GridColumn<Resource>[] = [
    {
      head: 'Resource',
      cell: ({ code, name }) => (
        <>
          {code} {name !== code && <span className="muted">{name}</span>}
        </>
      ),
    },
    {
      head: 'Max units / hour',
      align: 'right',
      cell: (listed) => {
        // The limit is read from and written to this record, which may be another than the listed
        // row; the figures beside it go by the id of the row.
        const resource = limitingRecord(schedule, listed);
        // A shift id that is not among the schedule's shifts counts as no shift, which leaves the
        // limit open to typing.
        const hasShift = shifts.has(resource.shiftId ?? '');
        // A limit that does not apply is left out, and the placeholder gives the reason. A
        // resource with a shift cannot be typed into, whereas one that is not levelled still can;
        // if both hold, the placeholder says 'not levelled'.
        const isShown = !hasShift && !resource.notLeveled;
        return (
          <UnitsInput
            title={`Max units / hour of ${resource.code}${hasShift ? ' follow its shift' : ''}`}
            placeholder={resource.notLeveled ? 'not levelled' : hasShift ? 'by its shift' : 'no limit'}
            disabled={hasShift}
            value={isShown ? (maxUnitsAt(resource, schedule.dataDate ?? 0) ?? null) : null}
            onChange={(limit) => setLimit(resource.id, limit)}
            onClear={() => setLimit(resource.id, null)}
          />
        );
      },
    },
    figure('Peak use / day', ({ peak }) => formatNumber(peak)),
    // It is that of the days on which something is asked for.
    figure('Capacity / day', ({ peak, capacity }) => peak > 0 && formatNumber(capacity)),
    figure('Overloaded days', ({ days }) => (days > 0 ? <b className="bad">{days}</b> : days)),
  ];
  return (
    <FieldGroup label="Resource limits">
      <div className="tall-heads">
        <Grid
          label="Resource limits"
          columns={columns}
          hasFigures
          rows={distinctResources(schedule).filter(({ type }) => type !== 'material')}
          keyOf={({ id }) => id}
          empty={noneYet('labour or equipment resources', 'Add them in the Resources window.')}
        />
      </div>
    </FieldGroup>
  );
}
