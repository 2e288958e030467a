/*
 * Builds the questions on earned value, schedule indices and duration estimates, mixing hand-keyed
 * choices with calculated answers. The input numbers stand in constants at the top, and each
 * calculated question uses them twice: in its text and in the formula for its answer. Changing a
 * constant therefore moves both together. Everything is worked out once, when the module loads, so
 * the constants must stand above the array that reads them.
 */
import { roundTo } from '../../../src/basics/numbers';
import { money } from '../../pieces/numbers';
import type { FinalQuestion } from '../records';

/** Earned value, in AED million. */
const route = { planned: 52, earned: 45.5, actual: 49 };
/**
 * In AED million. The answer divides the work still to be earned by the money still unspent: (150
 * − 60) / (150 − 72) = 90 / 78, or 1.15 with two decimals. The actual cost must stay below the
 * budget, because at equality the divisor is zero and beyond it the index turns negative.
 */
const recovery = { budget: 150, earned: 60, actual: 72 };
/** In AED. */
const switchgear = { budget: 36_000_000, planned: 18_000_000, earned: 14_400_000, actual: 16_000_000 };

/** Planned value at the end of two months, in AED million, and what had been earned by a later one. */
const curve = { month: 14, before: 96, after: 104, now: 18, earned: 98, plannedMonths: 30 };
/**
 * Finds the point in time, in months, at which the plan had reached today's earned value, by a
 * straight line between two month ends: 14 + (98 − 96) / (104 − 96) = 14.25. This holds only while
 * the earned value lies between `before` and `after`, and those two must differ. The question text
 * names the second month as `month + 1`, so the two values have to belong to neighbouring months.
 * Dividing by month 18 gives a pace of about 0.79, and 30 planned months become 37.9.
 */
const earnedSchedule = curve.month + (curve.earned - curve.before) / (curve.after - curve.before);

/**
 * The float has to stay negative: the question text prints a minus sign of its own and then the
 * negated value, so a positive float would show two signs. The answer adds the float to the days
 * left before dividing, (140 − 14) / 140 = 0.90. Zero days left would divide by zero.
 */
const criticalPath = { daysLeft: 140, float: -14 };

/** Optimistic, most likely and pessimistic durations, in working days. */
const termination: Estimate = [10, 14, 27];
/**
 * The order within each triple matters, because the answer subtracts the first value from the last
 * and skips the middle one. A sixth of each range is that activity's standard deviation: 12 / 6 =
 * 2, 18 / 6 = 3 and 36 / 6 = 6. Since the activities are independent, their variances add up and
 * not their deviations, so `Math.hypot` takes the root of 4 + 9 + 36 and gives 7, where a plain
 * sum would give 11. A further activity enters both text and answer, but the word “Three” in the
 * question is fixed.
 */
const path: [string, Estimate][] = [
  ['foundations', [10, 14, 22]],
  ['erection', [20, 27, 38]],
  ['testing', [30, 41, 66]],
];

/**
 * Choice questions carry a zero-based position in `opts` as their key, while calculated ones carry
 * a number and a tolerance `tol` in the unit of that answer: 60,000 is in AED, 0.3 in months. Some
 * texts give a figure that the answer doesn't need. For the switchgear the planned value plays no
 * part: 14.4 / 16 million is an efficiency of 0.9, and 36 million / 0.9 gives 40,000,000. On the
 * cable route 45.5 / 49 gives 0.93, whereas dividing by the planned 52 would give 0.875, further
 * away than the tolerance of 0.012.
 */
