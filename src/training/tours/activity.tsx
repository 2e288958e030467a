/*
 * Describes the tour that finds activity C-5000, selects it and reads its details. The first two
 * steps make the selection on which the later ones build: their texts read it from the context
 * when they are drawn. `done` looks at the state of the app, so it makes no difference whether the
 * user or `showMe` did the task. The text in the find box outlasts the steps that need it, which
 * is why the last step has it cleared.
 */
import { formatDay } from '../../basics/dates';
import type { TrainingLesson } from '../lesson';
import { activityRow, clickTarget, daysOf, findAndSelect, isFindCleared, lowerTab, setFieldValue } from '../targets';
import { activitiesWindow, activityDetails, activityTable, detailsOf, rowOf } from './needs';
import { bottomPane, details, findBox } from './screen';
import { openTab, quizStep } from './steps';

/**
 * The task texts, the checks, the rows and the needs take the code from here. In a project without
 * it, activityRow finds nothing.
 */
const installation = 'C-5000';

/**
 * Progress is looked up by `id`, so a new id would show the lesson as not done. The tour needs the
 * P6 layout because the rows and tabs that it points at are found there.
 */
export const activityTour: TrainingLesson = {
  id: 'activity',
  course: 'Getting started',
  title: 'Read an activity',
  minutes: 6,
  level: 'Beginner',
  summary:
    'Find one activity among many, select it, and read what the project knows of it: its type, its place in the WBS, durations, dates and links.',
  learn: [
    'Find an activity by its ID',
    'Read the tabs of its details',
    'See what it waits for and what waits for it',
    'Tell the types of links apart, and what a lag does',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'Find it',
      target: findBox,
      needs: activityTable,
      task: `Type ${installation} into the find box.`,
      // Case does not matter, and more text around the code is accepted: c-5000 will do, C-50 will
      // not.
      done: ({ s }) => s.ganttFilter.text.toLowerCase().includes(installation.toLowerCase()),
      showMe: () => setFieldValue(findBox, installation),
      body: () => (
        <p>
          As you type, the table keeps only the activities whose ID or name has these letters. Ctrl+F leads to the box
          too.
        </p>
      ),
    },
    {
      title: 'Select it',
      target: activityRow(installation),
      needs: rowOf(installation),
      task: `Click the row of ${installation}.`,
      done: ({ sel }) => sel()?.code === installation,
      // The table draws only the rows that it has scrolled to.
      enter: () => activityRow(installation)() ?? setFieldValue(findBox, installation),
      // Types the code, waits 300 ms for the table to follow, and only then looks for the row to
      // click. The promise gives false when the row is not there.
      showMe: () => findAndSelect(installation),
      body: () => <p>The pane at the bottom shows the details of the selected activity.</p>,
    },
    {
      title: 'What it is',
      target: bottomPane,
      needs: detailsOf(installation),
      // The step after this one may have left the pane on the Status tab, so the tab is chosen
      // again at each entry. Nothing is clicked while the tab is not on the screen.
      enter: () => clickTarget(lowerTab('General')),
      body: ({ sel }) => (
        <>
          <p>
            <b>{sel()?.code}</b> {sel()?.name}
          </p>
          <p>The General tab tells what kind of activity it is, and where it belongs:</p>
          <ul>
            <li>
              its <b>type</b>: a task, a task that depends on its resources, a level of effort such as supervision, or a
              milestone at a start or a finish,
            </li>
            <li>
              its place in the <b>WBS</b>, the parts of the project,
            </li>
            <li>
              its <b>calendar</b>: in this project, work is done from Monday to Saturday.
            </li>
          </ul>
        </>
      ),
    },
    {
      title: 'How it is going',
      ...openTab('Status', detailsOf(installation)),
      body: () => <p>Here each update records what has been done, and what remains.</p>,
    },
    {
      title: 'Durations and progress',
      target: details,
      needs: detailsOf(installation),
      // daysOf gives a dash without a schedule or an activity, so the text can be drawn with
      // nothing selected. The figures are those of whatever is selected, which is why the needs of
      // the step name C-5000.
      body: (context) => {
        const activity = context.sel();
        return (
          <>
            <p>
              {activity?.code}: original duration <b>{daysOf(context, activity, 'originalDurationHours')}</b>, remaining{' '}
              <b>{daysOf(context, activity, 'remainingDurationHours')}</b>, {activity?.percentComplete}% complete,
              started {formatDay(activity?.actualStart)}.
            </p>
            <ul>
              <li>The original duration is the plan.</li>
              <li>The remaining duration is today’s estimate. It drives the forecast finish.</li>
              <li>The percent complete is the progress. It also tells how much of the budget has been earned.</li>
            </ul>
            <p>
              The list headed Dates also has the baseline, which is the approved plan. Its late dates come with the
              first run of the schedule.
            </p>
          </>
        );
      },
    },
    {
      title: 'What it waits for',
      ...openTab('Predecessors', detailsOf(installation)),
      body: () => <p>Predecessors are the activities that have to start or finish before this one can.</p>,
    },
    {
      title: 'Types of links',
      target: details,
      needs: activityDetails,
      // Speaks of links in general and reads nothing from the context, so its need names no
      // activity.
      body: () => (
        <>
          <ul>
            <li>
              <b>FS</b>, finish to start: the roof begins when the frame is finished.
            </li>
            <li>
              <b>SS</b>, start to start: cables are laid once the digging of trenches is under way.
            </li>
            <li>
              <b>FF</b>, finish to finish: the test report is finished once the tests are.
            </li>
            <li>
              <b>SF</b>, start to finish: the temporary supply ends when the permanent one starts. It is rare.
            </li>
          </ul>
          <p>
            A <b>lag</b> adds working days between the two.
          </p>
          <p>
            Good logic is simple, has no long lags, and gives every activity at least one predecessor and one successor.
          </p>
        </>
      ),
    },
    {
      title: 'What waits for it',
      ...openTab('Successors', detailsOf(installation)),
      // With 3 spare days between them, a slip of 5 days moves the successor by 2.
      body: () => (
        <p>
          Successors wait for this activity. When it slips, they slip with it, once the spare days between them are used
          up.
        </p>
      ),
    },
    quizStep('A question', 'Think of a site that you know.', {
      q: 'The formwork may come off three days after the concrete has been poured. Which link says so?',
      options: [
        'Start to start (SS) without a lag',
        'Finish to start (FS) with a lag of 3 days',
        'Finish to finish (FF) with a lag of 3 days',
        'Start to finish (SF) without a lag',
      ],
      explain: 'Stripping can start only when the pour has finished, and then waits three more days for the concrete.',
    }),
    {
      title: 'Show all again',
      target: findBox,
      needs: activitiesWindow,
      task: 'Clear the find box.',
      done: isFindCleared,
      // isFindCleared wants exactly the empty text, so a space left in the box would not do.
      showMe: () => setFieldValue(findBox, ''),
      body: () => (
        <p>
          What you have searched for stays in force until you clear it, in every layout. If activities seem to be
          missing, look here first.
        </p>
      ),
    },
  ],
};
