/*
 * Builds one lesson on the two passes through a network as a plain data object, with a closing
 * calculation question whose figures all come from a single record. Three constants are derived
 * from that record as the module loads, in an order that matters: the early finish comes first,
 * because both floats subtract it. The free float becomes the accepted answer, and the total float
 * appears in the explanation as the figure a learner might mistake for it. The teaching text is
 * written out by hand and uses a separate network of four activities, so changing the question
 * leaves the lesson body as it is.
 */
import type { CourseLesson } from '../../records';

/** The activity of the question, in days of the project. */
const asked = { earlyStart: 42, duration: 9, lateFinish: 63, successorStart: 55 };
/**
 * Days are counted here as points on a line, not as calendar dates, so the duration is added
 * without taking a day off: 42 + 9 = 51. A successor could therefore start on day 51 itself with
 * no gap. Both floats below rely on this convention. Subtracting one day here, as for an inclusive
 * count, would raise each of them by one and put the question at odds with the forward pass in the
 * lesson, where A ends on day 5 and B starts on day 5.
 */
const earlyFinish = asked.earlyStart + asked.duration;
/**
 * This is the accepted answer: 55 − 51 = 4 days. One subtraction is enough because the question
 * speaks of a single successor; with several, the earliest of their starts would have to be used,
 * since the first one to be held up sets the limit. The successor must not start before day 51, or
 * the result turns negative and the question no longer describes room to move. The same value is
 * printed in the explanation, so the answer and its working cannot drift apart.
 */
const freeFloat = asked.successorStart - earlyFinish;
/**
 * Here the result is 63 − 51 = 12 days, the figure reached by someone who uses the late finish
 * instead of the successor. It has to differ from the free float, or the wrong method would also
 * give the right answer. The explanation prints the difference, 12 − 4 = 8, as the days that would
 * already delay the successor. That sentence makes sense only while the late finish lies after the
 * successor's early start, as 63 lies after 55.
 */
const totalFloat = asked.lateFinish - earlyFinish;

/**
 * The worked figures in the body depend on each other, though nothing calculates them. Lengthen C
 * from 6 days to 8 and its early finish becomes 13, its float 0, and the tables, the float example
 * and the passage on equal chains all need new numbers. The imposed date is chained in the same
 * way: 15 − 19 = −4 for A, B and D, and C falls from 2 to −2. Spaces and line breaks inside the
 * backtick strings belong to the text and keep the columns aligned, so re-indenting them changes
 * what the string holds.
 */
