/*
 * Builds the lesson on assembling a delay claim as one constant object, with text blocks first and
 * a multiple-choice question at the end. Two groups of figures feed it. The days of the question
 * fill its wording, its options and its explanation, while a count of paid days, a low daily cost
 * and the imported prolongation rate give the amounts in the section on cost. The sums are worked
 * out inside the template strings while the module loads, so the imported rates must be ready by
 * then, and a later change to them would not alter the text.
 */
import { money } from '../../../pieces/numbers';
import { dayRates } from '../../cases';
import type { CourseLesson } from '../../records';

/** The claim of the question, in days. */
const asked = { claimed: 80, notice: 75, period: 28 };

/** The paid days of lesson 4.3, and what a day costs in the last months, when the site is half empty. */
const paidDays = 89;
/**
 * Used only for the warning about the wrong period, which subtracts it from the prolongation rate
 * and multiplies the difference by the paid days: 89 × (rate − 38,000). It must stay below that
 * rate, or the sentence would speak of giving away a negative amount. The 89 days are typed in by
 * hand; they come from the concurrency lesson, where 62 + 55 = 117 employer days less 28
 * overlapping ones leave 89. If that sum changes there, the number has to be changed here as well,
 * since nothing links the two.
 */
const lastMonths = 38_000;

/**
 * Several sentences depend on positions in the lists. The advice on your own delays points to the
 * seventh part, which is concurrency, and the remark on lesson 4.2 relies on the method of
 * analysis ranking fifth. In the question, 75 − 28 = 47 days late turns 80 claimed days into the
 * tempting 33 of the second option, so the lateness must stay below the days claimed. The number 2
 * matches the third option counted from zero, and the explanation rejects A, B and D by letter, so
 * reordering the options means changing both.
 */
