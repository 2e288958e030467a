/*
 * Builds a lesson on reporting in which some figures come from shared case data and the rest are
 * fixed text. On loading, the module takes a month and its earned value from one case, looks up
 * the planned value of the same month in another, and sets both into the section on the two gaps.
 * The opening paragraph draws on a daily rate of damages in the same way. The figures are fixed in
 * the strings once, when the lesson object is created, so the lookups have to come before it. The
 * closing question is plain text and uses none of them.
 */
import { dayRates, earnedScheduleCase, plannedValue } from '../../cases';
import type { CourseLesson } from '../../records';

/**
 * Both values come from the same case and belong together: what had been earned, and the month at
 * whose end it was measured. The text prints the earned value as AED million without converting
 * it, so it has to be in millions already, and in the same unit as the planned values from which
 * it is subtracted.
 */
const { earned, month } = earnedScheduleCase;
/**
 * The Map turns a list of pairs, month first and planned value second, into a lookup by month. If
 * a month occurred twice, the later pair would win. Keys are matched without conversion, so a
 * month stored as the text '5' would not be found under the number 5. The exclamation mark
 * satisfies the compiler and checks nothing at run time: for a month that is not in the list the
 * value is undefined, the paragraph would print that word, and the gap in money would read NaN.
 * The month of the case therefore has to be in the planned series.
 */
const planned = new Map(plannedValue).get(month)!;

/**
 * Calculated and typed figures stand side by side here. The damages are 28 days times the daily
 * rate, divided by a million and cut to one decimal: a rate of 100,000 would read 2.8. The
 * vertical gap is planned less earned, and the text expects it to be positive. The horizontal gap
 * is typed in as 10.2, “shortly after month 10” and “almost four months”, so a change to the case
 * data means reading these again: month 14, for instance, would leave 3.8. In the question, the 2
 * counts from zero and means the third option, and the explanation names the others by letter.
 */
