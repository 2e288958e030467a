/*
 * Shows the selected activity as a stack of sections under a command bar, and offers two functions
 * that lead the keyboard to its name. The schedule and the selected activity are read from the
 * project store, so a new selection redraws the editor without any props. The sections get the
 * schedule, the activity and its hours per day, and write their changes to the store themselves.
 * The functions at the end work on the rendered page, so the store's changes must have been drawn
 * before they look for the field.
 */
import { Fragment } from 'react';
import { flushSync } from 'react-dom';
import { addActivityAfterSelected } from '../../commands/activities/add-activity';
import { deleteActivity } from '../../commands/activities/delete-activity';
import { focusedActivity } from '../../commands/activities/selection';
import { runCommand } from '../../commands/command';
import { inactiveNote } from '../../core/schedule/counted';
import { dayHours } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import { useWords } from '../../state/terms';
import { classNames } from '../../ui/class-names';
import { focusToRetype } from '../../ui/focus';
import { CommandButton } from '../command-button';
import { CodeSection } from './code-section';
import './details.css';
import { DateSection, GeneralSection, StatusSection } from './general-sections';
import { NotebookSection } from './notebook-section';
import { RelationshipSection } from './relationship-section';
import { ResourceSection } from './resource-section';
import { StepSection } from './step-section';
import { UserFieldSection } from './user-field-section';

/**
 * These names only choose what is drawn; the order on the page is fixed in `ActivityEditor`,
 * whatever the order in `only`.
 */
export type DetailSection =
  'general' | 'status' | 'dates' | 'predecessors' | 'successors' | 'resources' | 'codes' | 'steps' | 'notebook' | 'udf';

interface ActivityEditorProps {
  /** Absent: all sections. */
  only?: readonly DetailSection[];
  /** Without its command bar. */
  bare?: boolean;
  /** Laid out for a wide, low pane. */
  isLow?: boolean;
}

/** Edits the selected activity field by field; every change is taken at once and can be undone. */
export function ActivityEditor({ only, bare, isLow }: ActivityEditorProps) {
  const schedule = projectStore.useValue((state) => state.schedule);
  const activity = projectStore.useValue(focusedActivity);
  // All hooks have to stay above the early returns below, since React needs the same hooks in the
  // same order on each render.
  const words = useWords();
  if (!schedule) return <p className="details muted">Load or create a schedule first.</p>;
  const className = classNames('details', isLow && 'low');
  // Without a command bar there would be nothing to show when no activity is selected, so a hint
  // takes its place. With the bar, the editor goes on and offers to add or pick one.
  if (bare && !activity) return <p className={classNames(className, 'muted')}>Select {words.anActivity}.</p>;
  // Stays falsy without an activity, which hides all the sections at once. The hours per day
  // depend on the activity as well as the schedule, so they are worked out here once for the
  // sections that convert days.
  const shown = activity && { schedule, activity, dayHours: dayHours(schedule, activity) };
  // An absent `only` lets each section through, but an empty list lets none through: `includes`
  // then gives false, which `??` keeps.
  const has = (section: DetailSection) => only?.includes(section) ?? true;
  return (
    <div className={className} tabIndex={-1}>
      {!bare && (
        <div className="details-bar">
          <button type="button" className="tb" title="Ins" onClick={addActivityToName}>
            + New {words.activity}
            {activity && ' after this'}
          </button>
          <CommandButton
            command={deleteActivity}
            title={`Delete the selected ${words.activity} and its ${words.relationship}s`}
          >
            Delete
          </CommandButton>
          {activity && (
            <span className="muted" title={inactiveNote(activity)}>
              {activity.code} · {activity.inactive ? 'inactive' : activity.status.replace('-', ' ')}
            </span>
          )}
          {!activity && schedule.activities.length > 0 && (
            <button type="button" className="link" onClick={() => projectStore.getState().setLeftTab('gantt')}>
              Pick {words.anActivity} in the Gantt
            </button>
          )}
        </div>
      )}
      {shown && (
        <div className="details-sections" data-live>
          {/* Its list of the whole WBS stays from one activity to the next; what is half typed in the others must not. */}
          {has('general') && <GeneralSection {...shown} />}
          <Fragment key={shown.activity.id}>
            {has('status') && <StatusSection {...shown} />}
            {has('dates') && <DateSection {...shown} />}
            {has('predecessors') && <RelationshipSection side="predecessors" {...shown} />}
            {has('successors') && <RelationshipSection side="successors" {...shown} />}
            {has('resources') && <ResourceSection {...shown} />}
            {has('codes') && <CodeSection {...shown} />}
            {has('steps') && <StepSection {...shown} />}
            {has('notebook') && <NotebookSection {...shown} />}
            {has('udf') && <UserFieldSection {...shown} />}
          </Fragment>
        </div>
      )}
    </div>
  );
}

/** Adds an activity, and leads to its name in the editor. */
export function addActivityToName(): void {
  // The new activity has to be on the page before `goToName` looks for its field; otherwise the
  // focus could land on the name of the activity selected before.
  flushSync(() => void runCommand(addActivityAfterSelected));
  goToName();
}

/** Leads to the name of the selected activity in the editor. */
export function goToName(): void {
  // Switching the tab may only now mount the editor, so the render is forced before the query. The
  // selector relies on the `details` class here and on the `span2` class of the Name field in
  // `GeneralSection`; renaming either breaks it without a type error.
  flushSync(() => projectStore.getState().setLeftTab('activity'));
  focusToRetype(document.querySelector<HTMLInputElement>('.details .span2 input'));
}
