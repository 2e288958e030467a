import { useId, useState } from 'react';
import { counted, wholePercent } from '../../basics/texts';
import { baselineChoices } from '../../core/reports/setup/baseline-choices';
import { type ReadinessCheck, readinessChecks } from '../../core/reports/setup/readiness';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { useWords } from '../../state/terms';
import { type Choice, Select } from '../../ui/controls/choices';
import './readiness-bar.css';
import { Advice, ReadinessList } from './readiness-list';

interface ReadinessBarProps {
  /** As it is without the dashboard's baseline, whose dates would count as those of the assigned one. */
  project: Schedule;
  baselineId: string | null;
  onBaseline: (baselineId: string | null) => void;
}

/** Says what a dashboard compares with, and whether its project is ready for that. */
export function ReadinessBar({ project, baselineId, onBaseline }: ReadinessBarProps) {
  const [isOpen, setOpen] = useState(false);
  const list = useId();
  const words = useWords();
  const checks = readinessChecks(project, { baselineId, words });
  const { state, summary } = readinessOf(checks);
  const baselines = baselineChoices(project).map(
    ({ id, name, coverage }): Choice<string> => [
      id ?? '',
      `${name} (${wholePercent(coverage)} of ${words.activities})`,
    ],
  );
  // A baseline of another project counts as the assigned one.
  const chosen = baselines.some(([id]) => id === baselineId) ? baselineId! : '';
  return (
    <section className="readiness" data-state={state} aria-label="Readiness">
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the control is the select */}
      <label>
        Baseline <Select value={chosen} options={baselines} onChange={(id) => onBaseline(id || null)} />
      </label>
      <button
        type="button"
        className="link"
        aria-expanded={isOpen}
        aria-controls={isOpen ? list : undefined}
        onClick={() => setOpen(!isOpen)}
      >
        {summary}
      </button>
      <Outdated project={project} />
      {isOpen && <ReadinessList id={list} checks={checks} project={project} />}
    </section>
  );
}

/** Says that the dates on the cards are not those that the plan has led to since. */
function Outdated({ project }: { project: Schedule }) {
  const isOutdated = projectStore.useValue(({ schedule, scheduleDirty }) => schedule === project && scheduleDirty);
  return (
    isOutdated && (
      <p className="outdated">
        The schedule has been edited, so these dates may be wrong. <Advice check="scheduled" project={project} />
      </p>
    )
  );
}

/** The state that colours the bar, and what it says. */
function readinessOf(checks: readonly ReadinessCheck[]): { state: 'bad' | 'warn' | 'ok'; summary: string } {
  const failed = checks.filter(({ ok }) => !ok);
  const required = failed.filter(({ level }) => level === 'required').length;
  if (required > 0) return { state: 'bad', summary: `${counted(required, 'prerequisite')} missing` };
  if (failed.length > 0) return { state: 'warn', summary: `Ready, ${counted(failed.length, 'warning')}` };
  return { state: 'ok', summary: 'Ready: all prerequisites met' };
}
