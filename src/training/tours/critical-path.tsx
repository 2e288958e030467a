/*
 * Builds the lesson on the two scheduling passes, float and the critical path. Some steps only
 * explain, some show figures that are read from the open schedule whenever their body is called,
 * and some wait until the user has done a task. Ready-made parts are spread into a step first, and
 * a key written after the spread, such as enter or body, takes the place of one with the same
 * name. The steps build on the sample's activity codes, so those that work on a certain activity
 * list it under needs.
 */
import { remembered } from '../../basics/remembered';
import { nounFor } from '../../basics/texts';
import type { Activity } from '../../core/schedule/activity';
import { delayMs } from '../../ui/timing';
import type { TrainingLesson } from '../lesson';
import { activityRow, clickTarget, daysOf, findVisible, isLowerTabActive, lowerTab } from '../targets';
import { activitiesWindow, activity, activityDetails, activityTable, rowOf } from './needs';
import { details, ganttPane } from './screen';
import { clearSearch, Id, pressSchedule, quizStep, setFilter, showActivity } from './steps';

/**
 * The run step tests this activity, and the step on float has the user click it. Its target, task,
 * done test and showMe all use the constant, but the text on the chain through the transformers
 * spells the code out and has to be changed by hand.
 */
const delivery = 'P-3040';
/**
 * One shared list for the time without a schedule: countCritical then gets the same reference at
 * every call, where a literal [] would be a new argument each time.
 */
const noActivities: readonly Activity[] = [];

/**
 * Splits the critical activities by status. With 12 critical ones, 3 of them complete, open is 9
 * and finished is 12 − 9 = 3, so the two always add up to all that are critical.
 */
const countCritical = remembered((activities: readonly Activity[]) => {
  // Inside the callback, critical is the flag of one activity and hides the list of the same name
  // that is being declared.
  const critical = activities.filter(({ critical }) => critical);
  const open = critical.filter(({ status }) => status !== 'complete').length;
  return { open, finished: critical.length - open };
});

