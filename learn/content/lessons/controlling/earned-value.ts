import { money } from '../../../pieces/numbers';
import type { CourseLesson } from '../../course';

/** The works of the question, in AED. */
const asked = { bac: 24_000_000, pv: 11_500_000, ev: 9_600_000, ac: 10_800_000 };
const cpi = asked.ev / asked.ac;
const eac = asked.bac / cpi;

export const earnedValue: CourseLesson = {
  id: 'L12',
  lvl: 3,
  t: 'Earned value management',
  sub: 'Three quantities, two variances, two indices, and what they say about the final cost of the works',
  body: [
    {
      p: 'Earned value is the one method that judges time and money in a single unit, from three figures a month. It has one definition that most people get wrong, and a project that gets it wrong reports perfect costs until the money is gone.',
    },

    { h: 'Planned, earned and actual' },
    {
      tbl: [
        ['Quantity', 'Older name', 'In plain words'],
        [
          ['<b>PV</b>, planned value', 'BCWS', 'What the work that should be done by now was to cost'],
          ['<b>EV</b>, earned value', 'BCWP', 'What the work that is done was to cost'],
          ['<b>AC</b>, actual cost', 'ACWP', 'What the work that is done has cost'],
        ],
      ],
    },
    {
      warn: [
        'Earned value is measured at budget',
        'A foundation had a budget of AED 100,000, is finished, and has cost 160,000. It has earned 100,000. If you book 160,000 because “that is what went in”, EV follows AC wherever it goes, and the cost index shows 1.00 for ever.',
      ],
    },
    { ig: 'evm3' },
    {
      p: 'EV is only as good as the percent complete behind it, so it needs the rules of credit of L9. Our site works have a budget at completion (BAC) of AED 180 million. Today they have a planned value of 98, an earned value of 84 and an actual cost of 96.',
    },

    { h: 'Two differences' },
    {
      fx: `schedule variance    SV  =  EV − PV  =  84 − 98  =  <b>−14</b>
cost variance        CV  =  EV − AC  =  84 − 96  =  <b>−12</b>

in AED million; below zero is bad`,
    },

    { h: 'Two ratios' },
    {
      fx: `schedule performance index    SPI  =  EV ÷ PV  =  84 ÷ 98  =  <b>0.857</b>
cost performance index        CPI  =  EV ÷ AC  =  84 ÷ 96  =  <b>0.875</b>`,
    },
    {
      p: 'Both begin with earned value, and the figure below the line tells you which is which: the plan for the schedule, the cost for the cost. Above 1.00 is good. The amounts tell how much has gone wrong, the ratios how the work is going, whatever its size.',
    },
    {
      p: 'An SPI of 0.90 means that 90% of the work that should be done is done. A CPI of 0.90 means that each dirham spent has brought 90 fils of work. Change a figure in the lab, and see what follows from it.',
    },
    { w: 'evm' },

    { h: 'Four quadrants' },
    {
      p: 'Each index is above or below 1, so a project stands in one of four places. Each of them needs another answer:',
    },
    { ig: 'evmquad' },
    {
      tbl: [
        ['SPI and CPI', 'Reading', 'Likely cause', 'What to do'],
        [
          ['Below 1, above 1', 'Behind, under budget', 'Too few people', 'Add people; the saving pays for them'],
          [
            'Both above 1',
            'Ahead, under budget',
            'Good work, or flattering progress',
            'Check the progress claim first',
          ],
          [
            'Both below 1',
            'Behind, over budget',
            'Poor productivity, rework, disruption',
            'Find the cause before you forecast',
          ],
          [
            'Above 1, below 1',
            'Ahead, over budget',
            'Overtime, extra crews, air freight',
            'Decide whether the time is worth it',
          ],
        ],
      ],
    },
    {
      ok: [
        'Late and cheap is the easy one',
        'Behind but under budget worries people most and is the simplest to put right. There is work, there is money, and there are too few hands. This is the quadrant in which adding people is the answer.',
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
      fx: `the overrun was a single event
AC + (BAC − EV)                =   96 + 96         =  <b>192</b>

costs go on as they have so far
BAC ÷ CPI                      =  180 ÷ 0.875      =  <b>206</b>

cost and lateness both weigh on the rest
AC + (BAC − EV) ÷ (CPI × SPI)  =   96 + 96 ÷ 0.75  =  <b>224</b>`,
    },
    {
      p: 'The first is right when the cause is over: the crane stood still for a month, and has been repaired. The second is the standard, and right when nothing changes by itself. The third suits a late project whose date is fixed, because regaining time costs money too. Name the assumption whenever you name the figure.',
    },
    {
      fx: `still to be spent    ETC  =  EAC − AC   =  206 −  96  =  <b>110</b>
against the budget   VAC  =  BAC − EAC  =  180 − 206  =  <b>−26</b>`,
    },

    { h: 'Whether the budget can still be met' },
    {
      def: [
        'To-complete performance index',
        'How efficient the rest of the work has to be to end on budget: the work that is left over the money that is left. In short: TCPI.',
      ],
    },
    {
      fx: `TCPI  =  (BAC − EV) ÷ (BAC − AC)
      =  (180 − 84) ÷ (180 − 96)  =  96 ÷ 84  =  <b>1.143</b>`,
    },
    {
      p: 'So far, each dirham has brought 87.5 fils of work. From tomorrow it would have to bring 114.3. Put the forecast of 206 in the place of the budget below the line, and the answer is about 0.87: to end at that figure, the works only have to go on as they are.',
    },
    {
      tip: [
        'A gap of 0.10 is the limit',
        'Compare TCPI with CPI. If it is higher by more than about 0.10, nobody gets there by trying harder, and 1.143 against 0.875 is a gap of 0.27. Then the scope, the method or the budget has to change. Say so while there is still a choice.',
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
    hint: 'The standard formula needs only two of the four figures besides the budget’s own. Work out the CPI first, to three decimals.',
    why: `CPI = ${money(asked.ev)} ÷ ${money(asked.ac)} = ${cpi.toFixed(3)}, and ${money(asked.bac)} ÷ ${cpi.toFixed(3)} is about <b>AED ${money(eac)}</b>. The planned value plays no part in it; with the SPI in the place of the CPI you would arrive at AED ${money(asked.bac / (asked.ev / asked.pv))}. Adding only the work left at budget gives AED ${money(asked.ac + asked.bac - asked.ev)}, and assumes that the overrun is over.`,
  },
};
