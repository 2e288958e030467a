/*
 * Builds the level 2 review, in which the reader judges a submitted baseline. The counts of the
 * file feed the table of the brief, and the same counts run through the contract's tests to give
 * the options and the answer of the first stage. The points of the curve fill a second table and
 * supply the figures of the later stages. Everything is worked out once at load, from the top
 * down, so the counts must stand before the tests and the curve before the values taken from it.
 * The tag, the contract's limits in the tip and the answers of stages 2 to 5 are written by hand.
 */
import { money, pc } from '../../pieces/numbers';
import type { LevelReview } from '../records';

/** What the contractor's file holds. */
const file = {
  activities: 2140,
  openEnds: 171,
  long: 193,
  highFloat: 290,
  negativeFloat: 0,
  constrained: 34,
  unresourced: 310,
  invalidDates: 0,
  links: 3880,
  finishToStart: 3570,
  lags: 155,
  leads: 23,
};

/** The tests that the contract demands, and whether the file passes them. */
const tests: [name: string, isPassed: boolean][] = [
  ['Missing logic', file.openEnds <= 0.05 * file.activities],
  ['Lags', file.lags <= 0.05 * file.links],
  ['Leads', file.leads === 0],
  ['Finish-to-start links', file.finishToStart >= 0.9 * file.links],
  ['Long durations', file.long <= 0.05 * file.activities],
  ['High float', file.highFloat <= 0.05 * file.activities],
  ['Hard constraints', file.constrained <= 0.05 * file.activities],
  ['Negative float', file.negativeFloat === 0],
  ['Resources', file.unresourced === 0],
  ['Invalid dates', file.invalidDates === 0],
];
/**
 * Collects the places of the failed tests, counted from zero, in the form that a question with
 * several right options expects. `flatMap` drops a passed test by returning an empty list and
 * keeps the place of a failed one. Open ends, 171 against a limit of 107, fail, while 155 lags
 * against 194 pass. The result is [0, 2, 4, 5, 8]: logic, leads, long durations, high float and
 * resources. The options of stage 1 come from the same array, so places and names stay in step if
 * the tests are reordered. The explanation names these five by hand, so a count that crosses its
 * limit needs new wording there.
 */
const failed = tests.flatMap(([, isPassed], place) => (isPassed ? [] : [place]));

/** Cumulative planned progress in per cent, and the average number of people on site in the four months before. */
const curve: [month: number, progress: number, people: number][] = [
  [4, 2, 60],
  [8, 6, 120],
  [12, 12, 190],
  [16, 24, 260],
  [20, 48, 320],
  [24, 100, 340],
];
/**
 * Takes values by position, not by month: three rows are skipped, then come months 16, 20 and 24.
 * A row added or removed before them would shift every name to another month without a type error.
 * The names receive 24% for month 16, 48% and 320 people for month 20, and 340 people for the end.
 * Stage 3 says that more than twice the work is left for the last four months: 100 − 48 = 52%
 * against 48 − 24 = 24%. That wording holds only while the first figure is more than double the
 * second.
 */
const [, , , [, atMonth16], [, atMonth20, crewBefore], [, , crewAtEnd]] = curve;
/**
 * With 24% planned by month 16 this is 76, the share named in the right option of stage 3. It
 * relies on the curve ending at 100%, as the last row does and as the explanation of stage 2 says.
 */
const leftAtMonth16 = 100 - atMonth16;

/**
 * In stage 1 both `pick` and `a` come from `failed`, so they cannot disagree. In the other stages
 * the places are typed and count from zero: [0, 2, 3, 5] in stage 2 are the first, third, fourth
 * and sixth options. Moving an option there means changing `a`, and in stage 4 also the letters C
 * and D in the explanation. The stage headings carry their number and the total, which the content
 * tests compare with the length of `stages`, so adding a stage means renumbering all of them.
 */