export const controllingQuestions: FinalQuestion[] = [
  {
    type: 'mcq',
    q: 'Every month a site takes its earned value from the cost ledger: what has been spent counts as earned. <b>What does the cost index show?</b>',
    opts: [
      'It rises from month to month, because more and more is spent.',
      'It stays at 1.00, whatever the work really costs.',
      'It equals the schedule index, because both come from one ledger.',
      'It falls below 1.00 as soon as an invoice is late.',
    ],
    a: 1,
  },
  {
    type: 'calc',
    q: `On a cable route, work worth AED ${route.planned} million was planned by today. Work worth AED ${route.earned} million has been done, and it has cost AED ${route.actual} million. <b>What is the cost performance index?</b> Answer with two decimals.`,
    a: roundTo(route.earned / route.actual, 2),
    tol: 0.012,
  },
  {
    type: 'calc',
    q: `The switchgear package has a budget of AED ${money(switchgear.budget)}. To date, AED ${money(switchgear.planned)} was planned, AED ${money(switchgear.earned)} is earned and AED ${money(switchgear.actual)} has been spent. The cost efficiency so far continues. <b>What will the package cost in the end?</b> Answer in AED, not in millions.`,
    a: roundTo(switchgear.budget / (switchgear.earned / switchgear.actual), 0),
    tol: 60_000,
  },
  {
    type: 'calc',
    q: `Of a budget of AED ${recovery.budget} million, AED ${recovery.actual} million has been spent, and AED ${recovery.earned} million is earned. <b>Which cost efficiency does the remaining work need if the budget is to hold?</b> Answer as an index with two decimals.`,
    a: roundTo((recovery.budget - recovery.earned) / (recovery.budget - recovery.actual), 2),
    tol: 0.012,
  },
  {
    type: 'mcq',
    q: 'A substation is finished four months late, with its whole scope built. <b>What does the conventional schedule index, SPI, say on the last day?</b>',
    opts: [
      '1.00, because in the end everything planned has been earned',
      'Less than 1.00, by the share that four months are of the planned time',
      'More than 1.00, because the last months earned more than was planned for them',
      'Whatever it said at the planned finish, because planned value ends there',
    ],
    a: 0,
  },
  {
    type: 'calc',
    q: `A project is planned to take ${curve.plannedMonths} months. At the end of month ${curve.now}, AED ${curve.earned} million is earned. The plan had AED ${curve.before} million for the end of month ${curve.month} and AED ${curve.after} million for the end of month ${curve.month + 1}. <b>How many months will the project take if it keeps its pace in time?</b> Use earned schedule and answer with one decimal.`,
    a: roundTo(curve.plannedMonths / (earnedSchedule / curve.now), 1),
    tol: 0.3,
  },
  {
    type: 'mcq',
    q: 'On a copy of the programme you add 600 days to an activity early on the critical path and reschedule. The project’s finish does not move. <b>What have you found?</b>',
    opts: [
      'A project with at least 600 days in reserve',
      'A sound critical path that absorbs a long delay',
      'A test done wrongly: the days belong on the last activity',
      'A missing link further on, or a constraint that holds the finish',
    ],
    a: 3,
  },
  {
    type: 'calc',
    q: `The critical path has ${criticalPath.daysLeft} working days left to run, with a total float of −${-criticalPath.float} days against the contract date. <b>What is the critical path length index, CPLI?</b> Answer with two decimals.`,
    a: roundTo((criticalPath.daysLeft + criticalPath.float) / criticalPath.daysLeft, 2),
    tol: 0.006,
  },
  {
    type: 'calc',
    q: `The jointers expect ${termination[1]} days for the cable terminations, ${termination[0]} if all goes well and ${termination[2]} if it does not. <b>What is the expected duration by the three-point (PERT) formula, in days?</b> Answer with two decimals.`,
    a: roundTo((termination[0] + 4 * termination[1] + termination[2]) / 6, 2),
    tol: 0.02,
  },
  {
    type: 'calc',
    q: `Three activities follow one another. Their optimistic, most likely and pessimistic durations in days: ${path.map(([name, days]) => `${name} ${days.join(', ')}`).join('; ')}. They vary independently. <b>What is the standard deviation of the whole path, in days?</b> Answer with two decimals.`,
    a: roundTo(Math.hypot(...path.map(([, [optimistic, , pessimistic]]) => (pessimistic - optimistic) / 6)), 2),
    tol: 0.02,
  },
];

/**
 * The constants above can use this type before its declaration because types don't exist at run
 * time. The labels only document the positions and the compiler doesn't check the order of the
 * values, so a swapped triple would still compile and give a wrong answer. The PERT formula relies
 * on the middle value being the most likely one: (10 + 4 × 14 + 27) / 6 = 15.5.
 */
type Estimate = [optimistic: number, likely: number, pessimistic: number];
