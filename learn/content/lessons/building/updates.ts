/*
 * Builds the lesson on the monthly progress update as one constant object: text blocks in reading
 * order, followed by a calculation question. The figures of that question start from one small
 * record of lengths and days, from which a rate, a rest and a remaining duration are derived in
 * turn. These values go into the question, the expected result and the explanation, so a change to
 * the record reaches all three. The worked examples in the body are typed out by hand and don't
 * follow it. Everything is evaluated once, when the module loads, so the derived constants have to
 * stand above the lesson.
 */
import { money } from '../../../pieces/numbers';
import type { CourseLesson } from '../../records';

/** The cable tray of the question, in metres and days. */
const asked = { length: 1800, planned: 45, elapsed: 24, installed: 540 };
/**
 * Metres a day actually achieved: 540 ÷ 24 = 22.5. The planned pace would be 1800 ÷ 45 = 40, and
 * the question turns on not using that one. The explanation prints this value without rounding, so
 * choose inputs that divide to a short decimal; 550 m in 24 days would put a long fraction into
 * the sentence. The elapsed days must not be zero, because the division would then give Infinity,
 * or NaN with nothing installed, instead of raising an error.
 */
const rate = asked.installed / asked.elapsed;
/**
 * 1800 − 540 = 1260 m. The explanation shows it twice, once as the rest and once as the dividend
 * of the last division. It has to stay positive for the question to make sense: with more
 * installed than the full length, both this and the remaining duration would turn negative, and
 * nothing here stops that.
 */
const left = asked.length - asked.installed;
/**
 * 1260 ÷ 22.5 = 56 days, measured from the data date and not from the start of the work. The same
 * number is the expected result and is printed in the explanation, where it is set against the 45
 * − 24 = 21 days left by the calendar; the gap is 56 − 45 + 24 = 35 days. The question asks for
 * whole days and nothing rounds here, so the inputs themselves must give a whole number. With
 * nothing installed the rate is zero and this becomes Infinity.
 */
const remaining = left / rate;

/**
 * The order of the blocks matters, because the prose announces what follows it: three rules, eight
 * steps, six log entries. Add or drop an entry and the count in the text must change too. Two
 * examples are typed by hand. The trench gives 36 ÷ 25% = 144 days in all, so 108 remain by rate
 * and 24 by calendar. The out-of-sequence case gives 9 + 17 = 26 days against 17, and those
 * results come back in the table and in the warning about 9 days gained. Change an input and each
 * of these places has to be reworked.
 */
