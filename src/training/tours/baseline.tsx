/*
 * Describes the tour on baselines: it shows the baseline bars, goes to an activity that has
 * slipped, filters for late work and then puts the view back. The steps leave their settings on
 * for each other, so the last task undoes both the filter and the bars. Dates of activities are
 * read from the open project when a text is drawn, while the quiz has fixed ones.
 */
import { counted } from '../../basics/texts';
import { dayMs } from '../../basics/time';
import { projectStore } from '../../state/project-store';
import { delayMs } from '../../ui/timing';
import type { TrainingLesson } from '../lesson';
import { clickTarget, setFieldValue } from '../targets';
import { activitiesWindow, activity, activityTable } from './needs';
import { baselineBars, filterChoice, ganttPane, layoutBar } from './screen';
import { clearSearch, Day, Id, quizStep, setFilter, showActivity } from './steps';

/**
 * Serves as the need, the selection and the example in the text, so that the chart and the words
 * speak of the same activity.
 */
const manufacture = 'P-3030';

export const baselineTour: TrainingLesson = {
  id: 'baseline',
  course: 'Project controls',
  title: 'Baselines and variance',
  minutes: 6,
  level: 'Intermediate',
  summary: 'Hold the current schedule against the approved plan, see what has slipped, and list the late work.',
  learn: [
    'Say what a baseline is for',
    'Show the baseline bars',
    'Read the finish variance',
    'Filter the activities that are late',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'The approved plan',
      // A finish 5 days after the baseline reads +5 on the dashboards and −5 in the table. The
      // rest of the tour uses the first sign.
      body: () => (
        <>
          <p>
            A baseline is the plan as it was approved, frozen at the start. It is replaced only when the client agrees.
            Every update is measured against it:
          </p>
          <code>variance = current finish − baseline finish</code>
          <p>Above zero is late.</p>
          <p className="muted">
            The dashboards count this way. The variance columns of the activity table count the other way: there, late
            is below zero.
          </p>
        </>
      ),
    },
    {
      title: 'Show it in the chart',
      target: baselineBars,
      needs: activityTable,
      task: 'Click Baseline bars on the layout bar.',
      done: ({ s }) => s.ganttTracking,
      showMe: () => clickTarget(baselineBars),
      enter: clearSearch,
      body: () => (
        <>
          <p>Each activity gets a second bar, which shows when the baseline wanted it.</p>
          <p>
            Primavera P6 has them in its View menu, under Bars. Microsoft Project has a view for them, the Tracking
            Gantt.
          </p>
        </>
      ),
    },
    {
      title: 'See what has slipped',
      target: ganttPane,
      needs: [...activityTable, activity(manufacture)],
      // The table scrolls to what is selected.
      enter: ({ act }) => showActivity(act(manufacture)),
      // Without the activity both dates are undefined, and the text is still drawn.
      body: ({ act }) => {
        const { baselineFinish, finish } = act(manufacture) ?? {};
        return (
          <>
            <p>
              The thin grey bar under each activity is its baseline. Where the bar above it ends further to the right,
              the activity is late.
            </p>
            <p>
              The transformers (<Id>{manufacture}</Id>) were to be ready on <Day at={baselineFinish} />. Now it is{' '}
              <Day at={finish} />. As they are critical, the end of the project slips too.
            </p>
          </>
        );
      },
    },
    {
      title: 'List what is late',
      ...setFilter('late', 'Late against Baseline, also finished'),
      body: ({ act }) => {
        // The paragraph on the certificate is left out when the project has no such activity.
        const handover = act('G-1900');
        // The delay is the difference in milliseconds over the length of a day, so it is in
        // calendar days: 14.4 days are shown as 14. It is left out when either date is missing.
        const { finish, baselineFinish } = handover ?? {};
        return (
          <>
            <p>This filter keeps the activities that finish after their baseline, or have done so.</p>
            {handover && (
              <p>
                The taking-over certificate (<Id>G-1900</Id>) is due on <Day at={finish} />, and was planned for{' '}
                <Day at={baselineFinish} />
                {finish != null && baselineFinish != null && (
                  <>
                    : <b>{counted(Math.round((finish - baselineFinish) / dayMs), 'day')} late</b>
                  </>
                )}
                . A client asks about that number first.
              </p>
            )}
          </>
        );
      },
    },
    {
      title: 'Back to the usual view',
      target: layoutBar,
      needs: activitiesWindow,
      task: 'Set the Filter to All Activities and turn the baseline bars off.',
      // Both have to be undone, in whichever order.
      done: ({ s }) => s.ganttFilter.kind === 'all' && !s.ganttTracking,
      // The promise gives nothing rather than false, so by the rule of `showMe` it does not report
      // a failure.
      showMe: async () => {
        setFieldValue(filterChoice, 'all');
        await delayMs(100);
        // The same button turns the bars on and off, so a click while they are off would bring
        // them back. The store is asked anew because the context holds the state from before the
        // wait.
        if (projectStore.getState().ganttTracking) clickTarget(baselineBars);
      },
      body: () => (
        <p>
          How late the project is, is half the story. The other half is why: what caused it, who answers for it, and how
          it is recovered. Claims for more time begin with this comparison.
        </p>
      ),
    },
    quizStep('A question', 'Work it out as the dashboards do.', {
      q: 'The baseline has an activity finish on 1 March. The forecast is 15 March. What is the finish variance?',
      options: ['14 days early', '14 days late', 'Zero, because it has not finished yet', '1 day late'],
      explain: '15 March less 1 March is +14 days, and above zero is late.',
    }),
  ],
};
