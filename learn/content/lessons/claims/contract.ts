/*
 * Defines the lesson on the contract as one constant made up of literals, from the standard forms
 * and their clause numbers to the claim notice, time at large and the particular conditions, and
 * closes with a multiple-choice question. The only import is a type and leaves nothing behind at
 * run time. Periods such as the 28 days are repeated in tables, prose, the timeline and the
 * question, with no shared constant behind them. A change to one period therefore means going
 * through all of these places, and through the claim lesson, which holds its own copy of the 28.
 */
import type { CourseLesson } from '../../records';

/**
 * The timeline is a template string over several lines, so its line breaks and the spaces that
 * align its columns belong to the text; indenting it like the code around it would change the
 * content. Its count starts at day 0, the day of knowledge, which makes day 28 the last good day
 * and day 29 too late. The question counts alike: 3 March plus 28 days is 31 March. In the clause
 * table the 1999 number stands before the 2017 one, and swapping them would mislead without any
 * type error. The explanation names options B, C and D by letter, so the first must stay first.
 */
export const contract: CourseLesson = {
  id: 'L17',
  lvl: 4,
  t: 'The contract behind the programme',
  sub: 'The FIDIC books, the clauses a planner needs, the 28 days of a claim notice, and time at large',
  body: [
    {
      p: 'When a programme is due and what it has to show, how soon a delay must be reported, and whether it brings more time: all of this stands in the contract. Planners who have never read it learn about it from a letter.',
    },

    { h: 'The FIDIC books' },
    {
      p: 'FIDIC, the international federation of consulting engineers, publishes the standard forms on which many large works in the Gulf are based. They are known by the colour of their covers, and three of them matter to you:',
    },
    {
      tbl: [
        ['Book', 'Full title', 'Who designs', 'Who bears the risk', 'Typical use'],
        [
          ['<b>Red</b>', 'Construction', 'The employer', 'Shared', 'Buildings, roads, civil works'],
          [
            '<b>Yellow</b>',
            'Plant and Design-Build',
            'The contractor',
            'Shared',
            'Substations, power and water plants',
          ],
          [
            '<b>Silver</b>',
            'EPC/Turnkey Projects',
            'The contractor',
            'Nearly all the contractor',
            'Plants bought ready to run',
          ],
        ],
      ],
    },
    {
      p: 'Under the Silver Book, the contractor gets more time for little besides variations and what the employer itself has caused. Exceptional weather and unexpected ground are the contractor’s own problem. Our substation is built under the Yellow Book of 1999.',
    },
    { ig: 'fidic' },

    { h: 'Clauses to know by their numbers' },
    {
      p: 'Two editions are in use, 1999 and 2017, and their numbers differ. Find out which one you have before you quote a clause in a letter.',
    },
    {
      tbl: [
        ['1999', '2017', 'Subject', 'Why a planner cares'],
        [
          ['8.3', '8.3', 'Programme', 'Due within 28 days of the notice to commence'],
          ['8.4', '8.5', 'Extension of time', 'The list of what may move completion; in short: EOT'],
          ['8.6', '8.7', 'Rate of progress', 'If you fall behind, the engineer may demand a recovery plan'],
          ['8.7', '8.8', 'Delay damages', 'What each late day costs; on site they say LDs'],
          ['20.1', '20.2', 'Claims', 'A notice within 28 days, or no claim'],
          ['2.1', '2.1', 'Access to the site', 'The commonest of the early delays'],
          ['4.12', '4.12', 'Unforeseeable physical conditions', 'The rock that no survey showed'],
          ['13', '13', 'Variations', 'New scope, and the time that it needs'],
        ],
      ],
    },
    {
      ok: [
        'The programme clause asks for more than a programme',
        'The contractor also has to warn of events that may delay the work, and to issue a revised programme once the current one no longer matches the site. In the 1999 edition both stand in clause 8.3; in 2017 the warning got a clause of its own, 8.4.',
      ],
    },

    { h: 'The claim notice' },
    {
      p: 'The clause that costs contractors most is the one on claims. Both editions demand a notice within 28 days, and both attach the same consequence to missing it:',
    },
    {
      fx: `day 0    you know of it
day 28   last day for <b>notice</b>
day 29   no time, no money

detailed claim, from day 0
1999 edition   <b>42 days</b>
2017 edition   <b>84 days</b>`,
    },
    {
      warn: [
        'The clock starts with your knowledge',
        'The notice is a condition precedent: without it there is no right to claim, however good the case. Count the 28 days from the day on which you became aware of the event, or should have, and not from the day on which it reaches the critical path. An English judge once read the 1999 clause more kindly. Do not build on that.',
      ],
    },
    {
      p: 'So give notice early, in writing, and to the person whom the contract names; a remark in the minutes is not enough. Three sentences will do: “On 12 February we learned that the site permit is missing. The earthworks cannot start. We claim more time, and the cost of the delay.” A notice that proves unnecessary can be withdrawn. The 2017 edition hears reasons for a late one, but there the notice also lapses if the contractual basis of the claim is not stated by day 84.',
    },
    {
      tip: [
        'A notice log',
        'List each event with the day on which you learned of it, the last day for its notice, and the number of the letter. Go through the list every week. Day 21 is a good day to be reminded.',
      ],
    },

    { h: 'When the completion date falls away' },
    {
      def: [
        'Time at large',
        'The contract no longer has a completion date that can be enforced, and the contractor only has to finish within a reasonable time.',
      ],
    },
    {
      p: 'Behind it stands the <b>prevention principle</b>: nobody may hold others to a date that they themselves made impossible to meet. If the employer delays the work and the contract offers no extension for that, the date falls, and without a date there are no delay damages.',
    },
    {
      p: 'It is rare, because the FIDIC forms extend the time for whatever the employer causes. It can arise where somebody has deleted such a ground from the particular conditions, or where extensions are due and nobody decides on them.',
    },
    {
      warn: [
        'A fallback and no strategy',
        'Arguing for time at large takes years, and ends with a “reasonable time” that somebody else determines. Courts outside the English tradition may not follow the argument at all. Claim the extension that the contract offers.',
      ],
    },

    { h: 'Reading the particular conditions' },
    {
      p: 'The standard form is where a contract begins. What the employer has changed stands in the particular conditions, and these prevail. Read them for six things:',
    },
    {
      ol: [
        '<b>The notice period.</b> Is it still 28 days? Some employers make it 14, or 7.',
        '<b>The grounds for more time.</b> Which of them have been deleted?',
        '<b>The float.</b> Does the contract say whose it is?',
        '<b>The method of analysis.</b> Is one prescribed?',
        '<b>Your duties for the programme.</b> Which software, how much detail, how often?',
        '<b>Silence.</b> If the engineer does not answer, is the programme accepted?',
      ],
    },
    {
      say: [
        'Contracts manager, EPC contractor',
        'We lost 60 days because somebody had changed the notice period to 14. It stood on page 211. I now read contracts from the back.',
      ],
    },
  ],
  check: {
    type: 'mcq',
    q: 'Under a FIDIC contract of the 1999 edition, the contractor learns on 3 March that the client’s transformers will arrive late. The delay reaches the critical path on 10 July. <b>From when should it count the 28 days for the notice?</b>',
    opts: [
      'From 3 March, when the contractor learned of the event.',
      'From 10 July, when the event began to delay completion.',
      'From the arrival of the transformers, when the delay can be measured.',
      'From the next monthly update, which shows the delay for the first time.',
    ],
    a: 0,
    hint: 'The clause speaks of what the contractor knows, not of what the programme shows.',
    why: 'The clause speaks of the day on which the contractor became aware of the event, or should have. The notice is due by 31 March, more than three months before anything becomes critical. Whoever waits for the critical path (B) needs a tribunal that reads the clause kindly. Neither the full extent of the delay (C) nor the next report (D) has anything to do with it. What the notice cannot say yet follows with the detailed claim.',
  },
};
