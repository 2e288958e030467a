/*
 * Exports one lesson record on winning back lost time: a body of text blocks, tables and formulas,
 * and a calculation question at the end. The figures of the question sit in one constant; the
 * question, its answer and its explanation all read from it or from the three values derived from
 * it, so a changed price carries through to all three. The body does not take part in this. Its
 * own example of foundations, roof and road is fixed text with different figures, and has to be
 * reckoned again by hand if it is edited.
 */
import { money } from '../../../pieces/numbers';
import type { CourseLesson } from '../../records';

/** What can be bought in the question: days at most, and AED for each. */
const asked = {
  days: 10,
  piling: { most: 6, price: 18_000 },
  steel: { most: 9, price: 26_000 },
  fencing: { most: 10, price: 7_000, float: 15 },
};
/**
 * Steel covers what piling cannot: 10 − 6 = 4 days. This works because piling is the cheaper of
 * the two critical activities and is therefore bought to its limit first. Two conditions have to
 * survive a change of figures: piling must not offer more days than are needed, or the result
 * turns negative and lowers the total, and the remainder must stay within the 9 days that steel
 * can give. Nothing here checks either of them.
 */
const steelDays = asked.days - asked.piling.most;
/**
 * All of the piling days are bought, so its limit is also the number paid for: 6 × 18,000 =
 * 108,000. Should the limit ever exceed the days needed, this would charge for days that nobody
 * asked for. The explanation prints the same product, so it follows along.
 */
const pilingCost = asked.piling.most * asked.piling.price;
/**
 * Multiplies the days left over, not the limit of steel: 4 × 26,000 = 104,000. The order of
 * purchase is built into these lines and is not found by comparing prices. If steel became cheaper
 * than piling, the sum would no longer be the least cost, and the roles of the two would have to
 * be swapped here and in the explanation. Fencing has no line of its own, since its days are never
 * bought.
 */
const steelCost = steelDays * asked.steel.price;

/**
 * The answer is the plain sum 108,000 + 104,000 = 212,000, while money() is used for the figures
 * inside the texts. Fencing is the trap: at 7,000 it is the cheapest, and its 10 days would cost
 * just 70,000, but with 15 days of float none of them brings completion forward. Its float must
 * stay above zero for the hint and the explanation to hold. A tolerance of 500 is far smaller than
 * the price of a single day, so buying one wrong day misses the answer. The order piling, then
 * steel, is also written into the wording.
 */
