/*
 * Runs the dialog that sets up a new dashboard or changes the project and baseline of an existing
 * one. DashboardWizard holds the answers as state; the chosen project gives the schedule, and from
 * that the baseline choices and the checks are derived again at each render. The steps are handed
 * these values and the setters, so an answer outlasts the page it was given on. WizardDialog knows
 * only titles and contents, turns the pages and calls onFinish on the last one. Only then do the
 * answers leave through onDone.
 */
import { X } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { nameFromTemplate } from '../../core/reports/dashboard/templates';
import { baselineChoices } from '../../core/reports/setup/baseline-choices';
import { readinessChecks, readinessMet } from '../../core/reports/setup/readiness';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { useStoredCopy } from '../../state/stored-copy';
import { useWords } from '../../state/terms';
import { classNames } from '../../ui/class-names';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { Answers } from '../../ui/dialogs/answers';
import { Dialog } from '../../ui/dialogs/dialog';
import { useWizardPage } from '../../ui/dialogs/use-wizard-page';
import { takeFreeFocus } from '../../ui/focus';
import { useSchedules } from '../data/use-schedules';
import type { WizardAnswer } from '../state/new-dashboard';
import { BaselineStep } from './baseline-step';
import { CheckStep } from './check-step';
import { ProjectStep } from './project-step';
import { TemplateStep } from './template-step';
import './dashboard-wizard.css';

interface DashboardWizardProps {
  /** The one to set up; null for a new one. */
  dashboard: Dashboard | null;
  /** Begins with the choice of the baseline. */
  asksForBaseline: boolean;
  projects: readonly ProjectListEntry[];
  ownTemplates: readonly Dashboard[];
  onDone: (answer: WizardAnswer) => void;
  onClose: () => void;
}

/** Asks what a dashboard shows and compares with, and says what its project still lacks. */
export function DashboardWizard(props: DashboardWizardProps) {
  const { dashboard, asksForBaseline, projects, ownTemplates, onDone, onClose } = props;
  const openId = useStoredCopy()?.id ?? null;
  // A dashboard that follows the open project has null here, and keeps it. Written with "??" it
  // would be tied to the id of the project that happens to be open now.
  const [projectId, setProjectId] = useState(dashboard ? dashboard.projectId : openId);
  const [wantedBaseline, setBaselineId] = useState(dashboard?.baselineId ?? null);
  // The template and the name matter for a new dashboard only; finish leaves both out for an
  // existing one.
  const [template, setTemplate] = useState('status');
  const [name, setName] = useState('');
  const schedule = useSchedules([projectId]).scheduleOf(projectId);

  // What has opened it may be gone, as the link on a card that lacked a baseline.
  useEffect(() => () => takeFreeFocus(document.querySelector<HTMLElement>('.dash-bar .primary')), []);
  const words = useWords();
  const choices = schedule ? baselineChoices(schedule) : [];
  // One that has been deleted counts as the assigned one.
  const isGone = schedule && !choices.some(({ id }) => id === wantedBaseline);
  // While the schedule is still being read, isGone is undefined and the wanted id stays. The state
  // itself is not reset either, so the choice is judged afresh once the schedule is there.
  const baselineId = isGone ? null : wantedBaseline;
  const checks = schedule ? readinessChecks(schedule, { baselineId, words }) : [];
  // Without a schedule the project is not ready, whatever readinessMet makes of an empty list.
  const isReady = !!schedule && readinessMet(checks);

  const chooseProject = (id: string | null) => {
    setProjectId(id);
    // Stored baselines belong to one project.
    setBaselineId(null);
  };
  // Does not wait for the project: a schedule that is still being read goes out as null. A name of
  // blanks only is trimmed to an empty text, which "||" replaces by the name made from the
  // template, where "??" would keep it.
  const finish = () => {
    const setup = { projectId, baselineId, schedule: schedule ?? null };
    if (dashboard) onDone({ ...setup, name: dashboard.name });
    else onDone({ ...setup, template, name: name.trim() || nameFromTemplate(template, ownTemplates) });
  };

  // The baseline has to stay at index 1, because asksForBaseline opens the dialog there.
  const steps: [title: string, content: ReactNode][] = [
    [
      'Project',
      <ProjectStep
        key="project"
        projectId={projectId}
        projects={projects}
        schedule={schedule}
        onChoose={chooseProject}
      />,
    ],
    [
      'Baseline',
      <BaselineStep
        key="baseline"
        baselineId={baselineId}
        choices={choices}
        schedule={schedule}
        onChoose={setBaselineId}
      />,
    ],
    ['Check', <CheckStep key="check" schedule={schedule} checks={checks} isReady={isReady} />],
  ];
  // Put in at index 2, the order becomes Project, Baseline, Template, Check. The baseline keeps
  // its place, and the check stays last, next to the button that finishes.
  if (!dashboard) {
    const templates = { name, onName: setName, template, onTemplate: setTemplate, ownTemplates };
    steps.splice(2, 0, ['Template', <TemplateStep key="template" {...templates} />]);
  }
  // Failed checks do not block a new dashboard, they only change the words on the button.
  const finishLabel = dashboard ? 'Apply' : isReady ? 'Create dashboard' : 'Create anyway';
  return (
    <WizardDialog
      first={asksForBaseline ? 1 : 0}
      title={`Dashboard setup – ${dashboard?.name ?? 'New dashboard'}`}
      steps={steps}
      finishLabel={finishLabel}
      onFinish={finish}
      onClose={onClose}
    />
  );
}

