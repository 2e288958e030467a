/*
 * Builds the level 4 review, in which the reader prepares a contractor's claim after a late
 * completion. A few day counts stand at the top, and the totals for delay, extension and paid days
 * are derived from them. Both feed the brief, the options and the explanations, so the figures in
 * the story agree with each other. Which option is right is fixed by place, not calculated. The
 * days of the overlap are the crux: they lie inside two of the events and are treated differently
 * in each total.
 */
import type { LevelReview } from '../records';

/** Days by which each event held up completion. */
const access = 24;
/**
 * Counts towards the extension but not towards the paid days, since exceptional weather gives time
 * without cost. Keep it different from `overlap`: if the two were equal, the first and last
 * options of stage 4 would show the same number of paid days and read alike.
 */
const rain = 6;
/**
 * The full length of the event, including the days it shares with the switchgear.
 */
const feeder = 20;
/**
 * Also the full length, shared days included. It must not be smaller than `overlap`, because the
 * difference, 16 − 10 = 6, is the time for which the switchgear alone held up completion.
 */
const switchgear = 16;
/** Days on which the feeder and the switchgear both did. */
const overlap = 10;

/**
 * The shared days are contained in both the feeder and the switchgear, so they are taken off once:
 * 24 + 6 + 20 + 16 − 10 = 56. Without that step the works would seem 66 days late. The fence
 * drawings of E5 do not appear, because they used up float and moved completion by 0 days.
 */
const late = access + rain + feeder + switchgear - overlap;
/**
 * The switchgear is left out as the contractor's own delay, yet the overlap is not deducted,
 * because the feeder would have held up completion on those days by itself. That gives 24 + 6 + 20
 * = 50. The remaining 56 − 50 = 6 days are the ones that stage 4 advises leaving to the employer.
 */
const extension = access + rain + feeder;
/**
 * Here the overlap does come off, since the contractor would have stayed on site for the
 * switchgear anyway: 24 + 20 − 10 = 34. The rain is missing because it brings time only. Stage 4
 * offers 44, which forgets the overlap, and 40, which counts the rain, as wrong answers.
 */
const paid = access + feeder - overlap;

/**
 * These three are places in the list that `outcomes` returns, counted from zero. They name the
 * answers of stage 1, so a change of order there has to be made here too, or the marked answers
 * shift without any error.
 */
const timeAndMoney = 0;
const timeOnly = 1;
const neither = 2;

/**
 * In stage 4 the right option is the second, `a: 1`, built from `extension` and `paid`; the other
 * three combine the same constants wrongly, so all four change with the day counts. Stage 3 prints
 * half the overlap, which needs an even number to stay in whole days. The items of stage 5 are
 * stored in the right order, so their sequence is the answer itself. Several explanations refer to
 * options by letter, and those letters follow the order of `opts`.
 */
