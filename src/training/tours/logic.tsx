/*
 * Takes the user through the life of one practice activity in the open project: add, name,
 * estimate, link, schedule, delete. No step holds on to the activity; practiceActivity finds it
 * again from the context each time and gives undefined while there is none, so tests and texts
 * have to allow for that. The showMe actions fill the same fields that the user would, through
 * editActivity with the tab on which the field is found. The last two steps remove the activity
 * and run the schedule again.
 */
import { projectStore } from '../../state/project-store';
import { delayMs } from '../../ui/timing';
import type { TrainingLesson } from '../lesson';
import { clickTarget, daysOf, findVisibleByText, railButton, setFieldValue } from '../targets';
import { activitiesWindow, activity } from './needs';
import {
  addPracticeActivity,
  enterPractice,
  noteActivities,
  practiceActivity,
  practiceDetails,
} from './practice-activity';
import { bottomPane, details, tabThenField } from './screen';
import { clearSearch, Day, editActivity, Id, pressSchedule, selectByFinding, showActivity } from './steps';

/**
 * Used in the task and by showMe. The user may type something else, since the done test doesn't
 * compare with it.
 */
const walkDown = 'Bays 1–5 punch-list walk-down';
/**
 * Both spellings are listed because includes tells capitals from small letters.
 */
const defaultNames = ['New Activity', 'New activity'];
const nameField = `${details} label.span2 input`;
/**
 * Matches any number field in the details, and the lag of a new link is one too. It means the
 * duration only while the Status tab is open, so the tab has to be chosen first.
 */
const durationField = `${details} input[type="number"]`;
const newLink = `${details} section .row`;

