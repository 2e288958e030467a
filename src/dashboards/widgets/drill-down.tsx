import { type ReactNode, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import { roundTo } from '../../basics/numbers';
import { counted } from '../../basics/texts';
import { type DrillDownList, drillDownList, isDrillable } from '../../core/reports/lists/drill-down';
import { formatDay } from '../../core/reports/texts';
import type { Widget } from '../../core/reports/widget';
import type { Activity } from '../../core/schedule/activity';
import { hoursAsDays, projectHoursPerDay } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { TitledDialog } from '../../ui/dialogs/titled-dialog';
import './drill-down.css';
import { openActivityFromWidget } from './open-activity';

interface DrillDownProps {
  widget: Pick<Widget, 'metric' | 'days'>;
  schedule: Schedule;
  /** The figure. */
  children: ReactNode;
}

/** A figure that leads to the activities behind it, where there is a list of them. */
export function DrillDown({ widget: { metric, days }, schedule, children }: DrillDownProps) {
  const [isOpen, setOpen] = useState(false);
  if (metric === undefined || !isDrillable(metric)) return children;
  return (
    <>
      <button
        type="button"
        className="drill-down"
        title="Show the activities behind this figure"
        onClick={(event) => {
          // While the dashboard is customised, a click on the card selects it.
          event.stopPropagation();
          setOpen(true);
        }}
      >
        {children}
      </button>
      {isOpen && <ActivitiesBehind schedule={schedule} metric={metric} days={days} onClose={() => setOpen(false)} />}
    </>
  );
}

interface PanelProps {
  schedule: Schedule;
  metric: string;
  days: number | undefined;
  onClose: () => void;
}

function ActivitiesBehind({ schedule, metric, days, onClose }: PanelProps) {
  const list = useMemo(() => drillDownList(schedule, metric, { days }), [schedule, metric, days]);
  if (!list) return null;
  const count = counted(list.rows.length, 'activity', 'activities');
  // Outside the card, whose colours are those of the page's theme, and whose clicks select it.
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only keeps clicks from the card
    <div onClick={(event) => event.stopPropagation()}>
      <TitledDialog title={list.title} subtitle={`${count} · ${schedule.projectCode}`} width={940} onClose={onClose}>
        <div className="behind-figure" data-dialog-body>
          <Activities schedule={schedule} list={list} />
        </div>
      </TitledDialog>
    </div>,
    document.body,
  );
}

/** More would be no list to read. */
const mostListed = 500;

function Activities({ schedule, list: { title, rows } }: { schedule: Schedule; list: DrillDownList }) {
  const columns = useMemo(() => columnsFor(schedule), [schedule]);
  if (rows.length === 0) return <p className="muted">None. Nothing to follow up here.</p>;
  return (
    <>
      <Grid
        label={title}
        columns={columns}
        rows={rows.slice(0, mostListed)}
        keyOf={({ id }) => id}
        titleOf={() => 'Open in the schedule'}
        isLong
      />
      {rows.length > mostListed && <p className="muted">First {mostListed} shown.</p>}
    </>
  );
}

function columnsFor(schedule: Schedule): GridColumn<Activity>[] {
  const dayHours = projectHoursPerDay(schedule);
  return [
    {
      head: 'ID',
      width: 110,
      cell: ({ id, code }) => (
        <button type="button" className="link" onClick={() => openActivityFromWidget(schedule, id)}>
          <b>{code}</b>
        </button>
      ),
    },
    { head: 'Activity', cell: ({ name }) => name },
    { head: 'Start', width: 84, cell: ({ actualStart, start }) => formatDay(actualStart ?? start) },
    { head: 'Finish', width: 84, cell: ({ actualFinish, finish }) => formatDay(actualFinish ?? finish) },
    { head: 'BL finish', width: 84, cell: ({ baselineFinish }) => formatDay(baselineFinish) },
    {
      head: 'TF (d)',
      width: 60,
      align: 'right',
      cell: ({ totalFloatHours }) => {
        const days = hoursAsDays(totalFloatHours, dayHours, 0);
        return days !== null && days < 0 ? <span className="bad">{days}</span> : days;
      },
    },
    { head: '%', width: 48, align: 'right', cell: ({ percentComplete }) => roundTo(percentComplete, 0) },
  ];
}
