import { Mail, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { messageOf } from '../../basics/errors';
import { maySaveFirst } from '../../commands/files/save-first';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { newReportSchedule, type ReportRun, type ReportSchedule } from '../../core/reports/report-schedule';
import { configStore } from '../../state/config-store';
import { useStoredCopy } from '../../state/stored-copy';
import { mayOnlyRead } from '../../storage/administration';
import type { StorageBackend } from '../../storage/backend';
import { AddButton } from '../../ui/controls/add-button';
import { EmptyList } from '../../ui/controls/empty-list';
import { IconButton } from '../../ui/controls/icon-button';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { keepingFocus } from '../../ui/focus';
import { ActionMessage, useAction } from '../../ui/use-action';
import type { DashboardData } from '../data/use-dashboard-data';
import { projectLabel } from '../setup/project-choices';
import { projectsOf } from '../state/looks';
import { reportsStore } from '../state/reports-store';
import { changesOf } from '../state/saved-changes';
import '../inspector/inspector.css';
import './email-reports.css';
import { ScheduleCard } from './schedule-card';
import { ScheduleForm } from './schedule-form';

interface EmailReportsPanelProps {
  /** As it is stored, which is what goes out. */
  dashboard: Dashboard;
  /** What the page shows of it. */
  shown: DashboardData;
  onClose: () => void;
}

/** Stands beside a dashboard that is read: the schedules by which it goes out by e-mail. */
export function EmailReportsPanel({ dashboard, shown, onClose }: EmailReportsPanelProps) {
  const backend = configStore.useValue((state) => state.backend);
  return (
    <aside className="inspector wide" aria-label="Email reports">
      <header className="inspector-head">
        <Mail size={16} strokeWidth={1.8} aria-hidden />
        <b>Email reports</b>
        <IconButton icon={X} title="Close" onClick={onClose} />
      </header>
      <div className="inspector-body">
        {backend.caps.email ? (
          // A form that is open for one dashboard must not be saved for another.
          <Schedules key={`${backend.place} ${dashboard.id}`} dashboard={dashboard} shown={shown} backend={backend} />
        ) : (
          <p className="muted">
            Scheduled emails need the Vantrel desktop app or a Vantrel Server. You can still Print / PDF and export
            Excel by hand.
          </p>
        )}
      </div>
    </aside>
  );
}

type SchedulesProps = Omit<EmailReportsPanelProps, 'onClose'> & { backend: StorageBackend };

function Schedules({ dashboard, shown, backend }: SchedulesProps) {
  const { schedules, runs, refresh } = useEmailSchedules(backend, dashboard.id);
  const [edited, setEdited] = useState<ReportSchedule | null>(null);
  // A report takes its time, in which other things can be done.
  const sending = useAction();
  const action = useAction();
  const projects = reportsStore.useValue((state) => state.projects);
  const openId = useStoredCopy()?.id ?? null;
  const isReadOnly = mayOnlyRead(backend);
  /** Earlier builds left it to the dashboard. A server has asked that once; a desktop host does so each time. */
  const projectOf = ({ projectId }: ReportSchedule) =>
    projectId ?? (backend.caps.alwaysOn ? null : dashboard.projectId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: listed at the start, and again by what changes them
  useEffect(() => void action.run(refresh), [backend]);

  const begin = (work: () => Promise<unknown>) => {
    if (!sending.busy) sending.forget();
    void action.run(work);
  };
  const edit = (schedule: ReportSchedule | null) => begin(async () => keepingFocus(() => setEdited(schedule)));
  const editNew = () => {
    const projectId = shown.dashboard.projectId ?? openId;
    // Of a project that has been deleted, nothing could be sent. The list may still be on its way.
    const isGone = projects.length > 0 && !projects.some(({ id }) => id === projectId);
    edit({ ...newSchedule(dashboard.id), projectId: isGone ? null : projectId });
  };
  /** Closes the form of a schedule. Another one may have been opened meanwhile. */
  const close = (id: string) => keepingFocus(() => setEdited((open) => (open?.id === id ? null : open)));
  const save = (schedule: () => ReportSchedule) =>
    begin(async () => {
      const { id } = await backend.saveSchedule(schedule());
      close(id);
      await refresh();
      return 'Saved.';
    });
  const remove = async ({ id, name }: ReportSchedule) => {
    if (!(await askBeforeLoss(`Delete the email schedule "${name}"?`))) return;
    begin(async () => {
      await backend.deleteSchedule(id);
      close(id);
      await refresh();
    });
  };
  const send = (schedule: ReportSchedule) => {
    const { id } = schedule;
    action.forget();
    void sending.run(async ({ say }) => {
      if (!(await maySend(backend, { ...dashboard, projectId: projectOf(schedule) }))) return;
      say('Sending…');
      try {
        const { status, message } = await backend.runScheduleNow(id);
        if (status !== 'sent') throw new Error(`Failed: ${message}`);
        return message;
      } finally {
        // What has come of the report matters more than a list that cannot be read.
        await refresh().catch(() => {});
      }
    });
  };

  return (
    <>
      <p className="muted">
        {backend.caps.alwaysOn
          ? 'Sent by the server on schedule.'
          : 'Sent by this app while it is open; missed sends go out the next time you start Vantrel.'}{' '}
        Set up the mail server in Settings → Email.
      </p>
      {isReadOnly && <p className="muted">Planners and administrators decide to whom this dashboard is sent.</p>}
      {schedules.length === 0 && !edited && !action.busy && !action.failed && !isReadOnly && (
        <EmptyList of="email schedules">
          A schedule sends this dashboard by itself, such as each Monday morning.
        </EmptyList>
      )}
      {schedules.map((schedule) => {
        const projectId = projectOf(schedule);
        return (
          <ScheduleCard
            key={schedule.id}
            schedule={schedule}
            project={projectId && projectLabel(projects, projectId)}
            lastRun={runs.find(({ scheduleId }) => scheduleId === schedule.id)}
            isReadOnly={isReadOnly}
            onEdit={() => edit({ ...schedule, projectId: schedule.projectId ?? dashboard.projectId })}
            onSend={sending.busy ? undefined : () => send(schedule)}
            onDelete={() => void remove(schedule)}
          />
        );
      })}
      {edited && (
        <ScheduleForm
          key={edited.id}
          dashboard={dashboard}
          shown={shown}
          schedule={edited}
          isBusy={action.busy}
          onSave={save}
          onCancel={() => edit(null)}
        />
      )}
      {!edited && !isReadOnly && <AddButton label="New email schedule" onClick={editNew} />}
      <ActionMessage action={sending} />
      <ActionMessage action={action} />
    </>
  );
}

/** Has what a report is made of stored, so that it arrives as the screen shows it. False when the user calls it off. */
async function maySend(backend: StorageBackend, dashboard: Dashboard): Promise<boolean> {
  const { id, widgets } = dashboard;
  const changes = changesOf(backend);
  await changes.flush();
  if (changes.unsaved().has(id)) throw new Error('Not sent: the changes to this dashboard could not be saved.');
  const showsAll = widgets.some(({ kind }) => kind === 'portfolio');
  const projectIds = projectsOf(dashboard).flatMap((one) => one ?? []);
  try {
    return await maySaveFirst(showsAll ? 'all' : projectIds, 'The report');
  } catch (error) {
    throw new Error(`Not sent: ${messageOf(error)}`);
  }
}

function newSchedule(dashboardId: string): ReportSchedule {
  return { ...newReportSchedule(dashboardId), utcOffsetMinutes: -new Date().getTimezoneOffset() };
}

/** The schedules of a dashboard, and all runs that are remembered. */
function useEmailSchedules(backend: StorageBackend, dashboardId: string) {
  const [listed, setListed] = useState<{ schedules: ReportSchedule[]; runs: ReportRun[] }>({ schedules: [], runs: [] });
  const latest = useRef(0);
  const refresh = async () => {
    const number = ++latest.current;
    const [all, runs] = await Promise.all([backend.listSchedules(), backend.listRuns().catch(() => [])]);
    const schedules = all.filter((schedule) => schedule.dashboardId === dashboardId);
    if (number === latest.current) keepingFocus(() => setListed({ schedules, runs }));
  };
  return { ...listed, refresh };
}
