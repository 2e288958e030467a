/*
 * Exports a lesson record on judging a schedule: a table of fourteen checks, a manual test of the
 * critical path, two indices, and the limits of such checking. The table is assembled from two
 * sources, the names and limits of the shared case and the list of findings below, joined by
 * position alone. The two lists therefore need the same length and the same order; inserting or
 * moving a check in one without the other would put a wrong explanation beside it, and a missing
 * finding would leave its cell undefined. The question at the end has its own figures, independent
 * of the examples in the body.
 */
import { roundTo } from '../../../../src/basics/numbers';
import { num } from '../../../pieces/numbers';
import { dcmaChecks } from '../../cases';
import type { CourseLesson } from '../../records';

/** What each of the fourteen checks finds, in their order. */
const findings = [
  'Activities without a predecessor or a successor',
  'Negative lags, which start work before its condition is met',
  'Waits that may hide work',
  'Links of other types, which are harder to follow',
  'Imposed dates that the logic cannot move',
  'More than 44 days of total float, often for want of a successor',
  'Required dates that cannot be met',
  'More than 44 days in one piece, too long to measure',
  'Actual dates after the data date, forecasts before it',
  'Work to which nobody and nothing is assigned',
  'Work due by now that is, or will be, finished after its baseline date',
  'Whether a large delay reaches the end of the project',
  'Whether the time that is left is enough',
  'Whether work gets finished as fast as planned',
];

/** The programme of the question, in working days. */
const asked = { left: 175, late: 27 };
/**
 * The delay is kept as a positive number and subtracted, which equals adding a float of −27: (175
 * − 27) ÷ 175 = 148 ÷ 175, about 0.846. The question and the explanation put the minus sign in
 * front themselves, so storing −27 here would print two signs and push the index above 1. The time
 * left must not be zero, since it is the divisor. It stands below the line unchanged: dividing by
 * 175 + 27 instead would give about 0.73. The value stays unrounded until it is used, so that
 * nothing is lost before the last step.
 */
const cpli = (asked.left - asked.late) / asked.left;

/**
 * Places in the shared list count from 0, so the table adds 1 to number the checks from 1 to 14.
 * The body speaks of “Check 12” by number, and the twelfth finding is the one about a large delay,
 * so the order matters to the prose too. In the question, 0.846 is stored as 0.85; the tolerance
 * of 0.006 accepts both, but not 0.84. Some remarks in the explanation are fixed: “far below
 * 0.95”, and “more than 15%”, which is 27 ÷ 175, or 15.4%. Check them whenever the days change.
 */
