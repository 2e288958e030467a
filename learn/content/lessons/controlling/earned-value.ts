/*
 * Presents a lesson that judges cost and progress with earned value, and calculates just the
 * closing question. The figures for the site works in the body are typed into the strings, while
 * the question has its own set of amounts, from which an index and then a final cost are derived
 * at load time. The question's wording, its answer and its explanation all read that one set, so
 * they stay in step when an amount changes. The body has no such link: each of its formulas
 * repeats the inputs, and the later ones build on results printed earlier.
 */
import { money } from '../../../pieces/numbers';
import type { CourseLesson } from '../../records';

/** The works of the question, in AED. */
const asked = { bac: 24_000_000, pv: 11_500_000, ev: 9_600_000, ac: 10_800_000 };
/**
 * Earned value goes above the line, so a figure below 1 means that the work cost more than its
 * budget: 9,600,000 ÷ 10,800,000 = 0.889. Both amounts have to cover the same work up to the same
 * date, and the actual cost must not be zero. The full precision is kept here; the explanation
 * shortens it to three decimals for display only.
 */
const cpi = asked.ev / asked.ac;
/**
 * Assumes that the rest of the work will cost as much for its budget as the work so far:
 * 24,000,000 ÷ 0.8889 = 27,000,000. Dividing by the unrounded index matters, because the
 * explanation shows 0.889, and with that a reader gets about 26,996,600. That is why the text says
 * "about". The planned value is deliberately not used; it is given in the question and has to be
 * recognised as irrelevant.
 */
const eac = asked.bac / cpi;

/**
 * The site figures 98, 84, 96 and 180 recur through the body, so a change to one has to be carried
 * through by hand. From them follow 0.857 and 0.875, then 180 ÷ 0.875 = 205.7, shown as 206 in the
 * formulas but used with its decimal for the 109.7 further down. In the question, the tol of
 * 20,000 covers the hint's three decimals, which are off by about 3,400, but not two: 0.89 leads
 * to about 26,966,300, some 33,700 too low. The wrong routes in the explanation, 28,750,000 and
 * 25,200,000, lie much further away.
 */
