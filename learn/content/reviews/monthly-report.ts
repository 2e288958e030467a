/*
 * Builds one review exercise about a project month from a few raw figures. The constants give
 * budget, earned value, spending and a planned curve. The indices, the forecast and the earned
 * schedule are worked out from them once, unrounded, when the module loads. The exported object
 * then puts these values into question texts, numeric answers and explanations, so that a changed
 * figure reaches them together. The answers of the multiple-choice stages are fixed positions, and
 * some of the wording is fixed too, so both have to be checked by hand after a change.
 */
import { roundTo } from '../../../src/basics/numbers';
import { num } from '../../pieces/numbers';
import type { LevelReview } from '../records';

/** The cable route at the end of a month, in AED million. */
const budget = 240;
/**
 * Has to lie between the planned values of the first two rows of the curve, here 208 and 220,
 * because the interpolation below uses just that pair. The last explanation also says “halfway” in
 * fixed words, which holds for 214 but not for 216.
 */
const earned = 214;
/**
 * Less than the earned value, so that the cost index is above 1, as the fixed answer of stage 2
 * requires. It must not equal the budget either, or the divisor of `toComplete` becomes zero.
 */
const spent = 200;
/**
 * Greater than the current month, because an option of the last stage offers the difference, 20 −
 * 18 = 2, as the time left.
 */
const plannedMonths = 20;
/** Cumulative planned value up to that month. */
const curve: [month: number, planned: number][] = [
  [14, 208],
  [15, 220],
  [16, 228],
  [17, 234],
  [18, 238],
];
/**
 * Takes month 14 with 208 and month 15 with 220, the rows on either side of the earned 214. They
 * are picked by position and not searched for, so the curve has to begin with the last month whose
 * planned value has been reached.
 */
const [[lastReached, plannedThen], [, plannedNext]] = curve;
/**
 * The last row stands for the current month, now 18 with 238. A row added at the end therefore
 * moves the reporting date and all that is derived from it.
 */
const [month, planned] = curve[curve.length - 1];

/**
 * 214 / 238 = 0.899. It stays unrounded here, and rounding happens where a value is shown or used
 * as an answer.
 */
const spi = earned / planned;
const cpi = earned / spent;
/**
 * 240 / 1.07 = 224.3. With the index rounded to 1.1 first it would be 218.2, about 6 million less,
 * and that gap is what the tip in the brief works out.
 */
const forecast = budget / cpi;
/**
 * Work left over money left: 26 / 40 = 0.65. Below 1, the remaining work may cost more than its
 * budget, which the right answer about this figure in stage 5 relies on.
 */
const toComplete = (budget - earned) / (budget - spent);
/** The month for which today's earned value was planned. */
const earnedSchedule = lastReached + (earned - plannedThen) / (plannedNext - plannedThen);
/**
 * 18 − 14.5 = 3.5 months. The first option of the last stage offers the tempting figure instead:
 * (1 − 0.899) × 18 = 1.8 months.
 */
const monthsLate = month - earnedSchedule;
/**
 * Stretches the planned duration by the pace in time: 14.5 / 18 = 0.806, and 20 / 0.806 = 24.8
 * months.
 */
const forecastMonths = plannedMonths / (earnedSchedule / month);

/**
 * Choice answers count from 0, so the 3 in stage 2 means the fourth option, and reordering options
 * means changing the number. The minus and plus signs in the first explanation are typed in front
 * of the differences, which works while earned value is below planned value and above actual cost.
 */