export const logicTour: TrainingLesson = {
  id: 'logic',
  course: 'Planning skills',
  title: 'Add an activity and its logic',
  minutes: 8,
  level: 'Intermediate',
  summary: 'Add an activity, name it, give it a duration and predecessors, schedule it, and take it away again.',
  learn: [
    'Add an activity after the selected one',
    'Set its duration',
    'Add a predecessor with a lag',
    'Schedule it and check its dates',
    'Delete it without leaving traces',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'Where it belongs',
      ...selectByFinding('C-5000'),
      enter: noteActivities,
      body: () => (
        <p>
          After GIS bays 1 to 5 have been installed, somebody has to walk along them and list what is still wrong: the
          punch list. The plan lacks that, so you will add it.
        </p>
      ),
    },
    {
      title: 'Add an activity',
      target: railButton('Add'),
      needs: activitiesWindow,
      task: 'Click Add on the Command bar, or press Ins.',
      enter: noteActivities,
      done: (context) => practiceActivity(context) !== undefined,
      showMe: addPracticeActivity,
      body: () => (
        <>
          <p>
            Add puts the new activity after the selected one: in the same part of the WBS, linked from it finish to
            start, and selected.
          </p>
          <p>The pane at the bottom shows it, even while the find box hides its row.</p>
        </>
      ),
    },
    {
      title: 'Name it',
      target: nameField,
      needs: practiceDetails,
      task: `On the General tab, change its name to “${walkDown}”.`,
      enter: enterPractice('General'),
      done: (context) => {
        // Without a practice activity the name becomes empty, which is no default name but fails
        // the test of length.
        const name = practiceActivity(context)?.name ?? '';
        // The new name needs at least four characters without the spaces around it: “Walk” passes,
        // “  ab  ” does not.
        return !defaultNames.includes(name) && name.trim().length > 3;
      },
      showMe: (context) =>
        editActivity(context, practiceActivity(context), 'General', () => setFieldValue(nameField, walkDown)),
      body: () => (
        <p>
          A good name tells what is done to what, and where, such as “Pull cables in trench 4”. It is understood without
          the WBS around it.
        </p>
      ),
    },
    {
      title: 'Set the duration',
      target: tabThenField('Status', durationField),
      needs: practiceDetails,
      task: 'Open the Status tab and set the original duration to 3 days.',
      enter: enterPractice(),
      done: (context) => {
        const activity = practiceActivity(context);
        // The field holds hours, so the test compares the text that daysOf makes of them. If that
        // wording changed, say to “3 days”, the step could no longer be completed.
        return daysOf(context, activity, 'originalDurationHours') === '3 d';
      },
      showMe: (context) =>
        editActivity(context, practiceActivity(context), 'Status', () => setFieldValue(durationField, '3')),
      body: () => (
        <>
          <p>Durations count working days on the calendar of the activity.</p>
          <p>
            Keep activities on site short enough to measure: two update periods at most. Longer ones hide their delays.
          </p>
        </>
      ),
    },
    {
      title: 'A second predecessor',
      target: tabThenField('Predecessors', newLink),
      needs: [...activitiesWindow, activity('C-5060'), ...practiceDetails],
      task: (
        <>
          On the Predecessors tab, enter <Id>C-5060</Id> in the last row, with the type SS and a lag of 5 days. Then
          click Add beside it.
        </>
      ),
      enter: enterPractice(),
      done: (context) => {
        const successorId = practiceActivity(context)?.id;
        // Stops at a missing successor, so the one check below covers both ends of the link.
        const predecessorId = successorId && context.act('C-5060')?.id;
        if (!predecessorId) return false;
        // Both activities have been found, so a schedule must be open, which is what the
        // exclamation mark relies on. The pair alone is tested, whatever the type and the lag.
        return context.s.schedule!.relationships.some(
          (link) => link.successorId === successorId && link.predecessorId === predecessorId,
        );
      },
      showMe: (context) => editActivity(context, practiceActivity(context), 'Predecessors', linkToSwitchgear),
      // For example, C-5060 starts on working day 1, so this link allows day 6. If the
      // installation of the bays ends on day 8, the other link allows day 9, and the walk-down
      // starts then.
      body: () => (
        <>
          <p>
            The walk-down also needs the crew of the 33 kV switchgear, <Id>C-5060</Id>. Start to start with 5 days
            means: not before the sixth working day of <Id>C-5060</Id>.
          </p>
          <p>With two predecessors, the later of the two dates counts.</p>
        </>
      ),
    },
    {
      title: 'Schedule it',
      ...pressSchedule(({ s }) => !s.scheduleDirty),
      // Adding, estimating and linking have changed the schedule since its last run, so the step
      // waits for the mark of unscheduled changes to go. A test for late dates would be met by the
      // dates of other activities.
      body: () => <p>Until the next run, the new activity has no float, and its dates are only a guess.</p>,
    },
    {
      title: 'Read its dates',
      target: bottomPane,
      needs: practiceDetails,
      enter: enterPractice('Status'),
      body: (context) => {
        // Hides the imported activity() within this body. When the practice activity is gone, the
        // sentence with its dates is left out.
        const activity = practiceActivity(context);
        return (
          <>
            {activity && (
              <p>
                <Id>{activity.code}</Id> runs from <Day at={activity.start} /> to <Day at={activity.finish} />, with a
                total float of <b>{daysOf(context, activity, 'totalFloatHours')}</b>.
              </p>
            )}
            <p>
              Nothing waits for it, and without a successor, float runs to the end of the project. In a real plan you
              would link it to <Id>C-5020</Id>, the high-voltage tests.
            </p>
            <p>Such open ends are among the first things that a review of a schedule finds.</p>
          </>
        );
      },
    },
    {
      title: 'Take it away again',
      target: railButton('Delete'),
      needs: activitiesWindow,
      task: 'With the new activity selected, click Delete on the Command bar and confirm.',
      // What the find box hides cannot be deleted.
      enter: (context) => {
        // Comes before the activity is shown, so that its row is back in the table by then.
        clearSearch(context);
        showActivity(practiceActivity(context));
      },
      // With no project open there is no practice activity either; the first half keeps a closed
      // project from passing for a deletion.
      done: (context) => context.s.schedule !== null && !practiceActivity(context),
      showMe: (context) => {
        const activity = practiceActivity(context);
        // Nothing is left to do if the user has deleted it already.
        if (!activity) return;
        const { deleteActivity, selectActivity } = projectStore.getState();
        deleteActivity(activity.id);
        // The selection would otherwise still be set to an activity that has just been deleted.
        selectActivity(null);
      },
      body: () => <p>Its links go with it. Run the schedule afterwards, since others may have waited for it.</p>,
    },
    {
      title: 'Tidy up',
      ...pressSchedule(({ s }) => !s.scheduleDirty),
      body: () => (
        <p>
          That was the whole cycle: add, describe, estimate, link, schedule, check. Every activity of a plan goes
          through it.
        </p>
      ),
    },
  ],
};

/** Fills the row for a new link field by field: its button works only once the row has taken them in. */
async function linkToSwitchgear(): Promise<boolean> {
  // The three selectors match the entry row of the Predecessors tab, so this must run while that
  // tab is open, as editActivity is told above.
  setFieldValue(`${details} input[list="activity-codes"]`, 'C-5060');
  setFieldValue(`${newLink} select`, 'SS');
  setFieldValue(`${newLink} input[type="number"]`, '5');
  await delayMs(150);
  // The result of the click is handed back, so the caller can tell whether the button was there.
  return clickTarget(() => findVisibleByText(`${newLink} button`, 'Add', true));
}