export const recovery: CourseLesson = {
  id: 'L16',
  lvl: 3,
  t: 'Winning back lost time',
  sub: 'Recovery, new baseline or acceleration, the price of a day, overlapping work, and who pays for it all',
  body: [
    {
      p: 'The project is seven weeks late, and somebody says: “Put more people on it.” Before you do, find out whose seven weeks these are, and who is speaking. If they are your own, you pay, even if the engineer demands it in writing. If they are the client’s, and the client instructs you in writing to win them back, the client pays. If the client only mentions it over coffee, you are about to make them a present.',
    },

    { h: 'Recovery, new baseline or acceleration' },
    { ig: 'recovery' },
    {
      tbl: [
        ['', 'Recovery schedule', 'Revised baseline', 'Acceleration plan'],
        [
          [
            'Trigger',
            'The GIS failed its factory test: 40 days',
            'More time for new 33 kV bays: 55 days',
            'The client wants power before the summer',
          ],
          ['Completion date', 'Month 24, as before', '55 days after month 24', 'As instructed'],
          ['Measured against', 'The baseline in force', 'The new baseline', 'The dates in the instruction'],
          ['Who pays', 'The contractor', 'The client, with the variation', 'The client, as agreed before'],
          ['Often called', 'Catch-up plan', 'Rebaseline', 'Crash programme'],
        ],
      ],
    },
    {
      warn: [
        'Write before you hurry',
        'If you speed up under pressure and without an instruction, you did it of your own free will. Some tribunals accept a <i>constructive</i> acceleration, but you have to show that you gave notice, were entitled to more time, were refused it, and spent a reasonable amount. So notify, price, reserve your rights, and then accelerate.',
      ],
    },

    { h: 'Buying days' },
    { def: ['Crashing', 'Shortening an activity by spending more on it: a second crew, a night shift, air freight.'] },
    {
      p: 'A day has a price, and it differs from activity to activity. It is called the <b>cost slope</b>. A second shift on the foundations costs AED 96,000 more and saves 8 days, so each of them costs 12,000. Ask the section managers for these two figures, activity by activity. Then buy the cheapest day first, and buy it only on the critical path:',
    },
    {
      fx: `             additional cost
cost slope = ───────────────
               days saved`,
    },
    {
      tbl: [
        ['Activity', 'Normal', 'Crashed', 'Days to buy', 'AED a day', 'Critical'],
        [
          ['Foundations', '40 d', '32 d', '8', '12,000', 'Yes'],
          ['Roof of the control building', '30 d', '24 d', '6', '20,000', 'Yes'],
          ['Panel wiring', '50 d', '40 d', '10', '28,000', 'Yes'],
          ['Access road', '25 d', '15 d', '10', '6,000', 'No, 20 d of float'],
        ],
      ],
    },
    {
      p: 'You need 12 days, and the three critical activities follow each other. The road is cheapest and saves nothing: it has float, and would only be finished earlier. Buy all 8 days of the foundations for AED 96,000, then 4 days of the roof for AED 80,000. That makes 12 days for AED 176,000. The optimiser lets you do the same with other activities.',
    },
    { w: 'crash' },
    {
      warn: [
        'The critical path moves while you shorten it',
        'With every day that you buy, some other chain becomes relatively longer. Sooner or later that one is critical, and from then on you have to buy days on both, or you get nothing for your money. Reschedule after each purchase.',
      ],
    },

    { h: 'Overlapping work' },
    { def: ['Fast-tracking', 'Doing at the same time what was planned in sequence.'] },
    {
      p: 'You install the cable trays before the last drawing is approved. That costs nothing, unless the drawing changes, and then the trays come down again. Crashing certainly costs money. Fast-tracking perhaps costs more.',
    },
    {
      tbl: [
        ['', 'Crashing', 'Fast-tracking'],
        [
          ['Changes', 'Durations', 'Logic'],
          ['Costs', 'Money', 'The risk of doing work twice'],
          ['Ends where', 'Crews get in each other’s way', 'Work truly needs what comes before it'],
          ['To undo it', 'Send the second crew home', 'Hardly possible once work has begun'],
        ],
      ],
    },

    { h: 'Changing the order or the scope' },
    { p: 'Two more remedies cost little money, but they need other people to agree:' },
    {
      ul: [
        '<b>Re-sequence.</b> Open another front. While the GIS hall waits for its roof, install the 33 kV switchgear, which was to come second.',
        '<b>Re-scope.</b> Agree with the client on what is not needed for energisation, such as the landscaping, and do it afterwards or not at all.',
      ],
    },
    {
      ok: [
        'In which order to reach for them',
        'Re-sequence first: it costs only thought. Then fast-track where the risk is small. Then crash. Talk about the scope last, because the client will want something in return.',
      ],
    },

    { h: 'What belongs in a recovery package' },
    {
      ol: [
        '<b>Where the project stands:</b> data date, forecast, days late.',
        '<b>Why:</b> each cause, with its days and the party responsible.',
        '<b>What will be done differently,</b> activity by activity.',
        '<b>The recovery schedule</b> itself, with its logic, beside the baseline in force.',
        '<b>The histogram:</b> the additional people, and where they come from.',
        '<b>The cost,</b> and who is to bear it.',
        '<b>What others have to do,</b> and by when, for this to work.',
        '<b>The reservation of rights:</b> nothing here gives up a claim for time or money.',
      ],
    },
    {
      say: [
        'Planning reviewer, client’s consultant',
        'I turn to the histogram first. If the recovery needs 300 people and the camp has 180 beds, I can stop reading.',
      ],
    },
    {
      tip: [
        'Describe next Monday',
        'A recovery that begins “immediately” never begins. Say what will be different on site next Monday: the second crew, the name of its foreman, and the bus that brings it.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `You have to save ${asked.days} days. Piling is critical and can be shortened by up to ${asked.piling.most} days at AED ${money(asked.piling.price)} each. Steel erection comes after it, is critical too, and can be shortened by up to ${asked.steel.most} days at AED ${money(asked.steel.price)} each. Fencing has ${asked.fencing.float} days of float and can be shortened by up to ${asked.fencing.most} days at AED ${money(asked.fencing.price)} each. No other chain becomes critical. <b>What is the least that this costs?</b> Answer in AED.`,
    a: pilingCost + steelCost,
    tol: 500,
    unit: 'AED',
    hint: 'One of the three saves nothing, however little it costs.',
    why: `Fencing has float, so its days would be paid for and not gained. Of the critical activities piling is the cheaper: all ${asked.piling.most} days of it, ${asked.piling.most} × ${money(asked.piling.price)} = ${money(pilingCost)}, then ${steelDays} days of steel erection, ${steelDays} × ${money(asked.steel.price)} = ${money(steelCost)}. Together that is <b>AED ${money(pilingCost + steelCost)}</b>.`,
  },
};
