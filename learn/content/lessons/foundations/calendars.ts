/*
 * Exports a lesson record on working time: what a calendar fixes, how hours turn into days and
 * back, which breaks are overlooked, and which work needs which pattern. The figures of the
 * question are kept apart from the body, in a constant that mixes units, with the span in hours
 * and the breaks in minutes. Two steps lead from there to the answer: the breaks are summed in
 * minutes, then converted and deducted from the span. The examples in the body, such as the day
 * from 07:00 to 17:00, are fixed text and do not change with the question.
 */
import { roundTo } from '../../../../src/basics/numbers';
import type { CourseLesson } from '../../records';

/** The working day of the question: hours from the gate’s opening to its closing, and breaks in minutes. */
const asked = { gross: 10.5, lunch: 60, teas: 2, tea: 20 };
/**
 * The total stays in minutes: 60 + 2 × 20 = 100. The tea breaks are held as a number and a length,
 * because the question and the explanation print both. Forgetting them is the slip that the hint
 * is aimed at; with lunch alone, the day would come to 9.5 hours. With no tea breaks the product
 * is zero and the sum still holds, though the texts would go on mentioning them.
 */
const breaks = asked.lunch + asked.teas * asked.tea;
/**
 * Minutes become hours here, before the subtraction, since the span is in hours: 10.5 − 100 ÷ 60 =
 * 10.5 − 1.67, about 8.83. Leaving out the division would deduct 100 hours and give a negative
 * day. The value is kept unrounded, and each text rounds it to the places it needs. The breaks
 * together have to stay shorter than the span.
 */
const net = asked.gross - breaks / 60;

/**
 * The answer is stored as 8.8, and the tolerance of 0.05 also lets the more exact 8.83 pass, while
 * 9.5, the result without the tea breaks, fails. The times 06:30 and 17:00 are written out in both
 * the question and the explanation, so they must be changed by hand together with the 10.5 hours
 * of the constant. The closing remark “almost a fifth longer” is fixed too. It comes from 10.5 ÷
 * 8.83, about 1.19, and needs a fresh look when the span or a break changes. The explanation
 * rounds the breaks to 1.67 for display, and its subtraction still agrees with the 8.83 it shows.
 */