export const scheduleQuality: CourseLesson = {
  id: 'L14',
  lvl: 3,
  t: 'Schedule quality',
  sub: 'The fourteen DCMA checks, a test of the critical path, two indices, and what no check can see',
  body: [
    {
      p: 'The DCMA, which oversees contracts for the United States Department of Defense, condensed its experience with bad schedules into fourteen checks. They have spread far beyond it. Client reviewers run them on every file that they receive: it takes minutes, and a network that fails them cannot be trusted with a date. The percentages are shares of the activities, or of the links, that are not finished yet.',
    },

    { h: 'Fourteen checks and their thresholds' },
    { ig: 'dcma' },
    {
      tbl: [
        ['#', 'Check', 'Threshold', 'What it finds'],
        dcmaChecks.map(({ name, limit }, place) => [String(place + 1), `<b>${name}</b>`, limit, findings[place]]),
      ],
    },
    { w: 'dcma' },

    { h: 'The critical path test' },
    {
      p: 'Check 12 is the one that you do by hand, and it tells you most. It asks whether the network calculates at all:',
    },
    {
      ol: [
        '<b>Copy the file.</b> You are about to ruin it.',
        '<b>Choose an activity</b> early on the critical path that is not finished yet.',
        '<b>Add 600 working days</b> to its remaining duration.',
        '<b>Reschedule.</b>',
        '<b>See how far completion has moved.</b>',
      ],
    },
    {
      p: 'If it moves by 600 working days, the logic holds from there to the end. If it moves by less, something in between gives way: a constraint, a missing link, a chain that ends in nothing. Go along the path from your activity, one successor at a time. Where one moves by less than the one before it, you have found the fault. If that is completion itself, somebody has typed the date.',
    },
    {
      ok: [
        'Why so many days',
        'Ten days can vanish in ordinary float and prove nothing. No sound network has 600 days of float, so whatever is missing at the end was lost to a defect.',
      ],
    },

    { h: 'CPLI: is there enough time?' },
    {
      fx: `       path length + float
CPLI = ───────────────────
           path length`,
    },
    {
      p: 'The path length counts the working days from the data date to the forecast completion. The float is the total float of that path, against the required completion. At 1.00, the time left is exactly enough. Above 1.00 there are days to spare; below, days are missing. The check demands at least 0.95. The thought behind it: good management may regain up to 5% of the time that is left, and more than that takes a recovery plan (lesson 3.5).',
    },
    {
      fx: `200 days to go, 14 days late
(200 − 14) ÷ 200 = <b>0.93</b>
below 0.95: the check fails`,
    },

    { h: 'BEI: does anything get finished?' },
    {
      fx: `      tasks finished by now
BEI = ─────────────────────
       due by the baseline`,
    },
    {
      p: 'The baseline execution index is blunt: a signboard counts as much as a transformer. But it is hard to flatter, because a task is finished or it is not. If 410 tasks should be finished and 369 are, BEI is 0.90, whatever the S-curve says.',
    },
    {
      tbl: [
        ['BEI', 'Reading'],
        [
          ['1.00 or more', 'Tasks are finished as fast as planned'],
          ['0.95 to 1.00', 'The check passes; watch the trend'],
          ['0.80 to 0.95', 'Much is begun and little finished'],
          ['Below 0.80', 'The site no longer follows this plan'],
        ],
      ],
    },

    { h: 'What no check can see' },
    { p: 'The checks test the mechanics. A programme can pass all fourteen and still be nonsense:' },
    {
      ul: [
        '<b>The method may not work.</b> The transformer is lifted in before there is a road for the crane.',
        '<b>The durations may be impossible.</b> Three days for a GIS bay fail no check.',
        '<b>The people may not exist.</b> Assigned is not the same as available.',
        '<b>Something may be missing.</b> An activity that nobody thought of has no faulty logic.',
      ],
    },
    {
      warn: [
        'Reviewers know the cosmetic cures',
        'A lead can be hidden in a shorter duration, and an imposed date in a dummy activity that is just long enough. The check passes, and what was wrong can no longer be found. But a reviewer who meets an activity called “Allowance 3”, with 37 days and no crew, will open every other one.',
      ],
    },
    {
      say: [
        'Planning reviewer, project management consultant',
        'All fourteen were green. In the same file, the cable was energised two weeks before it was ordered.',
      ],
    },
    {
      tip: [
        'Submit your own assessment',
        'In P6, the log of the scheduling run lists the open ends, and filters on total float, duration and constraint find most of the rest. Give each exception a line with its reason, and enclose the list with the baseline (lesson 2.1). When the reviewer’s comments come back, answer them in the same list, one by one: what was changed, or why it stays.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `The critical path of a programme has ${asked.left} working days to go, and its total float is −${asked.late} days. <b>What is the CPLI?</b> Answer to two decimal places.`,
    a: roundTo(cpli, 2),
    tol: 0.006,
    unit: '',
    hint: 'Add the float to the length of the path, mind its sign, and divide by the length of the path.',
    why: `(${asked.left} − ${asked.late}) ÷ ${asked.left} = ${asked.left - asked.late} ÷ ${asked.left} = <b>${num(cpli)}</b>. That is far below 0.95: more than 15% of the time that is needed does not exist, and the date will not be met without a change of plan. The length of the path stays below the line as it is, without the float.`,
  },
};