export const delayClaim: LevelReview = {
  id: 'B4',
  lvl: 4,
  name: 'THE DELAY CLAIM',
  tag: `${late} days late · five events · one dispute board`,
  intro: `A contractor has built a 132/33 kV substation for a desalination plant and finished it ${late} days late. The notices and detailed claims went out in time, and the engineer rejected them all. The employer has kept the delay damages. Now the case goes to the dispute board, and you prepare it for the contractor.`,
  brief: [
    { h: 'What delayed completion' },
    {
      tbl: [
        ['Event', 'What happened', 'Delay'],
        [
          ['<b>E1</b>', 'The employer gave access to the site late.', `${access} days`],
          ['<b>E2</b>', 'The heaviest rain in forty years closed the site. It damaged nothing.', `${rain} days`],
          ['<b>E3</b>', 'The employer instructed one more 33 kV feeder.', `${feeder} days`],
          ['<b>E4</b>', 'The contractor’s switchgear failed its factory test and came late.', `${switchgear} days`],
          [
            '<b>E5</b>',
            'The engineer kept the drawings of the fence three weeks too long. The fence had 40 days of float.',
            '0 days',
          ],
        ],
      ],
    },
    { h: 'What has been kept' },
    {
      ul: [
        '<b>Programme.</b> Submitted in the first month. The engineer had 21 days to object and did not.',
        '<b>Monthly updates.</b> All files from the first month to the last. Nobody ever drew up an as-built programme with logic.',
        '<b>Notices.</b> One for each event, given at most 15 days after the contractor learned of it.',
        '<b>Daily reports.</b> Signed every evening by the contractor and the engineer’s inspector.',
        '<b>Cost ledger.</b> Site staff, cranes and accommodation, booked week by week.',
      ],
    },
    {
      warn: [
        'E3 and E4 overlap',
        `On ${overlap} days the new feeder and the late switchgear both held up completion, and either would have done so alone. The contract is the FIDIC Yellow Book of 1999 without changes. It does not say who bears such days. English law applies.`,
      ],
    },
  ],
  stages: [
    {
      type: 'mcqs',
      q: '<b>Stage 1 of 6.</b> Take each event by itself and leave the overlap aside. What does the contractor get: an extension of time, and the cost of staying longer?',
      parts: [
        { q: 'E1, late access', opts: outcomes(), a: timeAndMoney },
        { q: 'E2, the rain', opts: outcomes(), a: timeOnly },
        { q: 'E3, the new feeder', opts: outcomes(), a: timeAndMoney },
        { q: 'E4, the late switchgear', opts: outcomes(), a: neither },
        { q: 'E5, the drawings of the fence', opts: outcomes(), a: neither },
      ],
      why: 'Access and the feeder are the employer’s doing, so the employer gives time and pays for it. Exceptional weather is nobody’s: time, but each side bears its own cost. The switchgear is the contractor’s own supply. The drawings were late too, and that was the engineer’s fault, but the fence had float to spare. What does not delay completion extends nothing.',
    },
    {
      type: 'mcq',
      q: '<b>Stage 2 of 6.</b> Which method of delay analysis do you choose for these records?',
      opts: [
        'Time slice windows, from one monthly update to the next',
        'Impacted as-planned, with all five events put into the first programme',
        'Collapsed as-built, with the employer’s events taken out of the real course',
        'A comparison of the planned finish with the real one, claiming the difference',
      ],
      a: 0,
      why: 'The updates show month by month what was critical at the time and how far completion moved. Impacted as-planned (B) ignores all progress, though you have it on file. Collapsed as-built (C) needs an as-built programme with logic, which nobody drew up; made now, it would be your opinion. The plain comparison (D) charges the employer with your own switchgear.',
    },
    {
      type: 'mcq',
      q: `<b>Stage 3 of 6.</b> The employer writes: “On the ${overlap} days of the overlap you would have been late anyway. You get nothing for them.” What is the usual answer under English law?`,
      opts: [
        'That is right: whoever is late cannot claim an extension.',
        `Half right: the days are divided, and each side bears ${overlap / 2} of them.`,
        'Wrong: the employer was late as well and owes both time and money.',
        'Half right: the employer owes the time for them, but no money.',
      ],
      a: 3,
      why: 'The employer’s own event would have held up completion, so it cannot take damages for these days. But the contractor would have stayed on site for the switchgear in any case, so the employer’s event added no cost. Time, but no money. Dividing the days (B) has been done under Scots law. Another law or a clause in the contract can change the answer, so look there first.',
    },
    {
      type: 'mcq',
      q: '<b>Stage 4 of 6.</b> Add it up. Which extension do you claim, and for how many of its days the cost of the longer stay?',
      opts: [
        `${extension} days, ${access + feeder} of them paid`,
        `${extension} days, ${paid} of them paid`,
        `${extension - overlap} days, ${paid} of them paid`,
        `${extension} days, ${extension - overlap} of them paid`,
      ],
      a: 1,
      why: `Time: ${access} for access, ${rain} for the rain, ${feeder} for the feeder, together ${extension}. Money: access and the feeder without the overlap, ${access} + ${feeder} − ${overlap} = ${paid}. The works were ${late} days late, so ${late - extension} remain: the days on which only the switchgear was missing. Leave them to the employer. A claim that admits its own ${late - extension} days is believed on the other ${extension}.`,
    },
    {
      type: 'order',
      q: '<b>Stage 5 of 6.</b> The employer disputes the day on which it gave access. Put your evidence in order, the weightiest first. Two rules decide: what both sides signed outweighs what one side wrote, and after that the earlier document outweighs the later one.',
      items: [
        'Handover record of that day, signed by both sides',
        'Minutes of a meeting three days later, signed by both sides',
        'The contractor’s own diary of that day',
        'The contractor’s letter to the engineer, one week later',
        'The contractor’s monthly report, three weeks later',
        'The site manager’s statement, written for the dispute',
        'A consultant’s summary of that statement',
      ],
      why: 'A signature from the other side ends the discussion; that is why a handover record is worth ten minutes on a hot morning. Among your own papers, those written before anybody thought of a dispute count most. The statement and its summary help the board to read the rest. By themselves they prove little.',
    },
    {
      type: 'mcqs',
      q: '<b>Stage 6 of 6.</b> Three objections are left. Which reply do the contract and your records support?',
      parts: [
        {
          q: '“You gave notice too late.”',
          opts: [
            'You knew of every event yourself, so no notice was needed.',
            'The 28 days only begin once completion has been delayed.',
            'Every notice came within 15 days, and the contract allows 28.',
            'The detailed claim counts as notice, and it has 42 days.',
          ],
          a: 2,
        },
        {
          q: '“Your programme was never approved, so it proves nothing.”',
          opts: [
            'You paid our monthly invoices, and that approved it.',
            'The contract asks for no approval, and nobody objected in 21 days.',
            'A programme is the contractor’s own affair and never needs a reader.',
            'Approval is a formality, and the dispute board can still give it.',
          ],
          a: 1,
        },
        {
          q: `“Your cost for ${paid} days is a guess.”`,
          opts: [
            'It is the site overheads of our tender, divided by the contract’s days.',
            `It is what the ledger shows for our last ${paid} days on site.`,
            'It is your own rate for delay damages, applied to our days.',
            'It is what the ledger shows for the weeks in which you held us up.',
          ],
          a: 3,
        },
      ],
      why: 'Under the 1999 book, notice is due within 28 days of learning of the event, whether or not the other side knows of it and whether or not it has already hurt. The engineer does not approve a programme, but has 21 days to say what is wrong with it. And the longer stay costs what it cost while the delay happened. In the last weeks the site is half empty, and the tender only says what somebody once expected.',
    },
  ],
};

/**
 * Gives the five parts of stage 1 the same three options, with a new array for each call. It has
 * to remain a function declaration: `delayClaim` calls it while the module loads, before this
 * point is reached, and a constant holding a function would not be initialised yet.
 */
function outcomes(): string[] {
  // The order must match `timeAndMoney`, `timeOnly` and `neither`: 0, 1 and 2.
  return ['Time and money', 'Time only', 'Neither'];
}
