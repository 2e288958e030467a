/*
 * Builds the assessment questions on calendars, baselines, progress and remaining duration.
 * Figures that a question needs in several places are constants, and both the wording and the
 * answer are made from them when the module loads, so the two cannot drift apart. Explanations
 * inside the options are ordinary text, however, and have to be read again after a change, because
 * other figures can make a wrong option true.
 */
import { roundTo } from '../../../src/basics/numbers';
import { pc } from '../../pieces/numbers';
import type { FinalQuestion } from '../records';

/** The summer day of a site on the Gulf, in hours. */
const summerDay = { morning: 12.5 - 5.5, afternoon: 18.25 - 15, breakfast: 0.5 };

/**
 * The software stores hours, and the two factors differ: 30 days at 8 hours become 240 hours,
 * which a calendar of 10 hours reads as 24 days. The quotients go into the options without
 * rounding, here 24 and 37.5, so new values should divide evenly.
 */
const conversion = { setting: 8, calendar: 10, typed: 30 };
/**
 * Uses the setting and not the calendar, since the setting applies at the moment of typing.
 * Multiplying by the calendar gives the 300 hours of the third option, which is wrong.
 */
const typedHours = conversion.typed * conversion.setting;

/** Budgets in AED million, progress in per cent. */
const building = { budget: 42, done: 40 };
const trenches = { budget: 24, done: 90 };
const roads = { budget: 30, done: 10 };
/**
 * The totals run over this list, but the question names the three packages one by one. A fourth
 * would change the answer without appearing in the text.
 */
const packages = [building, trenches, roads];
/**
 * 42 + 24 + 30 = 96, the divisor of the weighted percentage. It must not be 0.
 */
const budget = packages.reduce((total, each) => total + each.budget, 0);
/**
 * 16.8 + 21.6 + 3 = 41.4 million earned, so 100 × 41.4 ÷ 96 = 43.125, which is rounded to 43.1.
 * The plain mean of 40, 90 and 10 would be 46.7, far outside the tolerance of 0.15.
 */
const earned = packages.reduce((total, each) => total + (each.budget * each.done) / 100, 0);

/** The substation and its GIS, supply and delivery only, in AED million. */
const delivery = { gis: 40, contract: 300 };

/**
 * 1,150 m in 18 days is about 63.9 m a day, so the other 1,250 m take 19.6 days, rounded up to 20
 * because a day begun is a day needed. `daysPlanned` appears in the wording only; 30 − 18 = 12 is
 * the tempting mistake. `dug` must be above 0, or the rate is 0 and the division has no finite
 * result.
 */
const trench = { metres: 2400, dug: 1150, daysPlanned: 30, daysGone: 18 };

/** What is left to do when the tests have begun before the wiring was finished, in working days. */
const left = { wiring: 12, tests: 15 };

/**
 * `a` has two meanings. In a “calc” question it is the result itself, with `tol` as the permitted
 * deviation: the summer day gives 7 + 3.25 − 0.5 = 9.75 hours. In an “mcq” question it is the
 * index into `opts`, counted from 0, and has to move when options are reordered. Under retained
 * logic the remaining 15 days of tests wait for the 12 of wiring, so the first option shows 27.
 */
