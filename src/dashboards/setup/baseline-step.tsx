/*
 * Draws the wizard step in which the user picks the baseline that a dashboard compares with. The
 * choices and the chosen id come in as props and a pick goes out through onChoose, so no answer is
 * kept here. Each choice gets a hint and a badge, both worked out from its coverage and isPlanned.
 * When the schedule shown is also the open one and has no baseline yet, a command button offers to
 * set the first.
 */
import { useId } from 'react';
import { wholePercent, withCapital } from '../../basics/texts';
import type { Command } from '../../commands/command';
import { setBaseline } from '../../commands/set-baseline';
import { type BaselineChoice, isUsable, isWhole } from '../../core/reports/setup/baseline-choices';
import { reportDay } from '../../core/reports/texts';
import { CommandButton } from '../../panes/command-button';
import { useShownLayout } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useWords, type Words } from '../../state/terms';
import { keepingFocus } from '../../ui/focus';
import { ChoiceLine } from './choice-line';
import type { LoadedSchedule } from './project-step';
import { baselineStores } from './readiness-fixes';

interface BaselineStepProps {
  baselineId: string | null;
  /**
   * Empty as long as there is no schedule. Otherwise the first one is taken as the assigned
   * baseline.
   */
  choices: readonly BaselineChoice[];
  schedule: LoadedSchedule;
  onChoose: (baselineId: string | null) => void;
}

export function BaselineStep({ baselineId, choices, schedule, onChoose }: BaselineStepProps) {
  const group = useId();
  const layout = useShownLayout();
  const words = useWords();
  // Only the very object in the store counts as open. Without the leading "schedule &&" two
  // missing schedules would be equal, and hasBaseline would then read the coverage of a choice
  // that does not exist.
  const isOpen = projectStore.useValue((state) => schedule && state.schedule === schedule);
  return (
    <>
      <p>
        KPIs such as SPI, finish variance, planned % and the S-curve plan line compare against this baseline. Pick the
        one your report is measured against (e.g. the approved baseline or the latest re-baseline).
      </p>
      <div className="choice-lines" role="radiogroup" aria-label="Baseline">
        {choices.map((choice) => (
          <ChoiceLine
            key={choice.id}
            group={group}
            name={choice.name}
            hint={hintOf(choice, words)}
            checked={choice.id === baselineId}
            onChoose={() => onChoose(choice.id)}
          >
            <Coverage choice={choice} />
          </ChoiceLine>
        ))}
        {choices.length === 0 && (
          <p className="muted">{schedule === undefined ? 'Loading the project…' : 'Load a project first.'}</p>
        )}
      </div>
      {isOpen && !hasBaseline(choices[0]) && (
        <div className="inline">
          <span>The project has no baseline yet. Its plan as it is now can become it:</span>
          <CommandButton command={setFirstBaseline} title="Keep the dates of the plan to compare with" look="framed">
            {setBaseline.label}
          </CommandButton>
        </div>
      )}
      <p className="muted">Store more baselines in the schedule {baselineStores[layout]}; they all appear here.</p>
    </>
  );
}

/** The button goes with the lack of a baseline, and the focus on to the next. */
const setFirstBaseline: Command = {
  ...setBaseline,
  // What setBaseline gives back leaves the callback through "done", so keepingFocus has to call it
  // before it returns.
  run: () => {
    let done: ReturnType<Command['run']> | undefined;
    keepingFocus(() => {
      done = setBaseline.run();
    });
    return done;
  },
};

/**
 * Coverage alone is not enough: a choice marked isPlanned counts as no baseline however much it
 * covers.
 */
function hasBaseline(assigned: BaselineChoice): boolean {
  return assigned.coverage > 0 && !assigned.isPlanned;
}

function hintOf({ dataDate, coverage, isPlanned }: BaselineChoice, words: Words): string {
  const taken = dataDate === null ? '' : `${withCapital(words.dataDate)} ${reportDay(dataDate)} · `;
  return `${taken}${wholePercent(coverage)} of ${words.activities} have ${isPlanned ? 'them' : 'baseline dates'}`;
}

/**
 * The order matters. A usable choice marked isPlanned must be caught first, or a whole one would
 * be called "Usable". One that is not usable falls through and is graded like the rest, as "Empty"
 * when its coverage is 0.
 */
function Coverage({ choice }: { choice: BaselineChoice }) {
  if (choice.isPlanned && isUsable(choice)) return <span className="badge warn">No baseline</span>;
  if (isWhole(choice)) return <span className="badge ok">Usable</span>;
  return choice.coverage > 0 ? <span className="badge warn">Partial</span> : <span className="badge bad">Empty</span>;
}
