/*
 * Builds a review exercise on a small activity network that is to be solved with a pencil. The
 * activity list is the single source: `datesOf` calculates it once as given and once with a longer
 * duration for cable pulling, and the stages take their numeric answers and explanations from
 * these two results. The first four stages use the original dates, and the last two compare them
 * with the changed ones. Which option is right in a multiple-choice stage is a fixed position, so
 * a changed duration or link calls for a fresh look at those.
 */
import type { LevelReview } from '../records';
import { datesOf, type NetworkActivity } from './network';

/**
 * The order matters. `datesOf` looks up the finish of each predecessor while it walks down the
 * list, so an activity placed above one of its predecessors would get NaN for its dates. The ids
 * have to stay single characters, because `lengthOf` reads a chain letter by letter.
 */
const activities: NetworkActivity[] = [
  { id: 'A', name: 'Excavation', days: 10, after: [] },
  { id: 'B', name: 'Transformer foundation', days: 14, after: ['A'] },
  { id: 'C', name: 'Cable trench', days: 18, after: ['A'] },
  { id: 'D', name: 'Transformer erection', days: 12, after: ['B'] },
  { id: 'E', name: 'Switchgear room', days: 24, after: ['A'] },
  { id: 'F', name: 'Cable pulling', days: 9, after: ['C', 'E'] },
  { id: 'G', name: 'Switchgear panels', days: 10, after: ['E'] },
  { id: 'H', name: 'Termination and testing', days: 15, after: ['D', 'F', 'G'] },
];
/**
 * The dates under the original durations. H starts on day 44, when G ends, and finishes on day 59.
 * F ends on day 43 and so has one day of float.
 */
const { B, C, D, F, G, H } = datesOf(activities);
/**
 * Durations by id, for the texts and for `lengthOf`. It has to be filled before the exercise
 * object below is built, since that calls `lengthOf` straight away.
 */
const daysOf = Object.fromEntries(activities.map(({ id, days }) => [id, days]));

/** What cable pulling takes after the crew has walked the route. */
const pulling = 13;
/**
 * 13 − 9 = 4 days more than on the sheet.
 */
const extra = pulling - daysOf.F;
/**
 * Replaces F by a copy with the new duration and keeps the order of the list. The original
 * activities stay as they are, so the table in the brief and `daysOf` still show 9 days.
 */
const later = datesOf(activities.map((each) => (each.id === 'F' ? { ...each, days: pulling } : each)));
/**
 * 62 − 59 = 3, one day less than the 4 that were added, because F first uses up its single day of
 * float. The second option of stage 5 is the answer of a learner who forgets this: 59 + 4 = 63.
 */
const finishMoves = later.H.earlyFinish - H.earlyFinish;

/**
 * The four options of stage 2 are the complete set of paths from A to H, as its explanation
 * claims, so a new link may call for another option. Their lengths are 51, 52, 58 and 59 days, and
 * the answer 3, counted from 0, points to the last. In stage 6 the answer is G with 3 days of
 * float, against 6 for C and 11 for D.
 */
