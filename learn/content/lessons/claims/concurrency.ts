/*
 * Defines the lesson on concurrent delay as a single constant that consists of literals, with no
 * calculation and no other value taken in. Its one import is a type, which is erased when the code
 * is compiled, so the module needs nothing else at run time. The blocks lead from who bears time
 * and money, through the meaning of concurrency and the ways to resolve it, to a summed-up
 * register and a multiple-choice question. Because each figure is written into the prose, the
 * compiler can check the shape of the blocks but not whether the numbers agree with one another.
 */
import type { CourseLesson } from '../../records';

/**
 * The register figures hang together: 62 + 55 + 18 = 135 days of extension, and 62 + 55 − 28 = 89
 * paid days, since the storms bring time without money. The claim lesson uses the same 89. The
 * prose describes the values with which the calculator below it opens, so the two have to be
 * changed together. June in the question is a separate example of 30 days, unrelated to the
 * overlap of 28; its last option is half of it. The number 1 fits the second option counted from
 * zero, and the explanation refutes the others as A, C and D, so their order is fixed.
 */
export const concurrency: CourseLesson = {
  id: 'L19',
  lvl: 4,
  t: 'Concurrent delay and entitlement',
  sub: 'Which delays bring time and which bring money, and what happens when both sides are late at once',
  body: [
    {
      p: 'In June the client’s drawings are late, and in June the contractor’s cable crew is late too. Either of them would have held up energisation. Who pays for June? Courts have answered that in different ways, and anyone who gives you a single answer is describing one country.',
    },

    { h: 'Who bears the time and who the money' },
    { ig: 'entitlement' },
    {
      tbl: [
        ['Kind of delay', 'Caused by', 'Time', 'Money', 'On our substation'],
        [
          [
            '<b>Excusable, compensable</b>',
            'The employer',
            'Yes',
            'Yes',
            'DE-01, access to the site; DE-04, new 33 kV bays',
          ],
          ['<b>Excusable, not compensable</b>', 'Neither: it is neutral', 'Yes', 'No', 'DE-03, exceptional storms'],
          ['<b>Not excusable</b>', 'The contractor', 'No', 'No', 'DE-02, failed factory test; DE-05, panel wiring'],
        ],
      ],
    },
    {
      p: 'The numbers are those of the delay register. Take the middle row: a storm of the kind that the contract recognises moves the completion date, so the employer gets no damages for those days. The contractor gets no money for them either. Each side bears its own loss. But read the clause before you give up the money. FIDIC pays for some events that are nobody’s fault, such as ground that no survey could have foreseen under the Red and Yellow Books.',
    },

    { h: 'What concurrent means' },
    {
      def: [
        'Concurrent delay',
        'A period in which completion is held up by two causes, one from each side, either of which would have been enough.',
      ],
    },
    {
      p: 'That sentence holds four conditions. Both causes are <b>effective</b>: a drawing that came late and that nobody was waiting for is none. Both are <b>critical</b>. Their effects <b>overlap in time</b>: not the letters about them, but the days on which work stood still. And each is <b>sufficient alone</b>. Take one condition away, and you have two ordinary delays that are judged one by one.',
    },
    { ig: 'concurrency' },

    { h: 'Beginning together or felt together' },
    {
      p: 'Do the two events have to <i>begin</i> at the same time? In the strictest sense, yes, and then concurrency hardly ever occurs: two parties seldom fail on the same morning.',
    },
    {
      p: 'Far more often they begin apart and are <i>felt</i> together. The employer’s delay runs from 1 May to 30 June, the contractor’s from 1 June to 31 July, and in June completion waits for both. Many analysts treat that June as concurrent. In the strict sense it belongs to the employer, who was late first. Say which sense you mean, because the other side may well mean the other.',
    },
    {
      warn: [
        'Float ends the discussion',
        'The employer’s drawings came 15 days late, on a chain that had 20 days of float on that day. They have delayed nothing, so they cannot be concurrent with anything. Look up the float before you argue about the law.',
      ],
    },

    { h: 'How it is resolved' },
    {
      tbl: [
        ['Approach', 'Its rule', 'Where it is favoured'],
        [
          [
            'Dominant cause',
            'The weightier cause takes the whole period',
            'Often argued, and by now seldom accepted in England',
          ],
          [
            'Apportionment',
            'The period is divided by the weight of the causes',
            'Scotland, and courts that may divide fault',
          ],
          ['Allocation by contract', 'A clause says who bears it', 'Wherever such a clause is clear'],
        ],
      ],
    },
    {
      p: 'The mainstream answer in English law is <b>time but not money</b>. The contractor gets the extension, because the employer held up the work as well. It gets no prolongation cost, because its own delay would have kept it on site in any case.',
    },
    {
      ok: [
        'Look for a clause first',
        'Many particular conditions now settle concurrency in one sentence, and often against the contractor. Then the table above is of historical interest. And under a law that you do not know, ask somebody who does before you write a letter.',
      ],
    },

    { h: 'Two claims with two proofs' },
    {
      p: 'More time, and the cost of staying longer, are two claims, even when they arise from one event. Whoever wins the first has not won the second:',
    },
    {
      tbl: [
        ['', 'Extension of time', 'Prolongation cost'],
        [
          ['Gives', 'A later date, and no damages until then', 'Money for the longer stay'],
          ['You prove', 'That the event moved completion', 'That the cost was incurred because of it'],
          ['Valued by', 'Days on the critical path', 'Actual cost in the period of the delay'],
          ['With concurrency', 'Usually still granted', 'Usually lost'],
        ],
      ],
    },
    {
      warn: [
        'Prolongation is proved from the accounts',
        'It is what the longer stay has cost: salaries, rents and generators in the months in which the delay occurred. To divide the preliminaries, the tender’s price for running the site, by the days of the contract is quick, and is rejected just as quickly.',
      ],
    },

    { h: 'Adding it up' },
    {
      p: 'The calculator opens with our contractor’s register, and with the days that were <i>claimed</i>: of the 62 for late access, lesson 4.2 accepted only 41. The employer’s 62 + 55 and the storms’ 18 make an extension (EOT) of 135 days. On 28 of the employer’s days the contractor was late as well, so 117 − 28 = 89 are paid. Damages (LD) run on the 74 days on which the contractor alone held up completion. Vary the overlap, and see what it changes.',
    },
    { w: 'eot' },

    { h: 'Testing a claim of concurrency' },
    { p: 'Sooner or later a letter says: “These delays were concurrent.” Ask four things before you answer:' },
    {
      ol: [
        '<b>Were both critical</b> at the time? Use the update of that month, not today’s programme.',
        '<b>Did their effects overlap,</b> and for how many days?',
        '<b>Would each have been enough</b> without the other?',
        '<b>What does the contract say?</b>',
      ],
    },
    {
      say: [
        'Claims manager, EPC contractor',
        'Usually their event had three weeks of float. For that I need no lawyer. I need last April’s file.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'All through June, late drawings from the employer and a late crew of the contractor both hold up the critical path, and either alone would have done so. The contract is silent on concurrency. <b>What is the likely outcome for these 30 days under English-law principles?</b>',
    opts: [
      'No extension of time, since the contractor was late as well.',
      '30 days of extension, without prolongation cost.',
      '30 days of extension, with full prolongation cost.',
      '15 days of extension, since the two causes weigh the same.',
    ],
    a: 1,
    hint: 'Treat the date and the money as two questions.',
    why: 'The employer held up the work, so it cannot take damages for June: the contractor gets the 30 days. But the contractor’s own delay would have kept it on site in June anyway, so the employer’s delay has caused it no additional cost. To refuse all time (A) would let the employer profit from its own delay. Full cost (C) would pay for what the contractor lost itself. To divide the days (D) is apportionment, which English courts do not apply to time.',
  },
};
