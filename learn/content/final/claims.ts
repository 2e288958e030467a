/*
 * Holds the multiple-choice questions on delay claims as plain data, with no calculation and no
 * functions. Each record pairs a question text with its options and the position of the right one.
 * Every date, float and answer is written by hand, so a changed number in a text has to be checked
 * against the options and the key beside it. The import is type-only and leaves nothing behind at
 * run time.
 */
import type { ChoiceQuestion } from '../records';

/**
 * The key `a` counts from 0 in the order of `opts`, so moving or inserting an option means
 * changing `a` too. In the first question 15 late days fit into 40 days of float, which leaves
 * completion alone and makes option 1 right. In the FIDIC question both periods run from 10 May:
 * 28 days end on 7 June and 42 days on 21 June, hence option 2. The 2 August in the wrong options
 * is 84 days out, the period of the 2017 edition. Question texts carry `<b>` markup, the options
 * none.
 */
export const claimsQuestions: ChoiceQuestion[] = [
  {
    type: 'mcq',
    q: 'In March the employer’s drawings for the boundary fence come 15 days late; the fence has 40 days of float. In the same weeks the contractor’s crane stands still, and with it the critical path. The contractor claims concurrent delay. <b>Is it?</b>',
    opts: [
      'Yes, because both delays fell into the same weeks.',
      'No, because the late drawings did not delay completion.',
      'Yes, because each party was responsible for one of them.',
      'No, because a crane breaking down is nobody’s fault.',
    ],
    a: 1,
  },
  {
    type: 'mcq',
    q: 'A contract follows the FIDIC Yellow Book of 1999 without changes. On 10 May the contractor learns of an event that will delay the works. <b>By when are the notice of claim and the fully detailed claim due?</b>',
    opts: [
      'Both by 7 June',
      'Notice by 21 June, detailed claim by 2 August',
      'Notice by 7 June, detailed claim by 21 June',
      'Notice by 7 June, detailed claim by 2 August',
    ],
    a: 2,
  },
  {
    type: 'mcq',
    q: 'In month 11 of the works, the employer instructs one more 33 kV feeder. The latest monthly update is sound, and both sides want to know now what the change does to completion. <b>Which analysis do you propose?</b>',
    opts: [
      'Impacted as-planned: put the feeder into the baseline and reschedule.',
      'Collapsed as-built: take the feeder out of the finished programme.',
      'As-planned against as-built: compare the dates once the works are complete.',
      'Time impact analysis: put the feeder into the latest update and reschedule.',
    ],
    a: 3,
  },
  {
    type: 'mcq',
    q: 'Other trades kept crossing the cable crew’s trench, and the contractor claims the man-hours that were lost. <b>Which comparison proves the loss best?</b>',
    opts: [
      'The same crew’s hours per metre in an undisturbed stretch and in the disturbed one',
      'All hours that were booked on the cable works and the hours allowed in the tender',
      'The crew’s hours per metre and the output that an industry handbook gives',
      'The hours booked and what the foreman remembers as normal for such a trench',
    ],
    a: 0,
  },
  {
    type: 'mcq',
    q: 'Two years later the parties dispute on which day the switchgear room was handed over to the contractor. <b>Which document weighs most?</b>',
    opts: [
      'The sworn statement of the contractor’s site manager',
      'The as-built programme drawn up by the contractor’s expert',
      'The daily report of that day, signed by both sides',
      'The chronology in the contractor’s claim',
    ],
    a: 2,
  },
];