export const buildingQuestions: FinalQuestion[] = [
  {
    type: 'calc',
    q: 'In summer a site works from 05:30 to 12:30 and, after the midday ban, from 15:00 to 18:15. The morning includes an unpaid breakfast break of 30 minutes. <b>How many hours does this day have in the programme’s calendar?</b> Answer with two decimals.',
    a: summerDay.morning + summerDay.afternoon - summerDay.breakfast,
    tol: 0.05,
  },
  {
    type: 'mcq',
    q: `The calendar of an activity has ${conversion.calendar} working hours a day. The setting that turns the days you type into hours still says ${conversion.setting}. You type a duration of ${conversion.typed} days. <b>How many days of its calendar does the activity take?</b>`,
    opts: [
      `${typedHours / conversion.calendar}, because ${typedHours} hours are stored`,
      `${conversion.typed}, because that is what you typed`,
      `${(conversion.typed * conversion.calendar) / conversion.setting}, because ${conversion.typed * conversion.calendar} hours are stored`,
      'None, because the two values contradict each other',
    ],
    a: 0,
  },
  {
    type: 'mcq',
    q: 'After filling, the oil of a power transformer has to settle for 10 days before anyone may energise it. The site crew works six days a week, the manufacturer’s engineer five. <b>Which calendar does the settling belong on?</b>',
    opts: [
      'The six-day calendar, because the site crew filled the oil',
      'The five-day calendar, because the engineer has to release it',
      'The calendar of the activity before it, so that the chain has only one',
      'A seven-day calendar, because oil settles on the day off as well',
    ],
    a: 3,
  },
  {
    type: 'mcq',
    q: 'A contractor asks for a new baseline. <b>Which of these reasons do you accept?</b>',
    opts: [
      'The works are ten weeks late, and the old curve cannot be reached any more.',
      'The engineer has granted an extension of time of 45 days.',
      'A new planner has taken over and prefers to start with a clean file.',
      'The cable subcontractor has been replaced, and the new one is slower.',
    ],
    a: 1,
  },
  {
    type: 'mcq',
    q: `A programme carries a single resource, the contract money, and both the cash flow and the physical progress are read from it. In May the GIS is delivered and paid: AED ${delivery.gis} million of AED ${delivery.contract} million. It stays in its crates. <b>What does the May report show?</b>`,
    opts: [
      'No payment, because money only counts once something is erected',
      'No progress, because physical progress needs work on site',
      `${pc(delivery.gis / delivery.contract, 0)} more progress, although nobody has erected anything`,
      'A peak in the labour histogram, because the money counts as man-hours',
    ],
    a: 2,
  },
  {
    type: 'calc',
    q: `Civil works consist of three packages. The control building has a budget of AED ${building.budget} million and is ${building.done}% done, the cable trenches AED ${trenches.budget} million and ${trenches.done}%, roads and fence AED ${roads.budget} million and ${roads.done}%. <b>What percentage of the civil works is done, weighted by budget?</b> Answer with one decimal.`,
    a: roundTo((100 * earned) / budget, 1),
    tol: 0.15,
  },
  {
    type: 'mcq',
    q: 'An activity in Primavera P6 has the percent complete type “Physical”. You raise its percentage from 30 to 70, change nothing else and reschedule. The data date stays. <b>What happens to its forecast finish?</b>',
    opts: [
      'It comes forward by 40% of the original duration.',
      'It comes forward to where the rate achieved so far would put it.',
      'It moves to the data date plus 30% of the original duration.',
      'It stays where it was, until you change the remaining duration too.',
    ],
    a: 3,
  },
  {
    type: 'calc',
    q: `A trench of ${trench.metres.toLocaleString('en-US')} m was planned to take ${trench.daysPlanned} working days. After ${trench.daysGone} days, ${trench.dug.toLocaleString('en-US')} m are dug. The crew goes on at the rate it has achieved. <b>Which remaining duration do you enter?</b> Answer in whole days.`,
    a: Math.ceil((trench.metres - trench.dug) / (trench.dug / trench.daysGone)),
    tol: 1,
  },
  {
    type: 'mcq',
    q: `Panel tests should follow panel wiring, finish-to-start, but began before it was finished. At the data date the wiring needs ${left.wiring} more working days and the tests ${left.tests}. <b>When do the tests finish under retained logic?</b>`,
    opts: [
      `After ${left.wiring + left.tests} days: the rest of the tests waits for the wiring.`,
      `After ${left.tests} days: tests that have begun simply go on.`,
      `After ${left.wiring} days: the tests finish together with the wiring.`,
      'Never: the run stops until the sequence has been corrected.',
    ],
    a: 0,
  },
  {
    type: 'mcq',
    q: 'In a submitted baseline, the bar chart of progress per month has its highest bar in the last month before handover. <b>How do you read it?</b>',
    opts: [
      'As usual: commissioning is where most of the value is earned.',
      'As good news: the crews are at their most experienced by then.',
      'As a warning: the work has been pushed to the end, where no time is left.',
      'As an error of the chart: monthly progress can only rise until handover.',
    ],
    a: 2,
  },
];
