/*
 * Holds the exercises in which a learner puts the steps of a process in order. Each entry carries
 * its own solution: the order of its `items` is the right one, and no separate answer key exists.
 * Moving a line therefore changes what counts as correct.
 */
import type { LevelNumber } from './records';

/**
 * One ordering exercise. Texts serve as the identity of the steps, so rewording one is harmless as
 * long as it stays different from the others in the same list.
 */
export interface SequenceExercise {
  /** "SQ1" to "SQ5"; the result is kept under it. */
  id: string;
  /**
   * Independent of the place in the list: the exercises stand in the order of their ids, with
   * levels 2, 2, 4, 1 and 4.
   */
  lvl: LevelNumber;
  title: string;
  /**
   * Sets the scene and often names the first and the last step. Where it also gives the number of
   * steps, as “Twelve stages” and “ten parts” do, it has to change together with `items`.
   */
  intro: string;
  /** The steps in their right order. All differ, since they are judged by their texts. */
  items: string[];
}

/**
 * Most steps mention what an earlier one has produced, and this is what makes a single order
 * defensible. In SQ4 the foundations need “levelled ground”, the bays are assembled in “the clean
 * hall”, and the cables go to “the tested bays”. A reworded step should keep such a link, or two
 * neighbours could be swapped with equal right. The same device works in SQ2, where “the checked
 * progress” puts the copy of the file after the collecting, and in SQ5, where “the days that
 * remain” puts the money after the concurrency. The bold tags in SQ5 are part of the texts.
 */
export const SEQUENCES: SequenceExercise[] = [
  {
    id: 'SQ1',
    lvl: 2,
    title: 'Buying the switchgear',
    intro:
      'The 220 kV GIS bays are built to order, and the site waits for them. Put the milestones of their procurement in order, from the requisition to the day they stand on site.',
    items: [
      'Requisition issued, with the technical specification',
      'Vendors’ bids compared and one of them recommended',
      'Purchase order placed with the chosen vendor',
      'Vendor’s drawings approved for manufacture',
      'Bays manufactured to the approved drawings',
      'Finished bays tested at the factory, with the engineer as witness',
      'Tested bays packed, shipped and cleared through customs',
      'Bays delivered to site and inspected for transport damage',
    ],
  },
  {
    id: 'SQ2',
    lvl: 2,
    title: 'The monthly update',
    intro:
      'It is the last week of the month, and the programme is due for its update. Put the steps in order, from the cut-off to the report.',
    items: [
      'Fix the cut-off date: what happens on site after it belongs to next month.',
      'Collect the progress up to the cut-off from the site teams and check it.',
      'With the checked progress in hand, save a copy of last month’s file to work in.',
      'Enter the actual starts and finishes in the copy.',
      'Judge afresh how long each activity that has started still needs.',
      'Move the data date to the cut-off and reschedule.',
      'Read the log of that run, and mend what it reports.',
      'With the log clean, analyse and report what has moved, and enter new delays in the register.',
    ],
  },
  {
    id: 'SQ3',
    lvl: 4,
    title: 'A time impact analysis',
    intro:
      'The client has added two 33 kV bays in the middle of the works. Put the steps in order that show what this costs in time.',
    items: [
      'Take the programme as it stood just before the event, with the progress up to that day.',
      'Model the event as a fragnet and link it to the activities that it holds up.',
      'Reschedule, and measure how far the completion date has moved.',
      'Go on to the next event by date, and begin again with the programme as it stood then.',
    ],
  },
  {
    id: 'SQ4',
    lvl: 1,
    title: 'Building a substation',
    intro:
      'Twelve stages turn an empty plot into a 220/33 kV GIS substation under voltage. Put them in order. Each stage needs what the one before it leaves behind.',
    items: [
      'Clear the plot and level it.',
      'Excavate the levelled ground and cast the foundations of the GIS building.',
      'Lay the earthing grid round the finished foundations and backfill over it.',
      'Erect the frame of the building, now that the ground is closed again.',
      'Put roof and walls on the frame, so that the building is weathertight.',
      'Seal the floor of the dry GIS hall, and clean the hall until it is free of dust.',
      'Assemble the GIS bays in the clean hall.',
      'Fill the assembled bays with gas and test them at high voltage.',
      'Connect the power cables to the tested bays.',
      'Test the protection from end to end, with all cables connected.',
      'Go through the complete test records with the utility and obtain its permission to energise.',
      'Energise the substation and pass the acceptance tests under load.',
    ],
  },
  {
    id: 'SQ5',
    lvl: 4,
    title: 'The claim document',
    intro:
      'A claim for an extension of time is read by people who have little of it. Put its ten parts in order, so that each builds on what has been read before.',
    items: [
      '<b>Executive summary</b>: the days and the money claimed, on one page',
      '<b>Contractual basis</b>: the clauses that give the right, and the notices given under them',
      '<b>Narrative</b>: what was planned and what happened, before any single event is taken up',
      '<b>Delay events</b>: each by itself, with its date and its cause',
      '<b>Cause and effect</b>: which work each of these events held up',
      '<b>Delay analysis</b>: how many days the work held up has cost the completion date',
      '<b>Concurrency</b>: on which of these days the contractor was late as well',
      '<b>Quantum</b>: what the days that remain have cost in money',
      '<b>Mitigation</b>: what was done so that days and money did not become more',
      '<b>Appendices</b>: the records that all of this refers to',
    ],
  },
];