export const reports: CourseLesson = {
  id: 'L11',
  lvl: 2,
  t: 'Reports that lead to decisions',
  sub: 'The S-curve and its shapes, gaps in money and in time, look-aheads, monthly reports, and the delay register',
  body: [
    {
      p: `Your report is read by somebody who has ninety seconds before the next meeting. In that time they have to see what is wrong, what it costs, and what you want them to decide: “The cable route waits for a road permit. Completion has moved by 28 days, or AED ${((28 * dayRates.damages) / 1e6).toFixed(1)} million in damages. Please call the municipality today.” Forty pages of activities in the order of their IDs take longer.`,
    },

    { h: 'Why progress forms an S' },
    {
      p: 'Add up the progress of almost any project month by month, and the curve forms an S. The reason is people. At first few of them have anything to work on. In the middle all trades have a front of their own. At the end, the last of them work on small things that take long.',
    },
    { ig: 'scurve' },
    {
      ul: [
        '<b>The toe.</b> Access, design, mobilisation. If it is steep, money has been loaded early.',
        '<b>The rise.</b> Most of the progress comes in the middle third of the time. A month lost here is the dearest of all.',
        '<b>The shoulder.</b> Tests, defects and documents. Adding people no longer helps much.',
      ],
    },
    {
      warn: [
        'Look for the highest bar',
        'Beneath the cumulative curve stands the progress of each month. The highest bar belongs in mid-project, at half to two thirds of the time. If the busiest month is the one before handover, the programme plans a crowd in a building that should be nearly empty.',
      ],
    },

    { h: 'Four shapes and what they tell' },
    {
      p: 'To draw the planned curve, take the weightage units of each month from the baseline (lesson 2.2), add them up, and divide by their total. Its shape says a good deal about how the planning was done:',
    },
    {
      tbl: [
        ['Shape', 'How it looks', 'What it usually means'],
        [
          [
            '<b>Normal</b>',
            'An even S, with its busiest month in the middle',
            'Planned from the work, and it can be manned',
          ],
          [
            '<b>Front-loaded</b>',
            'Steep early, flat late',
            'Value pulled forward to be paid early; with equipment sometimes rightly so',
          ],
          ['<b>Back-loaded</b>', 'Flat early, steep late', 'Already in trouble, and hoping for the last months'],
          ['<b>Linear</b>', 'A straight line', 'The total divided by the months; nobody planned it'],
        ],
      ],
    },
    {
      p: 'The straight line deserves the least trust. It arises when value is spread evenly over long activities, and it claims the same output for the first week as for the busiest. Train your eye: the explorer shows a curve and asks you for its shape.',
    },
    { w: 'scurve' },

    { h: 'Behind in money, behind in time' },
    {
      p: `When the actual curve runs below the planned one, there are two gaps between them. At the end of month ${month}, the GIS and equipment of our substation should have earned AED ${planned} million, the planned value (PV). Their earned value (EV) is ${earned}:`,
    },
    { ig: 'twogaps' },
    {
      ul: [
        `<b>The vertical gap</b> is AED ${planned - earned} million. It is called the schedule variance (SV), although it is an amount of money.`,
        `<b>The horizontal gap</b> is almost four months. The ${earned} million should have been earned shortly after month 10.`,
      ],
    },
    {
      p: `The second gap can be found with a ruler. Hold it level at what has been earned, go left until it meets the planned curve, and read the month beneath: it is 10.2, and ${month} have passed. Lead with that figure. Whoever hears of AED ${planned - earned} million asks whether that is much; whoever hears of almost four months asks what can be done. Lesson 3.2 turns the ruler into a calculation, the earned schedule (ES).`,
    },

    { h: 'Plans for the next weeks' },
    { p: 'A site works from what comes next. Three horizons are enough:' },
    {
      tbl: [
        ['Horizon', 'For whom', 'What for'],
        [
          ['Two weeks', 'Foremen and crews', 'Who works where, and with what'],
          ['Four weeks', 'Section managers', 'Permits, material and access in time'],
          ['Eight to twelve weeks', 'Project manager, procurement', 'What has to be ordered or decided now'],
        ],
      ],
    },
    {
      ok: [
        'List what stands in the way',
        'Filter the programme for what starts or runs in the next weeks, and write beside each activity what is still missing: a drawing, a permit, a crane. Give each of these a name and a date: “Road permit, Omar, 14 May.” Without that list, a look-ahead is a weather forecast.',
      ],
    },

    { h: 'The weekly and the monthly report' },
    {
      p: 'The <b>weekly report</b> is for the people who run the job. One page holds what was planned, what was done, what got in the way, and what happens next week. It may be blunt.',
    },
    {
      p: 'The <b>monthly report</b> is a document under the contract; the FIDIC forms want it within seven days of the end of the month. It states the progress, the forecast, the critical path, and the delays with their causes. Write each sentence as if a stranger were to read it aloud in four years, because in a dispute somebody will.',
    },
    {
      say: [
        'Delay expert, arbitration practice',
        'I once saw a claim for 90 days fail on a single line of the contractor’s own monthly report. It said: ‘No delays this month.’',
      ],
    },

    { h: 'The delay register' },
    {
      p: 'Keep one list of everything that has delayed the project or could delay it. Each event has a row: what happened and on which day, what caused it and who is responsible, which activities it touches, its impact in days, the notice that was given, and where the matter stands. “12 February: no access to the site, the client has no permit yet. Employer. Earthworks. 14 days so far. Letter 0147 of 26 February. Open.”',
    },
    {
      p: 'Begin it in the first week, when there is hardly anything to enter. What decides the claim in the third year looks like a nuisance in the first: a gate that stayed locked for two days, a drawing that came back late.',
    },
    {
      tip: [
        'Half an hour a week',
        'Go through the register with the site and the commercial team. Ask two questions of each new entry: does it touch the critical path, and does it need a notice? The FIDIC forms leave 28 days for that, and they have begun to run (lesson 4.1).',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'A contractor who builds the foundations and the control building, and supplies no equipment, submits a baseline. It earns 70% of its value in the first half of the time, while its manpower peaks two months before completion. <b>You review it. How do you respond?</b>',
    opts: [
      'Accept it, since value and manpower need not follow the same curve.',
      'Accept it, and ask for more people in the first half of the project.',
      'Return it, since the money runs ahead of the work and leaves a crowd for the end.',
      'Return it, since a baseline should earn the same value in each month.',
    ],
    a: 2,
    hint: 'Ask who does the work that is paid in the first half, and where all those people stand in the last months.',
    why: 'The value is front-loaded and the work is back-loaded. If most of the people come at the end, most of the work does too, so the early value is paid for something that has not been built, and the last months cannot be manned. The two curves may part where costly equipment is paid on delivery, but this contractor has none (A). More people early would not fit the sequence that the contractor has planned (B). The same value each month is a straight line, the least credible shape of all (D).',
  },
};