export const networkByHand: LevelReview = {
  id: 'B1',
  lvl: 1,
  name: 'THE NETWORK BY HAND',
  tag: 'eight activities · two passes · no software',
  intro:
    'A contractor builds a small substation for a pumping station and has sent you eight activities on one sheet of paper. The site manager asks when it will be finished, and where a day can be lost without anybody noticing. Your laptop is in the other office. You have a pencil.',
  brief: [
    {
      p: 'All links are finish-to-start without lag. All activities work on the same calendar, and no date is imposed on any of them. Count in working days from day 0: what starts on day 0 and lasts 10 days finishes on day 10, and its successor can start on day 10.',
    },
    {
      tbl: [
        ['Id', 'Activity', 'Days', 'After'],
        activities.map(({ id, name, days, after }) => [`<b>${id}</b>`, name, `${days}`, after.join(', ') || '–']),
      ],
    },
    {
      tip: [
        'Draw it before you calculate',
        'One box for each activity, with room for four numbers: the earliest start and finish on top, the latest below. Keep the sheet. The last two stages change one duration and ask you to look again.',
      ],
    },
  ],
  stages: [
    {
      type: 'calc',
      q: '<b>Stage 1 of 6.</b> Work through the network from left to right. How many working days does the substation take?',
      a: H.earlyFinish,
      tol: 0.01,
      unit: 'days',
      why: `Termination and testing waits for the last of its three predecessors. Transformer erection is done on day ${D.earlyFinish}, cable pulling on day ${F.earlyFinish}, the panels on day ${G.earlyFinish}. So it starts on day ${H.earlyStart}, and ${daysOf.H} days later you are finished: day ${H.earlyFinish}.`,
    },
    {
      type: 'mcq',
      q: '<b>Stage 2 of 6.</b> Which chain is the critical path?',
      opts: ['A – B – D – H', 'A – C – F – H', 'A – E – F – H', 'A – E – G – H'],
      a: 3,
      why: `These are all the ways through the network, and they take ${lengthOf('ABDH')}, ${lengthOf('ACFH')}, ${lengthOf('AEFH')} and ${lengthOf('AEGH')} days. The longest one decides, if only by a day.`,
    },
    {
      type: 'calcs',
      q: '<b>Stage 3 of 6.</b> Now from right to left. How many days of total float do these three have?',
      parts: [
        { l: 'B, transformer foundation', a: B.totalFloat },
        { l: 'C, cable trench', a: C.totalFloat },
        { l: 'F, cable pulling', a: F.totalFloat },
      ],
      tol: 0.01,
      why: `Termination has to start on day ${H.lateStart}. That gives the foundation a late finish of ${B.lateFinish} against an early one of ${B.earlyFinish}, the trench ${C.lateFinish} against ${C.earlyFinish}, and cable pulling ${F.lateFinish} against ${F.earlyFinish}. The differences are ${B.totalFloat}, ${C.totalFloat} and ${F.totalFloat} days.`,
    },
    {
      type: 'calcs',
      q: '<b>Stage 4 of 6.</b> And how many days of free float do these two have?',
      parts: [
        { l: 'B, transformer foundation', a: B.freeFloat },
        { l: 'C, cable trench', a: C.freeFloat },
      ],
      tol: 0.01,
      why: `Transformer erection can start on day ${D.earlyStart}, the moment its foundation is done, so the foundation has no free float: its ${B.totalFloat} days belong to the chain. Cable pulling cannot start before day ${F.earlyStart}, because it waits for the switchgear room. The trench is done on day ${C.earlyFinish} and can lose ${C.freeFloat} days without holding anybody up.`,
    },
    {
      type: 'mcq',
      q: `<b>Stage 5 of 6.</b> The cable crew has walked the route and now asks for ${pulling} days instead of ${daysOf.F}. What is the critical path, and when is the substation finished?`,
      opts: [
        `A – E – F – H, day ${later.H.earlyFinish}`,
        `A – E – F – H, day ${H.earlyFinish + extra}`,
        `A – E – G – H, day ${H.earlyFinish}, as before`,
        `A – C – F – H, day ${lengthOf('ACFH') + extra}`,
      ],
      a: 0,
      why: `Cable pulling now ends on day ${later.F.earlyFinish}, after the panels on day ${later.G.earlyFinish}, and takes over the critical path. It asked for ${extra} more days and had ${F.totalFloat} of float, so completion moves by ${finishMoves}, to day ${later.H.earlyFinish}.`,
    },
    {
      type: 'mcq',
      q: '<b>Stage 6 of 6.</b> With the new duration, which activity off the critical path do you watch most closely?',
      opts: [
        `C, the cable trench, with ${later.C.totalFloat} days of float`,
        `G, the panels, with ${later.G.totalFloat} days of float`,
        `F, cable pulling, with ${F.totalFloat} day of float`,
        `D, transformer erection, with ${later.D.totalFloat} days of float`,
      ],
      a: 1,
      why: `The panels were critical an hour ago and now have ${later.G.totalFloat} days to spare, the least of all that have any. Lose those and you have two critical paths. Cable pulling had ${F.totalFloat} day under the old duration; now it has none. The trench has ${later.C.totalFloat} days and transformer erection ${later.D.totalFloat}.`,
    },
  ],
};

/** The length of a chain under the durations of the sheet. */
function lengthOf(chain: string): number {
  // Adds the durations letter by letter: 'AEGH' gives 10 + 24 + 10 + 15 = 59. A letter that is no
  // activity id would turn the sum into NaN.
  return [...chain].reduce((days, id) => days + daysOf[id], 0);
}