interface WizardDialogProps {
  /** The place of the step that it begins with. */
  first: number;
  title: string;
  /**
   * The titles are also the keys of the list of steps, so no two may be the same.
   */
  steps: readonly (readonly [title: string, content: ReactNode])[];
  finishLabel: string;
  onFinish: () => void;
  onClose: () => void;
}

function WizardDialog({ first, title, steps, finishLabel, onFinish, onClose }: WizardDialogProps) {
  // The list of steps can turn to any page directly, so no step may count on an earlier one having
  // been seen.
  const { place, page, turnTo } = useWizardPage(first);
  const isLast = place === steps.length - 1;
  return (
    <Dialog title="Dashboard wizard" width={760} className="titled-dialog dashboard-wizard" onClose={onClose}>
      <header>
        <h2 title={title}>{title}</h2>
        <IconButton icon={X} title="Close" onClick={onClose} />
      </header>
      <ol className="painted" aria-label="Steps">
        {steps.map(([step], index) => (
          <li key={step}>
            <button
              type="button"
              className={classNames('link', index === place && 'on', index < place && 'done')}
              aria-current={index === place ? 'step' : undefined}
              onClick={() => turnTo(index)}
            >
              {index + 1}. {step}
            </button>
          </li>
        ))}
      </ol>
      <section ref={page} data-dialog-body>
        {steps[place][1]}
      </section>
      <footer className="dialog-buttons">
        <Answers
          ok={
            <>
              <button type="button" className="tb framed" disabled={place === 0} onClick={() => turnTo(place - 1)}>
                Back
              </button>
              <button
                // Another one, so that a double click on "Next" does not finish.
                key={isLast ? 'finish' : 'next'}
                type="button"
                className="tb primary"
                data-default
                onClick={({ detail }) => {
                  // "detail" counts the clicks in a row. The second half of a double click on
                  // "Next" lands on the finish button with 2 and is ignored, while a single click
                  // has 1 and the keyboard 0, which both finish.
                  if (!isLast) turnTo(place + 1);
                  else if (detail < 2) onFinish();
                }}
              >
                {isLast ? finishLabel : 'Next'}
              </button>
            </>
          }
          cancel={<ToolButton label="Cancel" onClick={onClose} />}
        />
      </footer>
    </Dialog>
  );
}