export const criticalPath: CourseLesson = {
  id: 'L5',
  lvl: 1,
  t: 'The critical path and float',
  sub: 'Two passes and a subtraction, what float means to a site and to a contract, and when it turns negative',
  body: [
    {
      p: 'The critical path method consists of two passes through the network and one subtraction. Software does it in a blink. Do it once by hand all the same, so that you notice when the blink is wrong.',
    },

    { h: 'The forward pass: earliest dates' },
    {
      p: 'Take four activities: excavate for a transformer (A, 5 days), pour its foundation (B, 8 days), lay the earthing around it (C, 6 days), and set the transformer in place (D, 6 days). B and C wait for A, and D waits for both. Begin at day 0 and go forward. The <b>early start</b> (ES) plus the duration is the <b>early finish</b> (EF):',
    },
    {
      fx: `    ES  +  days  =  EF
A    0  +     5  =   5
B    5  +     8  =  13
C    5  +     6  =  11
D   13  +     6  =  <b>19</b>`,
    },
    {
      p: 'B and C start when A is finished. Where several predecessors meet, the latest of them decides: the foundation is done on day 13 and the earthing on day 11, so D starts on day 13. The project takes 19 days. Software writes the same moment in two ways, since it counts days and not the lines between them: A finishes on the evening of the 5th day, and B starts on the morning of the 6th.',
    },

    { h: 'The backward pass: latest dates' },
    {
      p: 'Now ask how late each activity may be without moving day 19. The last one may finish when it does anyway, so its <b>late finish</b> (LF) is 19. Go back from there, and subtract the durations to get each <b>late start</b> (LS):',
    },
    {
      fx: `    LF  −  days  =  LS
D   19  −     6  =  13
C   13  −     6  =   7
B   13  −     8  =   5
A    5  −     5  =   <b>0</b>`,
    },
    {
      p: 'B and C both have to be done when D starts, on day 13. A has two successors, and has to be done in time for the one in the greater hurry: B on day 5, not C on day 7. On the way forward the latest date decides, on the way back the earliest. In a network like this one you must end at day 0 again; if you do not, there is a slip in your arithmetic.',
    },

    { h: 'Total float: room before the project is late' },
    { def: ['Total float', 'The days that an activity can be late before the project finishes later.'] },
    {
      fx: `TF = LS − ES = LF − EF
C  =  7 −  5 = 13 − 11 = <b>2 days</b>`,
    },
    { ig: 'floatchain' },
    {
      p: 'A, B and D have no float; C has 2 days. If the earthing consisted of two activities in a row, digging and laying, each would show 2 days of float, and they would be the same 2 days. The first crew to use them leaves none for the second, without noticing. Lengthen C in the calculator day by day, and watch the path move.',
    },
    { w: 'cpm' },

    { h: 'Free float: room before the next activity is late' },
    { def: ['Free float', 'The days that an activity can be late before any of its successors starts later.'] },
    {
      fx: `FF = next ES − EF
C  =      13 − 11 = <b>2 days</b>`,
    },
    {
      p: '“Next” is the successor that starts first. (FF is also the finish-to-finish link of lesson 1.4; nobody has ever cleared that up.) Free float is the activity’s own, and no other crew feels it when you use it. On one calendar and without imposed dates it never exceeds the total float. With an imposed completion date it can, since an activity may then have a total float of −10 days and a free float of 0.',
    },
    {
      p: 'The two answer two people. The foreman asks: “Can I start on Thursday without holding up the next crew?” That is free float. The project manager asks: “Can this wait a week without costing us the completion date?” That is total float.',
    },

    { h: 'Two definitions of critical' },
    {
      p: 'By one definition the critical path is the <b>longest path</b>: the chain of activities that sets the finish. By the other, every activity is critical whose <b>total float</b> is zero, or below a limit that you choose. In our small network both pick A, B and D.',
    },
    {
      p: 'They part company when dates are imposed, when activities work on different calendars, or when a project has several finish milestones, each with a chain of its own. P6 offers both in its scheduling options, so two planners can colour the same file differently and both be right. Say which one you use.',
    },
    {
      tip: [
        'If they ask you in an interview',
        'The critical path is the longest path through the network, and it sets the earliest possible completion. Its activities have the least float. That is zero in a simple network, and something else as soon as a date is imposed.',
      ],
    },

    { h: 'Equal and nearly equal chains' },
    {
      p: 'Let the earthing take 8 days instead of 6. Both chains are then 19 days long, and there are two critical paths. Pay for a second crew on the foundation, and you gain nothing: the earthing still ends on day 13.',
    },
    {
      p: 'A chain that is only a little shorter needs almost as much attention, because one bad week makes it critical. On a project of about two years, reviewers examine every chain with less than 10 to 15 days of float. Print these for your own meetings too, not only the red ones.',
    },

    { h: 'Finishing later than a required date' },
    {
      p: 'The first draft of a programme usually ends later than the contract allows. Impose the contract date on the last activity, and the backward pass begins there:',
    },
    {
      fx: `required finish         day 15
calculated finish     − day 19
                      ────────
float of A, B and D    <b>−4 days</b>`,
    },
    {
      p: 'C, which had 2 days, now shows −2. Negative float is <b>information</b> when the date is a real obligation: you are 4 days late, and this is the chain to shorten, by a second crew, an overlap or an earlier order (lesson 3.5). Take 2 days out of B and 2 are still missing, by then on both chains. It is a <b>defect</b> when somebody has pinned a wish to the middle of the network, which paints half the programme red over nothing.',
    },

    { h: 'Who owns the float' },
    {
      p: 'Whoever uses float first does not pay for being late, so float is worth money, and people argue about whose it is:',
    },
    {
      ul: [
        '<b>The project’s.</b> Whoever needs it first may use it. Most published guidance takes this view.',
        '<b>The contractor’s.</b> It planned to be early, and paid for that, so the employer should not use it up.',
        '<b>Whoever the contract names.</b> Particular conditions often settle it in a sentence. Find that sentence before you need it.',
      ],
    },
    {
      ok: [
        'Why hardly any programme ends early',
        'A contractor who plans to finish 40 days before the contract date shows 40 days of float that the employer’s delays may use up. That is why so many programmes end on the very day. When you review one, look for the 40 days: they sit in round durations and long lags.',
      ],
    },
  ],
  check: {
    type: 'calc',
    q: `An activity can start on day ${asked.earlyStart} and takes ${asked.duration} days. Its late finish is day ${asked.lateFinish}. Its one successor has an early start of day ${asked.successorStart}. <b>What is the free float of the activity?</b>`,
    a: freeFloat,
    tol: 0.01,
    unit: 'days',
    hint: 'Free float looks at the next activity, not at the end of the project. One of the four figures is not needed.',
    why: `The activity finishes on day ${asked.earlyStart} + ${asked.duration} = ${earlyFinish} at the earliest, and its successor starts on day ${asked.successorStart}: <b>${asked.successorStart} − ${earlyFinish} = ${freeFloat} days</b>. The late finish leads to the total float, ${asked.lateFinish} − ${earlyFinish} = ${totalFloat} days. Of these, the last ${totalFloat - freeFloat} would already hold up the successor.`,
  },
};
