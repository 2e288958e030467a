import type { LevelNumber } from './course';

export interface SequenceExercise {
  /** "SQ1" to "SQ5"; the result is kept under it. */
  id: string;
  lvl: LevelNumber;
  title: string;
  intro: string;
  /** The steps in their right order. All differ, since they are judged by their texts. */
  items: string[];
}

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
      'Reschedule to the new data date and clear up what the scheduling log reports.',
      'Compare the new dates and the new critical path with those of last month.',
      'Write the report on what has moved and why, and bring the delay register up to date.',
    ],
  },
  {
    id: 'SQ3',
    lvl: 4,
    title: 'A time impact analysis',
    intro:
      'The client has added two 33 kV bays in the middle of the works. Put the steps in order that show what this costs in time.',
    items: [
      'Take the programme that was in force and update its progress to just before the event.',
      'Model the event as a fragnet and link it to the activities that it holds up.',
      'Reschedule, and measure how far the completion date has moved.',
      'Leave the event in the programme and go on to the next one by date.',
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
      'Erect the frame of the building.',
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
      'A claim for an extension of time is read by people who have little of it. Put its ten parts in the order in which they build on each other.',
    items: [
      '<b>Executive summary</b>: the days and the money claimed, on one page',
      '<b>Contractual basis</b>: the clauses relied on, and the notices given under them',
      '<b>Project narrative</b>: what was to be built, and by which programme',
      '<b>As-built chronology</b>: what happened instead, month by month',
      '<b>Delay events</b>: each departure from the plan, with its cause and its records',
      '<b>Delay analysis</b>: how far these events moved the completion date',
      '<b>Concurrency</b>: which of the days found the contractor late as well',
      '<b>Quantum</b>: what the days that remain have cost',
      '<b>Mitigation</b>: what was done to keep days and cost from growing further',
      '<b>Appendices</b>: the records that all of this refers to',
    ],
  },
];