export const monthlyReport: LevelReview = {
  id: 'B3',
  lvl: 3,
  name: 'THE MONTHLY REPORT',
  tag: `month ${month} of ${plannedMonths} · four numbers · one meeting`,
  intro: `A 132 kV cable route, planned for ${plannedMonths} months. At the end of month ${month} the project manager has drafted one sentence for the client: “Slightly behind, well under budget, no action needed.” The meeting is tomorrow at nine. You have the numbers.`,
  brief: [
    { h: `The project at the end of month ${month}` },
    {
      tbl: [
        ['Quantity', 'AED million'],
        [
          ['Budget at completion, BAC', `${budget}`],
          ['Planned value, PV', `${planned}`],
          ['Earned value, EV', `${earned}`],
          ['Actual cost, AC', `${spent}`],
        ],
      ],
    },
    { h: 'Cumulative planned value at each month’s end, in AED million' },
    {
      tbl: [['Month', ...curve.map(([each]) => `${each}`)], [['PV', ...curve.map(([, value]) => `${value}`)]]],
    },
    {
      tip: [
        'Signs and decimals',
        `A variance below zero is bad news. Give indices with two decimals and amounts in AED million with one, but round at the very end: a forecast made with a cost index of ${num(cpi, 1)} instead of ${num(cpi, 3)} is AED ${num(forecast - budget / roundTo(cpi, 1), 0)} million away.`,
      ],
    },
  ],
  stages: [
    {
      type: 'calcs',
      q: '<b>Stage 1 of 6.</b> Start with the two indices and the two variances.',
      parts: [
        { l: 'Schedule index, SPI', a: roundTo(spi, 2) },
        { l: 'Cost index, CPI', a: roundTo(cpi, 2) },
        { l: 'Schedule variance, AED million', a: earned - planned },
        { l: 'Cost variance, AED million', a: earned - spent },
      ],
      tol: 0.02,
      why: `Earned value always comes first. Divided by planned value it is ${num(spi)}, divided by actual cost ${num(cpi)}. Less planned value it is −${planned - earned}, less actual cost +${earned - spent}. The signs tell you which side is in trouble.`,
    },
    {
      type: 'mcq',
      q: '<b>Stage 2 of 6.</b> Which quadrant is this, and what is the likely cause?',
      opts: [
        'Behind and over budget: the work is harder than the estimate assumed.',
        'Ahead but over budget: overtime has been bought to gain time.',
        'Ahead and under budget: the estimate was generous with both.',
        'Behind but under budget: there are too few people on the job.',
      ],
      a: 3,
      why: `SPI is below 1 and CPI above it. What gets done is done cheaply; there is simply not enough of it. On a cable route that usually means too few jointers: the ones you have are good, and they cannot be in two joint bays at once.`,
    },
    {
      type: 'calcs',
      q: '<b>Stage 3 of 6.</b> The cost efficiency so far continues to the end. What will the route cost, and how does that compare with the budget?',
      parts: [
        { l: 'Estimate at completion, AED million', a: roundTo(forecast, 1) },
        { l: 'Variance at completion, AED million', a: roundTo(budget - forecast, 1) },
      ],
      tol: 1.2,
      why: `${budget} divided by ${num(cpi, 3)} is ${num(forecast, 1)}, which leaves ${num(budget - forecast, 1)} of the budget. If you added the budget of the remaining work to the money spent, you got ${spent + budget - earned}. That assumes that the good efficiency ends today.`,
    },
    {
      type: 'calc',
      q: '<b>Stage 4 of 6.</b> Which cost efficiency does the remaining work need if the project is to end exactly on its budget?',
      a: roundTo(toComplete, 2),
      tol: 0.012,
      why: `Work worth AED ${budget - earned} million is left, and AED ${budget - spent} million of the budget to pay for it: ${budget - earned} divided by ${budget - spent} is ${num(toComplete)}. So far the route has achieved ${num(cpi)}.`,
    },
    {
      type: 'mcqs',
      q: '<b>Stage 5 of 6.</b> The client will have three questions. What do you answer?',
      parts: [
        {
          q: '“Under budget sounds good. Is there anything to do?”',
          opts: [
            'No: an index above 1 will pull the other one up in time.',
            'Yes: bring in more crews. There is money for them, but no time.',
            'Yes: cut the working hours, so that the saving is not lost.',
            'Yes: issue a new baseline that today’s progress can meet.',
          ],
          a: 1,
        },
        {
          q: `“What does the ${num(toComplete)} mean for us?”`,
          opts: [
            'The remaining work may cost more than planned, and the budget still holds.',
            'The crews have to work a third faster than they have until now.',
            'About two thirds of the remaining work has already been paid for.',
            'The budget can only be kept if some of the scope is dropped.',
          ],
          a: 0,
        },
        {
          q: `“And the schedule variance of AED ${planned - earned} million?”`,
          opts: [
            'It is the money that has been saved so far.',
            'It is what it will cost to catch up with the plan.',
            'It is work due by today and not done, at its budget.',
            'It is the delay damages to be expected at the end.',
          ],
          a: 2,
        },
      ],
      why: `The saving is there to be spent on jointers: up to AED ${budget - spent} million may go into work that was budgeted at ${budget - earned}. The schedule variance is no bill and no saving. It counts undone work in money because that is the only unit in which a joint and a kilometre of trench can be added up.`,
    },
    {
      type: 'mcq',
      q: `<b>Stage 6 of 6.</b> “SPI is ${num(spi)},” says the project manager, “so we are slightly behind.” How late is the project by earned schedule?`,
      opts: [
        `${num((1 - spi) * month, 1)} months, ${num((1 - spi) * 100, 0)}% of the time that has passed`,
        `${num(plannedMonths - month, 1)} months, the time left until the planned finish`,
        `${num(monthsLate, 1)} months, since today’s value was due after ${num(earnedSchedule, 1)} months`,
        'Not at all, since the index is on its way to 1.00',
      ],
      a: 2,
      why: `${earned} lies halfway between the planned ${plannedThen} of month ${lastReached} and the ${plannedNext} of month ${lastReached + 1}, so the route stands where it should have been at ${num(earnedSchedule, 1)} months. At this pace it takes ${num(forecastMonths, 1)} months instead of ${plannedMonths}. SPI cannot show that any more. Planned value has almost stopped growing, earned value creeps up to it, and on the last day the index is 1.00, however late that day comes.`,
    },
  ],
};