export const claim: CourseLesson = {
  id: 'L21',
  lvl: 4,
  t: 'Building the claim',
  sub: 'Ten parts in a fixed order, what decides a claim, the register behind it, and the cost of staying longer',
  body: [
    {
      p: 'Few claims are lost because the analysis was wrong. They are lost because the notice came late, because the event could not be tied to the delay, or because the records were made afterwards. All of that is decided long before anyone opens the planning software.',
    },

    { h: 'The ten parts of a claim' },
    { ig: 'claim10' },
    {
      ol: [
        '<b>Executive summary.</b> What is claimed, why, and how much, on one page.',
        '<b>Contractual basis.</b> The clauses that give the right, and the notices that were given.',
        '<b>Narrative.</b> What was planned and what happened, in plain words.',
        '<b>Delay events,</b> one by one, with date and cause.',
        '<b>Cause and effect.</b> How each event held up which work.',
        '<b>Delay analysis.</b> The method, why it was chosen, and its result in days.',
        '<b>Concurrency.</b> The contractor’s own delays in the same periods.',
        '<b>Quantum.</b> What the days have cost, from the accounts.',
        '<b>Mitigation.</b> What was done to keep the delay small.',
        '<b>Appendices.</b> Programmes, letters, diaries and photographs, with an index.',
      ],
    },
    {
      ok: [
        'Bring up your own delays yourself',
        'Every contractor has some. Put them into the seventh part, with their days, and the rest of the claim gains in weight. If the other side has to find them, it loses all of it.',
      ],
    },

    { h: 'What decides a claim' },
    {
      p: 'The figure above ranks seven factors by how often they decide a claim. This is what each of them looks like when it does:',
    },
    {
      tbl: [
        ['#', 'Factor', 'How it decides'],
        [
          ['1', 'Valid notice, in time', 'The letter went out on day 31, and nobody reads on'],
          ['2', 'Records made at the time', 'A daily report with two signatures outweighs any witness'],
          ['3', 'Proof of cause', 'The gate was locked for 62 days, and completion waited for 41'],
          ['4', 'An accepted baseline', 'The engineer rejected it in month 2, and nobody replied'],
          ['5', 'The method of analysis', 'It needs monthly updates, and three of them are missing'],
          ['6', 'Amounts with receipts', 'The payroll is believed, and the formula is not'],
          ['7', 'Clear presentation', 'Page 214 refers to a letter that is not enclosed'],
        ],
      ],
    },
    {
      warn: [
        'Where your time is best spent',
        'Lesson 4.2 was the longest lesson of this course, and its subject ranks only fifth. A letter sent on time and a diary kept every day settle more cases than all the methods in it. They cost ten minutes each, long before anyone thinks of a claim.',
      ],
    },

    { h: 'The register behind the claim' },
    {
      p: 'A claim is collected more than it is written. If you have kept the delay register of lesson 2.5, every event already has its row:',
    },
    {
      tbl: [
        ['Field', 'Example'],
        [
          ['Number', 'DE-01'],
          ['Event', 'No access to the site'],
          ['Known since', '12 February'],
          ['Cause', 'The client had not obtained the permit'],
          ['Responsible', 'Employer'],
          ['Activities', 'Earthworks, foundations'],
          ['Impact', '62 days claimed'],
          ['Notice', 'Letter 0147 of 26 February, day 14'],
          ['Clauses (1999 edition)', '2.1, 8.4, 20.1'],
          ['Status', 'Detailed claim sent; the engineer has 42 days to respond'],
        ],
      ],
    },
    {
      p: 'Sort these rows, and much of the claim is there. By the date of the notice they are the notice log, by the date of the event the chronology. By cause they are the list of events, and by letter the index of the appendices. If the engineer rejects the claim, it goes to the dispute board that the FIDIC forms provide, and in the end to arbitration, and the rows go with it.',
    },

    { h: 'The cost of staying longer' },
    {
      p: `Some costs run with time, whether anything is built or not. In the months in which our substation was held up, the accounts show AED ${money(dayRates.prolongation)} a day of them. For the ${paidDays} paid days of lesson 4.3 that is AED ${money(paidDays * dayRates.prolongation)}. There are four kinds:`,
    },
    {
      ul: [
        '<b>People:</b> site management, engineers, planners, security.',
        '<b>Facilities:</b> offices, camp, power, water, vehicles.',
        '<b>Plant</b> that has to stay: cranes, scaffolding, generators.',
        '<b>Company costs:</b> head office, insurance, guarantees.',
      ],
    },
    {
      warn: [
        'Two errors that keep coming back',
        `The wrong period: in the last months, with half the site gone home, a day costs only AED ${money(lastMonths)}. Whoever takes the rate from there gives away ${paidDays} × ${money(dayRates.prolongation - lastMonths)} = AED ${money(paidDays * (dayRates.prolongation - lastMonths))}. And the wrong basis: the preliminaries of the tender, spread over its days (lesson 4.3).`,
      ],
    },

    { h: 'From scope to claim' },
    {
      p: 'Look back along the course. You divided the scope (1.2), and activities followed from it. They got durations (1.3), logic (1.4) and calendars (1.6), and so the dates could be calculated (1.5). You froze a baseline (2.1), measured against it every month (2.3 and 2.4), and could say in money and in time where the job stood (3.1 and 3.2). When it was delayed, the register and the updates showed by whom (2.5 and 4.2). Take out one link, and the claim at the end of the chain falls.',
    },
    {
      p: 'What holds the chain together is honesty, and that is a practical matter. A progress figure that was improved a little, a finish that was pinned to its date, an event that the monthly report left out: each of these helps for a month, and is read aloud years later. The best protection that a planner has is a file that agrees with the site. On Monday, begin with yours: read the programme clause, open the calendars, count the open ends, and start the register.',
    },
    {
      say: [
        'Arbitrator, construction disputes',
        'By the third day I know whose records I can believe. From then on, the others are only arguing.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: `Under a FIDIC contract of the 1999 edition, a contractor claims ${asked.claimed} days. The analysis is excellent, and nobody doubts that the employer caused the delay. The notice was given ${asked.notice} days after the contractor had learned of the event. <b>What is the likely outcome?</b>`,
    opts: [
      `All ${asked.claimed} days, since the employer caused the delay.`,
      `${asked.claimed - (asked.notice - asked.period)} days, since the notice was ${asked.notice - asked.period} days late.`,
      'No extension, since the notice was a condition of the right to claim.',
      `All ${asked.claimed} days, but without any money.`,
    ],
    a: 2,
    hint: 'How long was the period, and what is lost with it?',
    why: `The notice was due within ${asked.period} days. It is a condition precedent, so when it is missed the right itself is gone, and nobody looks at the analysis any more. That the employer is at fault does not revive it (A). The loss is not measured by the days of lateness (B), and it takes the time as well as the money (D). Some laws soften such clauses where they lead to plain injustice; that is a hope and no plan.`,
  },
};