export const baselineReview: LevelReview = {
  id: 'B2',
  lvl: 2,
  name: 'THE SUBMITTED BASELINE',
  tag: '2,140 activities · 3,880 relationships · one reply',
  intro:
    'You sit on the client’s side of the 220/33 kV substation: AED 300 million, 24 months. The contractor has submitted a baseline, and the engineer wants your opinion before answering. The file opens without an error message. That is the best that anybody has said about it so far.',
  brief: [
    { h: 'What the file holds' },
    {
      tbl: [
        ['Activities', 'Number', 'Links and settings', 'Value'],
        [
          ['All', money(file.activities), 'Relationships', money(file.links)],
          [
            'Without predecessor or successor',
            `${file.openEnds}`,
            'Of these, finish-to-start',
            money(file.finishToStart),
          ],
          ['Longer than 44 working days', `${file.long}`, 'With a lag', `${file.lags}`],
          ['With more than 44 days of float', `${file.highFloat}`, 'With a lead', `${file.leads}`],
          ['With negative float', `${file.negativeFloat}`, 'From deliveries to installation', 'none'],
          ['With a hard constraint', `${file.constrained}`, 'Calendars', 'one, seven days a week'],
          ['Without resources', `${file.unresourced}`, 'Project completion', 'fixed by “must finish on”'],
          ['With invalid dates', `${file.invalidDates}`, 'Progress measured by', 'elapsed duration'],
        ],
      ],
    },
    { h: 'The planned S-curve' },
    {
      tbl: [
        ['End of month', 'Planned progress', 'People on site, four-month average'],
        curve.map(([month, progress, people]) => [`${month}`, `${progress}%`, `${people}`]),
      ],
    },
    {
      tip: [
        'What the contract allows',
        'At most 5% of the activities may lack logic, last longer than 44 working days, have more than 44 days of float or carry a hard constraint. At most 5% of the relationships may have a lag, and at least 90% must be finish-to-start. Leads, negative float, invalid dates and activities without resources are not allowed at all. The site works six days a week.',
      ],
    },
  ],
  stages: [
    {
      type: 'multi',
      q: '<b>Stage 1 of 5.</b> Hold the file against the contract’s limits. Which tests does it fail?',
      opts: tests.map(([name]) => name),
      pick: failed.length,
      a: failed,
      why: `Of the activities, ${pc(file.openEnds / file.activities)} lack logic, ${pc(file.long / file.activities)} are too long and ${pc(file.highFloat / file.activities)} have too much float, where 5% is the limit. ${file.leads} leads and ${file.unresourced} activities without resources are ${file.leads} and ${file.unresourced} too many. Lags belong to relationships: ${file.lags} of ${money(file.links)} are ${pc(file.lags / file.links)}, which passes. Divide them by the activities, and you reject the file for something that it does right.`,
    },
    {
      type: 'multi',
      q: '<b>Stage 2 of 5.</b> Percentages aside, how is the file built? Which four statements are true?',
      opts: [
        'Crews are planned to work on their day off.',
        'Most of the links start two activities together.',
        'Equipment can be installed before it is delivered.',
        'Completion keeps its date, however late the work is.',
        'The work goes on after the contract’s 24 months.',
        `A delay in up to ${file.openEnds} activities may push nothing.`,
      ],
      pick: 4,
      a: [0, 2, 3, 5],
      why: `The site works six days, the only calendar seven. No link leads from a delivery to an installation, so the bays can be erected while they are still at sea. “Must finish on” holds completion where it is. And an open end is a place where a delay gets lost. The other two are not true: ${pc(file.finishToStart / file.links, 0)} of the links are finish-to-start, and the curve reaches 100% in month 24.`,
    },
    {
      type: 'mcq',
      q: '<b>Stage 3 of 5.</b> Read the S-curve. What shape does it have, and what comes of it?',
      opts: [
        'A normal S: a slow start, a steep middle and a gentle end. Nothing comes of it.',
        'Front-loaded: the contractor is paid early and has little left to earn at the end.',
        `Back-loaded: nobody can be late until month 16, and then ${leftAtMonth16}% is still to do.`,
        'Linear: value has been spread evenly over time, so the curve says nothing.',
      ],
      a: 2,
      why: `After two thirds of the time, ${atMonth16}% is planned. Until then almost any progress is “on programme”. Then ${100 - atMonth20}% has to be done in the last four months, after ${atMonth20 - atMonth16}% in the four before: more than twice the work, with ${crewAtEnd} people instead of ${crewBefore}.`,
    },
    {
      type: 'mcq',
      q: '<b>Stage 4 of 5.</b> The contractor wants to measure progress by elapsed duration. Do you agree?',
      opts: [
        'Yes: time passes for all activities alike, so nobody can argue about it.',
        'No: an activity would gain progress every day, even if nobody worked on it.',
        'Yes, provided that the monthly report shows the money spent beside it.',
        'No: only invoices that have been paid can be checked by both sides.',
      ],
      a: 1,
      why: 'Elapsed duration measures the calendar, and the calendar is always on time. Ask for steps that somebody can inspect: trench dug, cable pulled, cable tested. Money spent (C) and invoices paid (D) say what work has cost or when it was paid, not how much of it is done. Elapsed time is good enough for site management and other support work that has no product.',
    },
    {
      type: 'multi',
      q: '<b>Stage 5 of 5.</b> The engineer will give three reasons for the rejection, and the contractor will fight each of them. Which three do you suggest?',
      opts: [
        `${money(file.activities)} activities are too many for a project of 24 months.`,
        'Missing links and a fixed completion date keep delays from showing.',
        `${pc(file.lags / file.links, 0)} of the relationships have a lag.`,
        `The last four months hold ${100 - atMonth20}% of the work, with hardly more people.`,
        'The programme uses all 24 months and keeps none in reserve.',
        'No activity has negative float, which is too good to be true.',
        'Progress by elapsed duration reports work that nobody has done.',
        `Progress starts slowly, with only ${curve[0][1]}% in the first four months.`,
      ],
      pick: 3,
      a: [1, 3, 6],
      why: 'Each of the three takes something away that the client needs for two years: a programme that shows delay, a plan that can be carried out, and a measure that tells the truth. The others are allowed by the contract or normal for any project. Put one of them into the letter, and the answer will be about that one.',
    },
  ],
};