export const earnedValue: CourseLesson = {
  id: 'L12',
  lvl: 3,
  t: 'Earned value management',
  sub: 'Three quantities, two variances, two indices, and what they say about the final cost of the works',
  body: [
    {
      p: 'Earned value is the one method that judges time and money in a single unit. It needs three figures a month. Two can be looked up: what was planned, and what has been spent. The third, what the finished work is worth, has to be measured. Sites that enter the money spent instead report perfect costs until the day on which the budget runs out.',
    },

    { h: 'Planned, earned and actual' },
    {
      tbl: [
        ['Quantity', 'Older name', 'On our site works today'],
        [
          ['<b>PV</b>, planned value', 'BCWS', 'Work with a budget of AED 98 million should be done'],
          ['<b>EV</b>, earned value', 'BCWP', 'Work with a budget of AED 84 million is done'],
          ['<b>AC</b>, actual cost', 'ACWP', 'It has cost AED 96 million'],
        ],
      ],
    },
    {
      warn: [
        'Money spent is not work done',
        'Of AED 2,000,000 for the control cables, 1,500,000 are spent, so somebody reports 75%. On site, half of the cable is pulled. It has earned 1,000,000. Whoever books 1,500,000 sees a job exactly on budget, month after month, until the money is gone and a third of the cable is still on its drums.',
      ],
    },
    { ig: 'evm3' },
    {
      p: 'EV is only as good as the percent complete behind it, so it needs the rules of credit of lesson 2.3. AC has to cover the same work: if the crane has lifted and its invoice has not come, enter the cost all the same, or you look cheap this month and dear in the next. All of our site works together have a budget of AED 180 million, the budget at completion (BAC). With the three figures of the table, that is all you need.',
    },

    { h: 'Two differences' },
    {
      fx: `schedule variance
SV = EV − PV = 84 − 98 = <b>−14</b>

cost variance
CV = EV − AC = 84 − 96 = <b>−12</b>

AED million; below 0 is bad`,
    },

    { h: 'Two ratios' },
    {
      fx: `schedule performance index
SPI = EV ÷ PV
    = 84 ÷ 98 = <b>0.857</b>

cost performance index
CPI = EV ÷ AC
    = 84 ÷ 96 = <b>0.875</b>`,
    },
    {
      p: 'Both begin with earned value, and the figure below the line tells you which is which: the plan for the schedule, the cost for the cost. Above 1.00 is good. The amounts tell how much has gone wrong, the ratios how the work is going, whatever its size.',
    },
    {
      p: 'An SPI of 0.90 means that 90% of the work that should be done is done. A CPI of 0.90 means that each dirham spent has brought 90 fils of work. If your activities carry their budgets (lesson 2.2), P6 shows the three quantities as columns: Planned Value Cost, Earned Value Cost and Actual Total Cost. Change a figure in the lab, and see what follows from it.',
    },
    { w: 'evm' },

    { h: 'Four quadrants' },
    {
      p: 'Each index is above or below 1, so a project stands in one of four places, and each needs another answer. Our site works, with 0.857 and 0.875, stand at the bottom left:',
    },
    { ig: 'evmquad' },
    {
      tbl: [
        ['SPI, CPI', 'Reading', 'Likely cause', 'What to do'],
        [
          [
            '0.90, 1.08',
            'Behind, under budget',
            'Four jointers planned, two came',
            'Send for two more, out of the saving',
          ],
          [
            '1.06, 1.04',
            'Ahead, under budget',
            'Good work, or flattering progress',
            'Measure three activities yourself',
          ],
          [
            '0.86, 0.88',
            'Behind, over budget',
            'Work done twice, crews that wait',
            'Find out which before you forecast',
          ],
          ['1.05, 0.91', 'Ahead, over budget', 'Night shifts, air freight', 'Ask whether anyone needs the time'],
        ],
      ],
    },
    {
      ok: [
        'Where more people help',
        'Adding people is the answer in one quadrant only: behind and under budget. There is work, there is money, and there are too few hands. On our site works, a second crew would wait for the same missing drawings as the first, and double the bill for waiting.',
      ],
    },

    { h: 'What it will cost in the end' },
    {
      def: [
        'Estimate at completion',
        'What all of the work will have cost when it is finished, as judged today. In short: EAC.',
      ],
    },
    {
      fx: `one-off: the overrun is over
AC + (BAC − EV)
= 96 + 96 = <b>192</b>

standard: CPI stays as it is
BAC ÷ CPI
= 180 ÷ 0.875 = <b>206</b>

pessimistic: SPI counts too
AC + (BAC−EV) ÷ (CPI × SPI)
= 96 + 96 ÷ 0.75 = <b>224</b>`,
    },
    {
      p: 'The first is right when the cause is over: the crane stood still for a month, and has been repaired. The second is the standard, and right when nothing changes by itself. The third suits a late project whose date is fixed, because regaining time costs money too. Name the assumption whenever you name the figure.',
    },
    {
      fx: `still to be spent
ETC = EAC − AC
    = 206 − 96 = <b>110</b>

against the budget
VAC = BAC − EAC
    = 180 − 206 = <b>−26</b>`,
    },

    { h: 'Whether the budget can still be met' },
    {
      def: [
        'To-complete performance index',
        'How efficient the rest of the work has to be to end on budget: the work that is left over the money that is left. In short: TCPI.',
      ],
    },
    {
      fx: `TCPI
= (BAC − EV) ÷ (BAC − AC)
= (180 − 84) ÷ (180 − 96)
= 96 ÷ 84 = <b>1.143</b>`,
    },
    {
      p: 'So far, each dirham has brought 87.5 fils of work. From tomorrow it would have to bring 114.3. Put the forecast of 205.7 in the place of the budget below the line, and you get 96 ÷ 109.7 = 0.875, which is the CPI of today: to end at that figure, the works only have to go on as they are.',
    },
    {
      tip: [
        'A gap of 0.10 is the limit',
        'Compare TCPI with CPI. If it is higher by more than about 0.10, trying harder will not close the gap, and from 0.875 to 1.143 it is 0.27. Then the scope, the method or the budget has to change, and your report has to say which you propose.',
      ],
    },
    {
      say: [
        'Cost engineer, EPC contractor',
        'I am told every month that we will make it up. I always ask which half of the crew has been hiding its talent.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `The cable works have a budget at completion of AED ${money(asked.bac)}. At the data date their planned value is AED ${money(asked.pv)}, their earned value AED ${money(asked.ev)} and their actual cost AED ${money(asked.ac)}. Costs are expected to go on as they have so far. <b>What is the estimate at completion?</b> Answer in AED.`,
    a: eac,
    tol: 20_000,
    unit: 'AED',
    hint: 'Besides the budget, the standard formula needs only two of the figures. Work out the CPI first, to three decimals.',
    why: `CPI = ${money(asked.ev)} ÷ ${money(asked.ac)} = ${cpi.toFixed(3)}, and ${money(asked.bac)} ÷ ${cpi.toFixed(3)} is about <b>AED ${money(eac)}</b>. The planned value plays no part in it; with the SPI in the place of the CPI you would arrive at AED ${money(asked.bac / (asked.ev / asked.pv))}. Adding only the work left at budget gives AED ${money(asked.ac + asked.bac - asked.ev)}, and assumes that the overrun is over.`,
  },
};
