/*
 * Explains planned value, earned value and actual cost with the profiles in the bottom pane. The
 * first step switches the pane to the cost profile, two reading steps stay on it, and later ones
 * move on to the resources and back to the details. The amounts and indices in the text are
 * written out, not worked out from the open project, so they hold for the sample as it opens.
 */
import type { TrainingLesson } from '../lesson';
import { bottomView } from './needs';
import { bottomPane } from './screen';
import { chooseBottomView, quizStep } from './steps';

/**
 * Shared by the two reading steps, in case the user has changed the pane since the first one. The
 * list is built once, but its tests read the current state whenever they run. The label brings its
 * own article because it ends the sentence that is shown when the need isn't met.
 */
const profile = bottomView('activityProfile', 'the Activity Usage Profile');

export const earnedValueTour: TrainingLesson = {
  id: 'evm',
  course: 'Project controls',
  title: 'Cost and earned value',
  minutes: 8,
  level: 'Intermediate',
  summary:
    'Three amounts of money tell whether a project is on time and within its budget. See them for the sample, with the crews behind them.',
  learn: [
    'Tell planned value, earned value and actual cost apart',
    'Work out SPI and CPI',
    'Read the cost S-curve',
    'Find peaks in the resource usage profile',
  ],
  needs: { mode: 'p6', sample: true },
  steps: [
    {
      title: 'Cost over time',
      ...chooseBottomView('activityProfile', 'Activity Usage Profile'),
      body: () => (
        <p>
          The bottom pane can show more than details: the Activity Usage Profile has the cost of the project over time.
          In the sample, all activities but the milestones have resources, with their rates in dirhams (AED).
        </p>
      ),
    },
    {
      title: 'Three amounts',
      target: bottomPane,
      needs: profile,
      // For example, a budget of 200 at 45 percent complete has earned 90. If 100 was planned by
      // then and 120 was spent, these are the numbers of the question at the end.
      body: () => (
        <>
          <ul>
            <li>
              <b>Planned value (PV)</b>: the budget of the work that the baseline wanted done by the data date.
            </li>
            <li>
              <b>Earned value (EV)</b>: the budget of the work that has been done. It is the budget times the percent
              complete.
            </li>
            <li>
              <b>Actual cost (AC)</b>: what that work has cost.
            </li>
          </ul>
          <p>The S-curve adds them up month by month. The dashed line is the forecast.</p>
        </>
      ),
    },
    {
      title: 'Two indices',
      target: bottomPane,
      needs: profile,
      // A budget of 990 at a CPI of 0.99 gives an EAC of 990 ÷ 0.99 = 1,000. The figures for the
      // sample are plain text and must be changed here if its progress or costs change.
      body: () => (
        <>
          <p>The schedule and the cost performance index:</p>
          <p>
            <code>SPI = EV ÷ PV</code> <code>CPI = EV ÷ AC</code>
          </p>
          <p>Below 1.0, less work is done than planned (SPI), or it has cost more than its budget (CPI).</p>
          <p>
            As the sample opens, SPI is <b>0.96</b> and CPI <b>0.99</b>. Many contracts ask for a recovery plan below
            0.95 or 0.90.
          </p>
          <p>If the cost goes on like this, the whole budget (BAC) will grow to this estimate at completion:</p>
          <code>EAC = BAC ÷ CPI</code>
          <p className="muted">The pane’s own EAC adds up the actual and the remaining cost instead.</p>
        </>
      ),
    },
    {
      title: 'Who is needed when',
      ...chooseBottomView('resourceProfile', 'Resource Usage Profile'),
      body: () => (
        <p>
          The bars stack the hours of each week by resource: design engineers, crews, specialists, cranes. Where a peak
          is higher than what you can bring to site, move work to quieter weeks (levelling) or find more people.
        </p>
      ),
    },
    {
      title: 'Back to the details',
      ...chooseBottomView('details', 'Activity Details'),
      // Leaves the pane on the view that the activityDetails need asks for, so steps that depend
      // on it find it open.
      body: () => (
        <p>
          The Resources tab of an activity lists who works on it, with the budgeted, actual and remaining units, such as
          hours, and the cost.
        </p>
      ),
    },
    quizStep('A question', 'Use the two formulas.', {
      q: 'PV is 100, EV is 90 and AC is 120. How is the project doing?',
      options: [
        'SPI 1.11 and CPI 1.33: ahead of the plan and below the budget',
        'SPI 0.90 and CPI 0.75: behind the plan and over the budget',
        'SPI 0.90 and CPI 1.33: behind the plan, but below the budget',
        'SPI 0.75 and CPI 0.90: behind the plan and over the budget',
      ],
      explain: '90 ÷ 100 = 0.90 and 90 ÷ 120 = 0.75. Both are below 1.0.',
    }),
  ],
};
