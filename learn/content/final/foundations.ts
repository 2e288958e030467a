/*
 * Builds the questions on network logic, float, work breakdown and crew sizes. The numbers for the
 * calculated questions come from constants that feed both the wording and the answer, so the two
 * can't drift apart. The question about three chains is the exception: its texts are filled from
 * constants, but its key is fixed by hand and holds only for certain proportions between them. The
 * calculated answers are whole numbers with the present values, so nothing is rounded to decimals
 * here.
 */
import type { FinalQuestion } from '../records';

/** Three chains from start to finish, in working days, and what is cut from the longest. */
const chains = { longest: 112, second: 108, third: 95, cut: 10 };
/**
 * How much can be cut from the longest chain before the second one decides the finish: 112 − 108 =
 * 4. Cutting 10 days leaves 102, yet the project still needs 108 and so gains only 4. The keyed
 * option is right only while the cut is at least this large and the second chain is no shorter
 * than the third. A cut of exactly 4 would make two options show the same number, and so would a
 * cut of 8, where the remainder is 4 as well.
 */
const headroom = chains.longest - chains.second;

/** Floats, in working days. */
const trench = { start: 34, duration: 14, latestFinish: 57 };
/**
 * Free float is measured against the earliest follower, so the answer takes the smaller of the two
 * starts: 38 − (20 + 15) = 3. The later start would give 6, and the late finish gives the total
 * float, 47 − 35 = 12, which is not what is asked. The text reads exactly two entries of
 * `nextStarts` while the minimum runs over the whole array, so a third entry would count in the
 * answer without appearing in the question.
 */
const panels = { start: 20, duration: 15, latestFinish: 47, nextStarts: [41, 38] };

/**
 * One crew manages 160 × 25 = 4,000 m in the time allowed, and 18,600 / 4,000 is 4.65. The answer
 * rounds up to 5, because four crews would pull only 16,000 m. The question prints the length with
 * the fixed `en-US` locale, so it reads 18,600 whatever the language of the machine.
 */
const pulling = { metres: 18_600, metresADay: 160, days: 25 };

/**
 * Total float is the latest finish less the earliest finish, 57 − (34 + 14) = 9 for the first
 * calculated question. Its tolerance of 0.01 is far below one day, so a result that is off by a
 * whole day lies outside it. Keys of choice questions count from 0 and follow the order of `opts`.
 * In the question on the cable trays the key is 1 because an activity without a successor passes
 * its 30 days on to nothing in the network, even though pulling really waits on site.
 */
export const foundationsQuestions: FinalQuestion[] = [
  {
    type: 'mcq',
    q: `Three chains lead from the start of a network to its finish and share nothing on the way. They are ${chains.longest}, ${chains.second} and ${chains.third} working days long. You cut ${chains.cut} days from an activity on the longest. <b>How much earlier does the project finish?</b>`,
    opts: [
      `${chains.cut} days, because the activity is critical.`,
      'Not at all, because the other chains keep their length.',
      `${headroom} days, because then the second chain decides.`,
      `${chains.cut - headroom} days, because the rest is lost as float.`,
    ],
    a: 2,
  },
  {
    type: 'calc',
    q: `Counted from day 0, an activity can start on day ${trench.start} at the earliest. It lasts ${trench.duration} days and has to be finished by day ${trench.latestFinish} if completion is to hold. <b>How many days of total float does it have?</b>`,
    a: trench.latestFinish - (trench.start + trench.duration),
    tol: 0.01,
  },
  {
    type: 'calc',
    q: `Counted from day 0, an activity can start on day ${panels.start} at the earliest and lasts ${panels.duration} days; its late finish is day ${panels.latestFinish}. Two activities follow it, finish-to-start and without lag. Their early starts are day ${panels.nextStarts[0]} and day ${panels.nextStarts[1]}. <b>How many days of free float does it have?</b>`,
    a: Math.min(...panels.nextStarts) - (panels.start + panels.duration),
    tol: 0.01,
  },
  {
    type: 'mcq',
    q: 'In the WBS of a cable route, the excavation of the joint bays stands under “Civil works” and again under “Joint bays”. Both branches have a budget for it. <b>What follows?</b>',
    opts: [
      'It counts twice, and the branches add up to more than the contract.',
      'Nothing, as long as one subcontractor excavates for both branches.',
      'Two owners watch over it, so that a delay is noticed sooner.',
      'Its activities share their total float between the two branches.',
    ],
    a: 0,
  },
  {
    type: 'mcq',
    q: 'A substation is worth AED 180 million. <b>Which of these elements has the right size for a work package?</b>',
    opts: [
      'Lighting of the guardhouse, AED 0.2 million',
      'Cable trench, second lot, AED 2.4 million',
      '33 kV switchgear, AED 12 million',
      'All civil works, AED 58 million',
    ],
    a: 1,
  },
  {
    type: 'calc',
    q: `${pulling.metres.toLocaleString('en-US')} m of cable must be pulled within ${pulling.days} working days. One crew pulls ${pulling.metresADay} m a day, and there is room for all the crews you need. <b>How many crews do you order?</b> Answer with a whole number.`,
    a: Math.ceil(pulling.metres / (pulling.metresADay * pulling.days)),
    tol: 0.01,
  },
  {
    type: 'mcq',
    q: 'The as-built drawings are drawn while the cables are being laid. They cannot be complete sooner than 5 days after the last cable is in. <b>Which link from the laying to the drawings says so?</b>',
    opts: [
      'Finish-to-start with a lag of 5 days',
      'Start-to-start with a lag of 5 days',
      'Finish-to-finish with a lag of 5 days',
      'Start-to-finish with a lag of 5 days',
    ],
    a: 2,
  },
  {
    type: 'mcq',
    q: 'Panel testing follows panel wiring, finish-to-start with a lag of −5 days. The reviewer rejects the link. <b>What is wrong with it?</b>',
    opts: [
      'Scheduling software ignores a lag below zero, so the link has no effect.',
      'It gives the wiring a negative total float of 5 days.',
      'It counts as a missing successor, because the two activities overlap.',
      'Testing is to start 5 days before an event whose date nobody knows yet.',
    ],
    a: 3,
  },
  {
    type: 'mcq',
    q: 'In month 8 of 24, an activity for cable trays takes 30 days longer than planned. On site, cable pulling waits for the trays. In the programme the activity has no successor. <b>What does the next update show?</b>',
    opts: [
      'Completion moves by 30 days, because cable pulling is waiting.',
      'Completion stays, because the delay has nothing that it could push.',
      'Cable pulling moves by 30 days, and completion by what its float leaves.',
      'The activity becomes critical, because it has used up its float.',
    ],
    a: 1,
  },
];