export const calendars: CourseLesson = {
  id: 'L6',
  lvl: 1,
  t: 'Working time',
  sub: 'Days, hours and the conversion between them, forgotten breaks, and calendars for work that never sleeps',
  body: [
    {
      p: 'Thirty working days are six weeks on a five-day week, five weeks on a six-day week, and a little over four on a seven-day week. Put the wrong calendar behind 500 activities, and all 500 are wrong in the same direction.',
    },

    { h: 'The three things that a calendar fixes' },
    {
      ul: [
        '<b>Working days.</b> Which days of the week count, and which are holidays.',
        '<b>Working hours.</b> From when to when people work, and when they pause.',
        '<b>Hours per day.</b> The number by which hours are turned into days, each time that you type or read a duration.',
      ],
    },
    {
      p: 'Mistakes in the first two are easy to see: a bar that runs through a holiday looks wrong. The third is invisible, and does the most damage, because it changes every duration of the programme at once.',
    },

    { h: 'Hours stored, days shown' },
    {
      p: 'P6 keeps durations in hours. You type days, and it multiplies them by the hours per day in its administrative settings; it shows days, and has divided by the same number. The calendar of our site has 10 hours a day, and the setting still says 8. You type 10 days, and then the site works 10 days:',
    },
    {
      fx: `typed   10 days ×  8 h =  80 h
planned   80 h  ÷ 10 h =   <b>8 days</b>

worked  10 days × 10 h = 100 h
shown    100 h  ÷  8 h = <b>12.5 days</b>`,
    },
    {
      warn: [
        'Two numbers that have to agree',
        'The hours per day in the settings must equal the working day of the calendars. Where calendars differ, as between the site and the design office, no single number fits all. Let P6 take the number from each activity’s own calendar, an option beside that setting, or use that of the calendar with the most work on it. State the choice in the basis of schedule.',
      ],
    },
    { w: 'cal' },

    { h: 'The break that nobody deducted' },
    {
      p: 'Where do these 10 hours come from? Lesson 1.3 reckoned with them too. The gates open at 07:00 and close at 17:00, and somebody entered just that. The calendar now believes in 10 hours of work. The crew believes in lunch:',
    },
    {
      fx: `07:00 to 17:00     10 h  gross
lunch            −  1 h
                 ──────
                    <b>9 h</b>  net`,
    },
    { ig: 'calday' },
    {
      p: 'The programme counts on 10 hours of output where 9 are worked, so the work takes about 11% longer than planned. The 6 days of terminations in lesson 1.3 are really 240 ÷ (4 × 9) = 6.7. On a job of 24 months that is more than two and a half months, and not one activity looks wrong.',
    },
    {
      p: 'Enter the day as it is worked: one block from 07:00 to 12:00, a second from 13:00 to 17:00. The calendar then knows how much is done in a day, and also when the site is empty, which counts as soon as commissioning is planned by the hour.',
    },
    {
      tip: [
        'A check that takes a minute',
        'Open the site calendar, add up the blocks of a normal day, and hold the sum against the hours-per-day setting. If they differ, ask with which of the two the durations were typed.',
      ],
    },

    { h: 'Different patterns for different work' },
    {
      p: 'A substation manages with about five calendars. With twenty, it takes an hour to find out why a bar ends on a Tuesday.',
    },
    {
      tbl: [
        ['Calendar', 'What works on it', 'Pattern'],
        [
          ['Site', 'Civil works, erection, cabling', '6 days of 9 hours'],
          ['Engineering', 'Drawings, reviews, approvals', '5 days of 8 hours'],
          ['Continuous', 'Curing, drying, settling of oil, pumping of groundwater', '7 days of 24 hours'],
          ['Procurement', 'Manufacture and shipping, quoted in calendar weeks', '7 days of 8 hours'],
          ['Commissioning', 'Energisation and tests that need the grid', 'The outages that the grid operator grants'],
        ],
      ],
    },
    {
      p: 'Curing belongs on the continuous calendar. On a six-day calendar, 7 days of curing include a day off on which the concrete is apparently not allowed to harden, and they end a day late, at every foundation. Mind the conversion here as well: 7 days typed at 9 hours are 63 hours, and a calendar of 24 hours has used these up on the third day. Type 168 hours, or let each calendar convert by its own number.',
    },
    {
      ok: [
        'Ask what sets the pace',
        'If the activity waits for a crew, give it the calendar of the crew. If it waits for physics, give it the clock. Who does the work is beside the point: the same people pour the concrete on the site calendar and wait for it on the continuous one. A lag has a calendar too; P6 chooses it in the scheduling options, for all lags at once.',
      ],
    },

    { h: 'The first thing that a reviewer tests' },
    { p: 'Experienced reviewers open the calendars before they look at a single bar. They have three reasons:' },
    {
      ol: [
        '<b>It is cheap.</b> Five calendars take ten minutes, 2,140 activities a week.',
        '<b>Its errors are systematic.</b> A wrong duration spoils one activity. A wrong calendar moves all that stands on it, always the same way.',
        '<b>It shows intent.</b> A programme that works through every public holiday was made to fit a date.',
      ],
    },
    {
      say: [
        'Planning reviewer, client’s consultant',
        'One calendar was called ‘Site new final 2’, with the seventh day switched on from March. March was also the month in which the project stopped being forecast late.',
      ],
    },
    {
      p: 'Enter the public holidays for the whole length of the contract. Those that follow the moon are announced only shortly before, so enter the expected days, and mark them as estimates in the basis of schedule. In the Gulf, the shorter days of Ramadan and the midday ban of the summer months belong in the site calendar too.',
    },
  ],
  check: {
    type: 'calc',
    q: `A site works from 06:30 to 17:00. Lunch takes ${asked.lunch} minutes, and there are ${asked.teas} tea breaks of ${asked.tea} minutes each. All breaks are unpaid, and nobody works during them. <b>How many net working hours does the day have?</b> Answer in hours, to one decimal place.`,
    a: roundTo(net, 1),
    tol: 0.05,
    unit: 'hours',
    hint: 'Start with the gross span, then take off every break, the tea breaks too.',
    why: `From 06:30 to 17:00 are ${asked.gross} hours gross. The breaks take ${asked.lunch} + ${asked.teas} × ${asked.tea} = ${breaks} minutes, or ${roundTo(breaks / 60, 2)} hours. That leaves ${asked.gross} − ${roundTo(breaks / 60, 2)} = <b>${roundTo(net, 2)} hours</b>, ${roundTo(net, 1)} to one decimal place. With ${asked.gross} in the calendar, work would take almost a fifth longer than planned.`,
  },
};