export const updates: CourseLesson = {
  id: 'L10',
  lvl: 2,
  t: 'The monthly update',
  sub: 'The data date, eight steps in a fixed order, honest remaining durations, and work done out of sequence',
  body: [
    {
      p: 'An update that takes an hour is a form that has been filled in. One that takes three days, with a walk through the site and two awkward conversations, usually ends with somebody deciding something. Only the second kind keeps the programme a forecast.',
    },

    { h: 'The line between record and forecast' },
    {
      def: [
        'Data date',
        'The day up to which the programme holds what has happened, and from which on it holds what is expected.',
      ],
    },
    {
      p: 'Left of the data date lies history, right of it the plan. Look at its time of day as well: a data date at the start of the 25th leaves out what was done on the 25th. Three rules keep the two sides apart:',
    },
    {
      ul: [
        '<b>No remaining work before it.</b> Nothing can still be done last week. A finish that is calculated from there comes out too early.',
        '<b>No actual dates after it.</b> An actual start next Monday is a wish, and the programme treats it as a fact.',
        '<b>The same day as the progress.</b> If the data date is the 25th and the cable was measured on the 18th, a week of work is missing, and looks like a delay.',
      ],
    },
    { ig: 'datadate' },

    { h: 'Eight steps, always in this order' },
    {
      p: 'Do the same things in the same order every month. Each step needs what the one before has settled:',
    },
    {
      ol: [
        '<b>Fix the cut-off.</b> Agree on the data date, and tell everyone who reports.',
        '<b>Collect the progress of that day.</b> Walk the site with the foremen, with last month’s figures in your hand.',
        '<b>Copy last month’s file.</b> The collected progress goes into the copy; the original stays as it was reported.',
        '<b>Enter actual dates and percentages</b> for all that has started or finished. The dates come from the daily reports, not from memory.',
        '<b>Judge the remaining durations</b> of the work that is now under way.',
        '<b>Move the data date and reschedule.</b> In P6 both are done in the dialog that F9 opens.',
        '<b>Read the log</b> of that run, and mend what it reports, before you look at a single date.',
        '<b>Analyse, report and record.</b> Say what has moved, why, and what should be done. New delays go into the register.',
      ],
    },

    { h: 'How long the rest will take' },
    {
      p: 'Let the software update the progress by itself, and it takes the original duration less the time that has passed. It assumes that the rest will go to plan, because it has not been outside. The trench of lesson 2.3 was planned for 60 days; 36 have passed, and 25% is dug. At that rate the whole trench takes 36 ÷ 25% = 144 days. So what is left?',
    },
    {
      fx: `by calendar   60 − 36 =  <b>24 days</b>
by rate      144 − 36 = <b>108 days</b>`,
    },
    {
      ok: [
        'Spend your time on the activities that drive',
        'An afternoon is too short to judge 400 open activities. Take the thirty that drive completion or soon could, and talk each of them through with the person who does the work. Has the rock ended? Is a second excavator coming? The answer usually lies between the two figures, and now you know why.',
      ],
    },

    { h: 'What the log tells you' },
    {
      p: 'A scheduling run writes a log that hardly anybody opens. Read it before the dates, because every entry means that some date is not what it seems. Programs differ in what they list; look for all six, and filter for those that yours leaves out:',
    },
    {
      tbl: [
        ['The log reports', 'It means', 'What to do'],
        [
          ['Loops', 'A waits for B, and B waits for A', 'Find the wrong link; until then nothing is calculated'],
          ['Open ends', 'Nothing pushes the activity, or it pushes nothing', 'Link it, or note why not'],
          [
            'Out-of-sequence progress',
            'Work began before its predecessor allowed it',
            'Correct the link if the site was right',
          ],
          ['Actual dates after the data date', 'The future has been reported as done', 'Correct the date'],
          ['Constraints', 'Dates that the network did not calculate', 'Remove each, or justify it'],
          ['Negative float', 'An imposed date cannot be met', 'Report it, with the chain that causes it'],
        ],
      ],
    },
    {
      tip: [
        'Keep the logs',
        'Store each month’s log beside its file. If the entries rise from 12 to 140 between two updates, something was done to the programme, and that is easier to find out now than in two years.',
      ],
    },

    { h: 'Work done out of sequence' },
    {
      p: 'The programme says that the trench comes first and the cable after it. The cable crew has started all the same, in a stretch that was open. That happens every month. When will the rest of the cable be laid? The scheduling options have two answers that are in common use, and these lead to two completion dates. Say that 9 days of trench are left, and 17 of cable:',
    },
    { ig: 'retained' },
    {
      p: '<b>Retained logic</b> keeps the link for what remains: the rest of the cable waits until the whole trench is finished, and ends in 9 + 17 = 26 days. The forecast is later, and easy to defend, because it follows the logic that everyone agreed to.',
    },
    {
      p: '<b>Progress override</b> drops the link once work has begun: the rest of the cable goes on at once, and ends in 17 days. That is often what crews do, as long as there is open trench in front of them. It also drops the links that still hold, and then the programme lays cable where there is no trench. Better than either is the right logic: tie the two crews by SS and FF (lesson 1.4), and nothing is out of sequence.',
    },
    {
      tbl: [
        ['', 'Retained logic', 'Progress override'],
        [
          ['Links', 'Hold until the work is finished', 'End when the work begins'],
          ['Cable ends', 'In 26 days', 'In 17 days'],
          ['Best for', 'Contract programmes and delay analysis', 'The short-term plan of one team'],
          ['Risk', 'Too late where the order no longer matters', 'Too early where it still does'],
        ],
      ],
    },
    {
      warn: [
        'Never switch between two updates',
        'Our cable would end 9 days earlier, without another metre being laid. Reviewers compare the settings before they compare the dates, and one who finds a switch will wonder what else was changed. Choose one, and state it in every report.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `The cable tray in the control building is ${money(asked.length)} m long and was planned for ${asked.planned} days. After ${asked.elapsed} days, ${asked.installed} m are installed, and nothing suggests that the rest will go faster. <b>What remaining duration do you enter?</b> Answer in whole days.`,
    a: remaining,
    tol: 1,
    unit: 'days',
    hint: 'How many metres a day has the crew installed so far, and how many metres are left?',
    why: `The crew has installed ${asked.installed} ÷ ${asked.elapsed} = ${rate} m a day. There are ${money(left)} m left: ${money(left)} ÷ ${rate} = <b>${remaining} days</b>. By the calendar only ${asked.planned} − ${asked.elapsed} = ${asked.planned - asked.elapsed} would be left, and the programme would promise the ${remaining - asked.planned + asked.elapsed} days in between to whoever comes next.`,
  },
};