export const criticalPathTour: TrainingLesson = {
  id: 'cpm',
  course: 'Planning skills',
  title: 'The critical path and float',
  minutes: 8,
  level: 'Beginner',
  summary:
    'The critical path method works out when each activity can happen, and which of them decide when the project ends. See it at work.',
  learn: [
    'Tell what the forward and the backward pass work out',
    'Tell total float from free float',
    'Filter the critical path',
    'Know what negative float means',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'How dates are worked out',
      body: () => (
        <>
          <p>
            The <b>forward pass</b> begins at the data date and follows the links. It gives each activity its early
            start and finish, and the project its finish.
          </p>
          <p>
            The <b>backward pass</b> returns from that finish. It gives the late start and finish: the latest dates that
            don’t delay the project.
          </p>
          <code>total float = late finish − early finish</code>
          <p>
            Activities without total float form the <b>critical path</b>, the longest chain through the project.
          </p>
        </>
      ),
    },
    {
      title: 'See only what is critical',
      ...setFilter('critical', 'Critical'),
      enter: clearSearch,
      // Entering the step clears the search as well, because text left in the find box would go on
      // hiding rows and the filter would seem to find fewer critical activities.
      body: () => (
        <p>
          This is the quickest way to what decides when the project finishes. Primavera P6 has such a filter in its View
          menu.
        </p>
      ),
    },
    {
      title: 'The critical path of this project',
      target: ganttPane,
      needs: [...activityTable, activity('P-3030')],
      body: ({ s }) => {
        // Without a schedule both counts are 0. The note on finished activities then drops out;
        // its test is written as finished > 0 because React would print a bare 0.
        const { open, finished } = countCritical(s.schedule?.activities ?? noActivities);
        return (
          <>
            <p>
              <b>{open}</b>{' '}
              {nounFor(open, 'activity that is not finished yet is', 'activities that are not finished yet are')}{' '}
              critical.
            </p>
            <p>
              The chain runs through the power transformers: they are built (<Id>P-3030</Id>), shipped (<Id>P-3040</Id>
              ), set down by the crane (<Id>C-4900</Id>), then erected and tested (<Id>C-5030</Id>, <Id>C-5040</Id>).
            </p>
            <p>The gas-insulated switchgear, though it is the heart of the station, has float: days to spare.</p>
            {finished > 0 && (
              <p className="muted">
                Until the next run, the table also has activities that were critical and are finished.
              </p>
            )}
          </>
        );
      },
    },
    {
      title: 'Run the schedule',
      ...pressSchedule(({ act }) => act(delivery)?.lateStart != null),
      needs: [...activitiesWindow, activity(delivery)],
      // The test of this step looks for a late start, which the first run brings. The loose !=
      // covers null as well as the undefined of an activity that isn't found. A project that has
      // been run before meets it at once.
      body: () => (
        <p>
          A run makes both passes, and works out all dates and floats anew. Until the first one, a project has no late
          dates, and shows the float that its file brought along.
        </p>
      ),
    },
    {
      title: 'An activity without float',
      // The row is looked up anew at each call, and the chart pane stands in while there is none
      // to point at.
      target: () => activityRow(delivery)() ?? findVisible(ganttPane),
      needs: [...rowOf(delivery), ...activityDetails],
      task: (
        <>
          Click the row of <Id>{delivery}</Id>, then the Status tab at the bottom.
        </>
      ),
      // Both halves must hold, in whichever order the user clicks: the Status tab alone could
      // belong to another activity.
      done: ({ sel }) => sel()?.code === delivery && isLowerTabActive('Status'),
      showMe: async ({ act }) => {
        showActivity(act(delivery));
        // Gives the page time to show the newly selected activity before its tab is looked for.
        await delayMs(200);
        return clickTarget(lowerTab('Status'));
      },
      body: (context) => {
        // This local name hides the imported activity(), which makes a need. The value is
        // undefined when the code isn't in the project; the sentence with the float is then left
        // out and the rest still shows.
        const activity = context.act(delivery);
        return (
          <>
            {activity && (
              <p>
                <Id>{delivery}</Id>, <i>{activity.name}</i>, has a total float of{' '}
                <b>{daysOf(context, activity, 'totalFloatHours')}</b>.
              </p>
            )}
            <p>In the list headed Dates, its dates and its late dates are the same: it cannot slip.</p>
          </>
        );
      },
    },
    {
      title: 'Two kinds of float',
      target: details,
      needs: activityDetails,
      // For example, an activity finishes on day 10, the next one starts on day 13, and the late
      // finish is day 15. Free float is then 2 days (11 and 12), total float 15 − 10 = 5 days.
      body: () => (
        <>
          <ul>
            <li>
              <b>Total float</b>: the days an activity can slip before the project finishes later.
            </li>
            <li>
              <b>Free float</b>: the days it can slip before the next activity does. On one calendar and without imposed
              dates, it is never more than the total float.
            </li>
          </ul>
          <p>Float belongs to the whole path: what one activity uses up, the next ones no longer have.</p>
          <p>
            <b>Negative float</b> means that a date which has been fixed, such as a deadline, cannot be met. It counts
            the days to recover.
          </p>
        </>
      ),
    },
    {
      title: 'Back to all activities',
      ...setFilter('all', 'All Activities'),
      // The float is read live, so it changes with each run, while the name of the activity is
      // fixed text.
      body: (context) => (
        <p>
          Watch what is nearly critical, too. <Id>C-5060</Id>, the 33 kV switchgear, has{' '}
          <b>{daysOf(context, context.act('C-5060'), 'totalFloatHours')}</b> of float: a spell of bad weather can use
          that up.
        </p>
      ),
    },
    quizStep('A question', 'Float is a reserve. What happens when some of it is used?', {
      q: 'An activity has 5 days of total float and slips by 3 days. What happens?',
      options: [
        'The project finishes 3 days later.',
        'The project finishes on the same day, and 2 days of float remain.',
        'The project finishes on the same day, and 5 days of float remain.',
        'The activity becomes critical.',
      ],
      explain: 'A slip within the total float leaves the finish alone, but uses up the reserve.',
    }),
    quizStep('One more', 'You have filtered it and run the schedule.', {
      q: 'What is the critical path?',
      options: [
        'The activities that cost the most',
        'The longest chain of linked activities, which sets the finish of the project',
        'The activities with the highest risk',
        'All activities that are late',
      ],
      explain: 'A day lost on the longest chain is a day lost at the end, however cheap or simple the activity is.',
    }),
  ],
};
