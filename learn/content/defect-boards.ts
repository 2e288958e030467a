/*
 * Holds the exercises in which a learner reads a table from a construction programme and looks for
 * the rows that are wrong. A board brings its story, its column heads and its rows; a row with
 * `bad` counts as a defect, and that text gives the reason and the remedy. The boards are plain
 * data, yet the numbers in cells, introductions and explanations depend on one another. For the
 * first board, the test beside it parses the cells and recalculates the floats, so the format and
 * place of those cells matter as much as their values. The second board is not recalculated there,
 * so its numbers need checking by hand.
 */
import type { LevelNumber } from './records';

/**
 * Cells and headings match by position only. The type does not tie the length of `c` to that of
 * `cols`, so a forgotten cell compiles and shifts the ones after it. Defects come from `bad`
 * alone, and bold cells are no substitute: U1010 and U1040 have one without `bad`, while C1020 has
 * `bad` and no bold cell. U1040 is a row that is right although it looks odd: the 17 working days
 * from 13 to 31 October brought it to 50%, so another 17 remain, and not the 7 that 24 − 17 would
 * give.
 */
export interface DefectBoard {
  /** "DF1" or "DF2"; the result is kept under it. */
  id: string;
  /**
   * DF1 is on level 1 and DF2 on level 2, and their defects differ in kind. DF1 tests the network:
   * links, calendars, constraints and the floats that follow from them. DF2 tests progress against
   * the data date, which takes a count of working days. U1050 began on 15 October, so 4 + 6 + 5 =
   * 15 days had passed by the 31st; 25 − 15 leaves the 10 days, and 15 ÷ 25 gives the 60%. U1080
   * took 23 days for 80%, which is 5.75 days for the missing 20%, hence the “about six” in its
   * explanation.
   */
  lvl: LevelNumber;
  /**
   * Names the document to be checked and gives away none of its defects, which leaves the search
   * to the learner. The test finds DF1 by its place, as the first element of `DEFECTS`, and not by
   * title or id. A board put in front of it would be parsed in its stead, and a table like that of
   * DF2 has no predecessors, calendars or floats to parse.
   */
  title: string;
  /**
   * Carries the facts that the rows cannot show and the explanations count on. In DF1 these
   * include the progress up to 31 August, the meaning of the two calendars and the 240 working
   * days after C1170. C1150 has no successor, so those days set its limit: its 40 days end on 16
   * October, C1170 is reached 95 working days later, and 95 + 240 gives the 335d. The test keeps
   * its own copy of the 240, so both have to change together. In DF2 the log has to name U1150 and
   * U1160, because that table has no column for predecessors.
   */
  intro: string;
  /**
   * The order counts in DF1, because the test takes its cells by place. It relies on their
   * spelling too: a finished row says just “100”, a range of progress ends in the present figure
   * after a space, a missing constraint is a lone dash, and a lag reads like “FS−4d”. One row
   * traced: C1090 went “0 → 40”, so 60% of its 30 days are left, which is 18, and it finishes on
   * 20 September. C1100 is pinned to the morning of 15 September, and the six working days from
   * the 15th to the 20th give the −6d.
   */
  cols: string[];
  /** `c` holds a cell for each column, the second being the name of the activity. `bad` explains what is wrong, where something is. */
  rows: { c: string[]; bad?: string }[];
}

/*
 * The floats of DF1 follow from its own rows, defects included, with work from Monday 1 September 2025 and no holidays.
 * Whoever changes a duration, a link or a date has to work out the floats and dates in the explanations anew, too.
 */
