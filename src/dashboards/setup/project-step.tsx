/*
 * Draws the wizard step that picks a project and sums up its schedule, or says why there is none.
 * The select only knows texts, so null, which stands for the open project, goes in as an empty one
 * and is turned back into null before onChoose gets it.
 */
import { counted } from '../../basics/texts';
import { reportDay } from '../../core/reports/texts';
import { projectTitle } from '../../core/schedule/project-title';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { projectStore } from '../../state/project-store';
import { useWords, type Words } from '../../state/terms';
import { Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { projectChoices } from './project-choices';

/** The schedule of a project; null when there is none, undefined while it is being read. */
export type LoadedSchedule = Schedule | null | undefined;

interface ProjectStepProps {
  /** Null for whichever project is open. */
  projectId: string | null;
  projects: readonly ProjectListEntry[];
  schedule: LoadedSchedule;
  onChoose: (projectId: string | null) => void;
}

export function ProjectStep({ projectId, projects, schedule, onChoose }: ProjectStepProps) {
  // Undefined when no project is open, and the option then goes without a code in brackets.
  const openCode = projectStore.useValue((state) => state.schedule?.projectCode);
  const words = useWords();
  const openProject = openCode === undefined ? 'The open project' : `The open project (${openCode})`;
  // The title of the loaded schedule names a chosen project that the list lacks. Without a
  // schedule it has to be undefined and not null, as only undefined lets projectChoices fall back
  // to its own words.
  const options = projectChoices(projects, openProject, projectId, schedule ? projectTitle(schedule) : undefined);
  return (
    <>
      <p>Which project should the widgets show? Widgets can still point at other projects later.</p>
      <Field label="Project">
        <Select value={projectId ?? ''} options={options} onChange={(id) => onChoose(id || null)} />
      </Field>
      {schedule ? <p className="muted">{summaryOf(schedule, words)}</p> : <NoSchedule schedule={schedule} />}
    </>
  );
}

/** Says why there is no schedule to go by. */
export function NoSchedule({ schedule }: { schedule: null | undefined }) {
  return <p className="muted">{schedule === undefined ? 'Loading the project…' : 'No project loaded.'}</p>;
}

/**
 * A schedule without a list of baselines counts as one that has stored none.
 */
function summaryOf(schedule: Schedule, words: Words): string {
  const { activities, dataDate, baselines = [] } = schedule;
  const size = counted(activities.length, words.activity);
  const stored = counted(baselines.length, 'stored baseline');
  return `${projectTitle(schedule)}: ${size}, ${words.dataDate} ${reportDay(dataDate)}, ${stored}.`;
}
