/*
 * Takes one activity of the sample through a weekly update: find it, open its Status tab, enter
 * 45%, run the schedule and read what came of it. Each card builds on the one before. The
 * percentage from before the edit is kept in the memory of the lesson, the edit marks the schedule
 * as changed, and the run clears that mark and leaves the report that a later card quotes. Saving
 * is explained but not asked for.
 */
import type { TrainingLesson } from '../lesson';
import { railButton, setFieldValue } from '../targets';
import { activitiesWindow, detailsOf, inLayout } from './needs';
import { details, p6StatusBar } from './screen';
import { Day, editActivity, Id, openTab, pressSchedule, quizStep, selectByFinding } from './steps';

/**
 * The Activity ID that the lesson searches for, edits and reports on. Texts below describe this
 * very activity as the installation of GIS bays 1 to 5, so another ID needs other texts.
 */
const installation = 'C-5000';
/**
 * Finds the field by its kind, a number with a maximum of 100 inside the details, and not by a
 * name. It matches only while a tab with such a field is open, which is why Show me opens Status
 * first.
 */
const percentField = `${details} input[type="number"][max="100"]`;

export const updateTour: TrainingLesson = {
  id: 'update',
  course: 'Planning skills',
  title: 'The weekly update',
  minutes: 7,
  level: 'Intermediate',
  summary: 'Record what the site reports about one activity, run the schedule again, and see what has moved.',
  learn: [
    'Know the tasks of every update',
    'Enter a percent complete and check the remaining duration',
    'Run the schedule with F9',
    'Commit the update to the database',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'What every update does',
      // The closing sentence counts on the order of this list: the second entry is entering the
      // progress, the third is running the schedule. Moving an entry would make it wrong.
      body: () => (
        <>
          <ol>
            <li>Collect the progress from site.</li>
            <li>Enter it, up to the new data date.</li>
            <li>Run the schedule.</li>
            <li>Check the critical path and the float, and compare with the baseline.</li>
            <li>Report.</li>
          </ol>
          <p>You will now do the second and the third of them for one activity.</p>
        </>
      ),
    },
    {
      title: 'The data date comes first',
      target: `${p6StatusBar} .dd-edit`,
      needs: inLayout('p6'),
      body: ({ s }) => (
        <>
          <p>
            The data date is <Day at={s.schedule?.dataDate} />. A click on it chooses another one.
          </p>
          <p>
            A real update moves it first: by seven days, if you update each week. In this lesson, leave it as it is.
          </p>
          <p>The Project layout has the same date as the status date, on its Project tab.</p>
        </>
      ),
    },
    {
      title: 'Find the activity',
      ...selectByFinding(installation),
      task: (
        <>
          Type <Id>{installation}</Id> into the find box, then click its row, the installation of GIS bays 1 to 5.
        </>
      ),
      // Notes the percentage on the way in, before a later card changes it. The task above has to
      // stay below the spread, or the shorter one from selectByFinding would replace it.
      enter: ({ act, mem }) => {
        mem.percentBefore = act(installation)?.percentComplete;
      },
      body: () => <p>The bays are being installed on site now, so there is progress to record.</p>,
    },
    {
      title: 'Where progress goes',
      ...openTab('Status', detailsOf(installation)),
      // The noted value goes first, so the card still tells the old figure when the user comes
      // back to it after the edit: with 30 noted and 45 entered, it says 30%. Since ?? passes over
      // only null and undefined, a real 0 is shown as 0%, and the dash appears only if neither
      // value is known.
      body: ({ act, mem }) => (
        <p>
          So far the plan says <b>{mem.percentBefore ?? act(installation)?.percentComplete ?? '–'}%</b>. The site now
          reports 45% installed.
        </p>
      ),
    },
    {
      title: 'Enter the progress',
      target: percentField,
      needs: detailsOf(installation),
      task: (
        <>
          With <Id>{installation}</Id> selected, set %&nbsp;complete to 45.
        </>
      ),
      // Only exactly 45 counts, so 44 or 50 leaves the card open. If the activity is gone, the
      // value is undefined and the step is not done.
      done: ({ act }) => act(installation)?.percentComplete === 45,
      // The edit is handed over as a function because the field has to be looked up late:
      // editActivity first makes sure that the project may be changed, selects the activity, opens
      // Status and waits. It then runs the edit only if the activity is still selected. The field
      // takes the text '45', while the check above compares the number.
      showMe: (context) =>
        editActivity(context, context.act(installation), 'Status', () => setFieldValue(percentField, '45')),
      body: () => (
        <>
          <p>Take the percentage from something that can be counted, such as bays or bolts, not from a feeling.</p>
          <p>Then ask whether the remaining duration still fits the work that is left.</p>
        </>
      ),
    },
    {
      title: 'Run the schedule',
      ...pressSchedule(({ s }) => !s.scheduleDirty),
      // The check waits for scheduleDirty to be cleared, so it relies on the edit of the card
      // before to have set it. Show me goes no further than the dialog; the user has to start the
      // run there.
      body: () => (
        <p>
          An edit marks the schedule as changed, and its dates wait for the next run. Always run it before you report.
        </p>
      ),
    },
    {
      title: 'What the run tells',
      target: '.cl-statusbar',
      needs: inLayout('p6'),
      // The two paragraphs stand or fall separately. Without a report, or with one that carries an
      // error, the project finish is left out; without the activity, its own finish is. Both are
      // read when the card is drawn, so they show the dates after the run.
      body: ({ s, act }) => {
        const report = s.scheduleReport;
        const activity = act(installation);
        return (
          <>
            {report && !report.error && (
              <p>
                The status bar sums up the run. The project now finishes on <Day at={report.projectFinish} />.
              </p>
            )}
            {activity && (
              <p>
                <Id>{installation}</Id> finishes on <Day at={activity.finish} />. That follows from its remaining
                duration. The percent complete moves no date here.
              </p>
            )}
          </>
        );
      },
    },
    {
      title: 'Save the update',
      target: railButton('Commit'),
      needs: activitiesWindow,
      // There is no task and no check here, so the user can go on to the question without writing
      // anything to the database.
      body: () => (
        <>
          <p>
            Commit (Ctrl+S) writes the project to the database, where colleagues and the reports find it. This lesson
            doesn’t need it.
          </p>
          <p>
            To drop your change, open the sample again from the File menu, or a committed project from the Projects
            window.
          </p>
        </>
      ),
    },
    quizStep('A question', 'Think of the line that the data date draws.', {
      q: 'Can work that remains be scheduled before the data date?',
      options: [
        'Yes, if the activity has float.',
        'No: what is not done yet can only be done after the data date.',
        'Yes, if the baseline has it there.',
        'Only on the critical path.',
      ],
      explain: 'Nobody can work in the past. A run moves all remaining work to the data date or later.',
    }),
  ],
};