export const DEFECTS: DefectBoard[] = [
  {
    id: 'DF1',
    lvl: 1,
    title: 'The civil works of a submitted programme',
    intro:
      'A contractor has submitted the detailed programme of a 132/33 kV substation, with progress up to Sunday 31 August. You check its civil works for the client. The extract shows every link between these activities: C1000 starts the project, and C1170 leads on to the GIS installation, from which the project needs another 240 working days. Durations and floats count the days of each activity’s own calendar: “6-day” leaves out Sundays, “7-day” runs through. “0 → 80” means 0% complete last month and 80% now.',
    cols: ['ID', 'Activity', 'Duration', 'Predecessor', 'Calendar', 'Constraint', 'Total float', '% complete'],
    rows: [
      { c: ['C1000', 'Commencement Date (milestone)', '0d', '—', '6-day', '—', '—', '100'] },
      { c: ['C1010', 'Clear and level the site', '24d', 'C1000', '6-day', '—', '—', '100'] },
      {
        c: ['C1020', 'Erect tower crane', '18d', 'C1010', '6-day', '—', '4d', '90 → 90'],
        bad: '<b>Stalled progress.</b> Two days of work were left a month ago, and two days are left now. Either the crane stands and nobody has reported it, or something is in the way, and with cranes that is usually the load test. A crane at 90% lifts nothing, and in six working days the columns will need it. Ask what is missing and who brings it by when, and enter a remaining duration that says so.',
      },
      { c: ['C1030', 'Control building: ground slab', '30d', 'C1010', '6-day', '—', '0d', '0 → 80'] },
      { c: ['C1040', 'Control building: columns and roof slab', '40d', 'C1020, C1030', '6-day', '—', '0d', '0'] },
      {
        c: ['C1050', 'Control building: cure roof slab', '21d', 'C1040', '6-day', '—', '0d', '0'],
        bad: '<b>A continuous process on a working-day calendar.</b> Concrete also hardens on Sundays. On the six-day calendar its 21 days last 25, and because this chain has no float, the handover comes three working days later than it need. Put the curing on the 7-day calendar, as C1110 has it.',
      },
      {
        c: ['C1060', 'Control building: walls, services, finishes', '68d', 'C1050', '6-day', '—', '0d', '0'],
        bad: '<b>Too long to control.</b> One bar for three trades and more than eleven weeks, where 44 working days call for a reason. In week six it will be “in progress”, and nobody will be able to say whether it is late. Have it divided by trade and by floor into activities of a month at most, each with its own predecessor.',
      },
      {
        c: ['C1070', 'Excavate cable trenches', '36d', '—', '6-day', '—', '17d', '0'],
        bad: '<b>No predecessor.</b> Nothing holds this start, so the software puts it on 1 September, the first day after the update. But the excavators are in the transformer pits until 20 September. Link it to C1090, and see what the missing link was hiding: the 17 days of float are gone, and the trenches now decide when the civil works are complete.',
      },
      { c: ['C1080', 'Cable trench walls and covers', '40d', 'C1070', '6-day', '—', '17d', '0'] },
      {
        c: ['C1090', 'Excavate transformer pits', '30d', 'C1010', '6-day', '—', '<b>−6d</b>', '0 → 40'],
        bad: '<b>Negative float.</b> The pits will be ready on 20 September, six working days after the latest date that the programme allows them. That date comes from no contract; it comes from the mandatory start of C1100. Have the constraint removed and read the float again: it is +9 days. Had it stayed negative, you would be looking at a real delay, and would ask for a recovery plan.',
      },
      {
        c: ['C1100', 'Transformer foundations', '30d', 'C1090', '6-day', 'Mandatory start 15 Sep', '0d', '0'],
        bad: '<b>A hard constraint.</b> It starts the foundations on 15 September whatever the logic says, and the pits they stand in will be ready on 20 September. Everything behind them is thus shown six working days too early, with six days of float that do not exist. Have the constraint removed and let C1090 set the date. If 15 September was promised to somebody, that belongs in a milestone, where a miss can be seen.',
      },
      { c: ['C1110', 'Cure transformer foundations', '14d', 'C1100', '7-day', '—', '18d', '0'] },
      {
        c: ['C1120', 'Lower groundwater at the oil separator', '12d', 'C1100', '6-day', '—', '15d', '0'],
        bad: '<b>A continuous process on a working-day calendar.</b> Pumps run day and night. On this calendar they stop every Saturday evening, and by Monday the water is back. The programme also has no fuel and no watchman for Sundays, which somebody will have to pay. Put the pumping on the 7-day calendar.',
      },
      { c: ['C1130', 'Transformer fire walls', '24d', 'C1110', '6-day', '—', '15d', '0'] },
      {
        c: ['C1140', 'Oil separator', '28d', 'C1120 FS−4d', '6-day', '—', '15d', '0'],
        bad: '<b>A lead.</b> “Start four days before the groundwater is down” means: start in the water. It also asks the foreman to count back from a day that he cannot know yet. If some of the work can be done in the wet, such as delivering the formwork, give it an activity of its own. The rest follows C1120 finish to start, without the minus.',
      },
      {
        c: ['C1150', 'Boundary wall and gates', '40d', 'C1010', '6-day', '—', '<b>335d</b>', '0'],
        bad: '<b>No successor, hence excessive float.</b> No row names C1150 as its predecessor, so it may run until the last day of the project: 335 working days, more than a year, in which the wall can be late without the programme noticing. Nobody installs GIS on a site without a gate. Link it to C1170, and 95 days of float remain, which is a number one can plan with.',
      },
      { c: ['C1160', 'Roads and surfacing', '42d', 'C1080, C1130, C1140', '6-day', '—', '15d', '0'] },
      { c: ['C1170', 'Civil works complete (milestone)', '0d', 'C1060, C1160', '6-day', '—', '0d', '0'] },
    ],
  },
  {
    id: 'DF2',
    lvl: 2,
    title: 'The first monthly update',
    intro:
      'You review programmes for the client, and the first monthly update of a new substation has arrived. The project started on Wednesday 1 October. The data date is the evening of Friday 31 October, and people work from Monday to Saturday. The scheduling log names two activities without a successor: U1150 and U1160.',
    cols: ['ID', 'Activity', 'Duration', 'Remaining', '% type', '% complete', 'Actual start', 'Resource'],
    rows: [
      { c: ['U1000', 'Commencement Date (milestone)', '0d', '0d', 'Physical', '100', '01 Oct', '—'] },
      {
        c: [
          'U1010',
          'Project management (level of effort)',
          '540d',
          '513d',
          '<b>Duration</b>',
          '5',
          '01 Oct',
          'Project team',
        ],
      },
      { c: ['U1020', 'Topographic survey', '12d', '0d', 'Physical', '100', '02 Oct', 'Survey crew'] },
      {
        c: ['U1030', 'Soil investigation', '30d', '<b>9d</b>', 'Physical', '25', '08 Oct', 'Drilling crew'],
        bad: '<b>Remaining duration not re-judged.</b> 21 working days have gone and a quarter of the boreholes is drilled. The 9 days are plain subtraction, 30 − 21. At the pace so far the other three quarters take 63 days, so everything that waits for the soil report is shown 54 days too early. Ask what will make the drilling faster. If the answer is a second rig, calculate with two; if there is none, enter 63.',
      },
      { c: ['U1040', 'Site offices', '24d', '<b>17d</b>', 'Physical', '50', '13 Oct', 'Building crew'] },
      {
        c: ['U1050', 'Clear and level the site', '25d', '10d', '<b>Duration</b>', '60', '15 Oct', 'Earthworks crew'],
        bad: '<b>The wrong type of percent complete.</b> Duration percent counts days: 15 of 25 have passed, so the site is “60% complete”, whether the bulldozer moved or not. Cleared ground can be measured. Have the type changed to Physical and the share of the area entered that has reached its level. For U1010 the same type is right, because management is spent by the day.',
      },
      {
        c: ['U1060', 'Site fence', '30d', '27d', 'Physical', '10', '<b>04 Nov</b>', 'Fencing crew'],
        bad: '<b>An actual date after the data date.</b> The update ends on 31 October and reports work that began on 4 November. Somebody has entered next week’s plan as a fact. One such date is enough for the other side to doubt all the others, and in a claim they will. Have the date and the 10% removed; if the fence does start on 4 November, the next update will say so.',
      },
      { c: ['U1070', 'Layout drawings', '36d', '18d', 'Physical', '50', '11 Oct', 'Design team'] },
      {
        c: ['U1080', 'Single-line diagrams', '20d', '<b>0d</b>', 'Physical', '80', '06 Oct', 'Design team'],
        bad: '<b>An impossible remaining duration.</b> A fifth of the diagrams is missing, and no time is needed to draw it. The software believes that and starts the protection design at once, on drawings that do not exist. The first 80% took 23 working days, so the rest takes about six. Ask the lead designer, and enter what he says.',
      },
      {
        c: ['U1090', 'Earthing study', '15d', '15d', 'Physical', '0', '—', '<b>—</b>'],
        bad: '<b>No resource.</b> The study has no hours and no cost, so it weighs nothing: finish it, and the progress of the project does not move. The histogram does not know either that an engineer is busy for 15 days. Milestones need no resource, since there is no work in them. A study does; have the engineer and the hours assigned.',
      },
      { c: ['U1100', 'GIS specification and order', '30d', '10d', 'Physical', '70', '06 Oct', 'Procurement team'] },
      { c: ['U1110', 'Control building: excavation', '28d', '28d', 'Physical', '0', '—', 'Earthworks crew'] },
      { c: ['U1120', 'Control building: foundations', '40d', '40d', 'Physical', '0', '—', 'Concrete crew'] },
      { c: ['U1130', 'GIS bays: installation', '42d', '42d', 'Physical', '0', '—', 'GIS crew'] },
      { c: ['U1140', '33 kV cables: pulling', '36d', '36d', 'Physical', '0', '—', 'Cable crew'] },
      {
        c: ['U1150', 'Final tests and trial run', '24d', '24d', 'Physical', '0', '—', 'Testing crew'],
        bad: '<b>No logic to the contract milestone.</b> The log says that nothing follows the final tests. They can run three months late, and Time for Completion, which depends on them in the contract, stays where it is in the programme. Every report would show the project on time until the day it is not. Have U1150 linked to U1160. That U1160 has no successor is right: it is the end.',
      },
      { c: ['U1160', 'Time for Completion (milestone)', '0d', '0d', 'Physical', '0', '—', '—'] },
    ],
  },
];
