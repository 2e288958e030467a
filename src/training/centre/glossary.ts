/**
 * Holds the words of the glossary with their explanations, and finds those that contain a text.
 * The list is fixed and nothing here changes it: matchingEntries goes through all of it for each
 * search and returns a new array with the same entry objects. GlossaryView draws that result as it
 * comes, so the order of the list is the order on the screen.
 */
interface TrainingGlossaryEntry {
  /**
   * An abbreviation stands in brackets within the term, which is how a search for “cpi” finds the
   * cost performance index. The view uses the whole term as a key, so it has to be unique.
   */
  term: string;
  /** Another word for it; with the name of a layout if that is where the word belongs. */
  alt?: string;
  /**
   * Searched as well as shown, so its wording decides under which other words an entry turns up:
   * “float” also finds “Near-critical” and “Open end”, which have it only here.
   */
  def: string;
}

/**
 * Kept in alphabetical order by hand, as no code sorts it; a new entry has to be put in its place.
 */
export const trainingGlossary: readonly TrainingGlossaryEntry[] = [
  { term: '4D', def: 'A 3D model with time: every element is linked to the activity that builds it.' },
  {
    term: 'Activity',
    alt: 'Task (Project, 4D)',
    def: 'A piece of work with a duration, dates and links to other work.',
  },
  { term: 'Actual cost (AC)', def: 'What the work done so far has really cost.' },
  {
    term: 'Actual dates',
    def: 'The days on which an activity has really started and finished. P6 marks them with an A.',
  },
  { term: 'Baseline', def: 'The approved plan, frozen so that every update can be compared with it.' },
  { term: 'Budget at completion (BAC)', def: 'The budget of all the work of the project.' },
  { term: 'Calendar', def: 'The days and hours on which work is done, with its holidays.' },
  {
    term: 'Constraint',
    def: 'A date set by hand, such as “start no earlier than”. Links should do most of the work instead.',
  },
  {
    term: 'Cost performance index (CPI)',
    def: 'Earned value divided by actual cost. Below 1.0, work costs more than its budget.',
  },
  { term: 'Critical path', def: 'The longest chain of linked activities. A day lost on it is a day lost at the end.' },
  {
    term: 'Critical path method (CPM)',
    def: 'Working out early and late dates by going through the links forward, then backward.',
  },
  {
    term: 'Data date',
    alt: 'Status date (Project)',
    def: 'The line between what has happened and what is forecast. Each update moves it forward.',
  },
  { term: 'Earned value (EV)', def: 'The budget of the work that has been done: budget times percent complete.' },
  { term: 'Estimate at completion (EAC)', def: 'What the whole project is now expected to cost.' },
  { term: 'Finish variance', def: 'How many days the current finish lies after the baseline finish, or before it.' },
  { term: 'Forecast', def: 'The dates and costs that are expected now for the work that remains.' },
  {
    term: 'Free float',
    alt: 'Free slack (Project)',
    def: 'How far an activity can slip before the next activity has to start later.',
  },
  { term: 'Lag', def: 'Working days that a link adds between two activities, such as the curing of concrete.' },
  {
    term: 'Level of effort',
    def: 'Work that lasts as long as other work does, such as supervision. It drives no dates.',
  },
  { term: 'Look-ahead', def: 'The activities of the next few weeks, in the detail that the site needs.' },
  { term: 'Milestone', def: 'An event without a duration, such as an approval or an energisation.' },
  { term: 'Near-critical', def: 'With so little float that one bad week can make it critical.' },
  { term: 'Negative float', def: 'The days to be recovered, because a constraint or a deadline cannot be met.' },
  {
    term: 'Open end',
    def: 'An activity without a predecessor or without a successor. Its dates or its float mislead.',
  },
  { term: 'Original duration', alt: 'Duration', def: 'The working days that an activity was planned to take.' },
  {
    term: 'Percent complete',
    def: 'How much of an activity has been done, best taken from something that can be counted.',
  },
  { term: 'Planned value (PV)', def: 'The budget of the work that the baseline wanted done by now.' },
  {
    term: 'Relationship',
    alt: 'Dependency',
    def: 'A link between two activities: finish to start, start to start, finish to finish or start to finish.',
  },
  { term: 'Remaining duration', def: 'The working days that an activity still needs. It drives the forecast finish.' },
  { term: 'Resource', def: 'People, plant or material that an activity needs, with its rate.' },
  { term: 'S-curve', def: 'Cost or work added up over time: slow at the start, steep in the middle, flat at the end.' },
  {
    term: 'Schedule performance index (SPI)',
    def: 'Earned value divided by planned value. Below 1.0, less has been done than planned.',
  },
  { term: 'Slicer', def: 'Buttons on a dashboard that filter all its widgets at once.' },
  {
    term: 'Total float',
    alt: 'Total slack (Project)',
    def: 'How far an activity can slip before the project finishes later. Critical activities have none.',
  },
  { term: 'Update cycle', def: 'Collect progress, enter it, run the schedule, check, report: each week or month.' },
  { term: 'WBS', def: 'The work breakdown structure: the project, divided into parts that can be planned and paid.' },
  {
    term: 'Weightage',
    def: 'The share that each activity has in the progress of the project, by its cost, hours or duration.',
  },
  { term: 'XER', def: 'The file in which Primavera P6 hands over a project.' },
];

/** The entries that contain a text, in any letter case. */
export function matchingEntries(search: string): readonly TrainingGlossaryEntry[] {
  // Both sides are put in lower case, so “FLOAT” finds “Total float”. The text is looked for as
  // one piece, spaces included: “critical path” is found, “path critical” is not.
  const wanted = search.toLowerCase();
  // The three parts are searched as one text, with spaces that keep the end of one from running
  // into the start of the next. “slack” finds free and total float through alt alone. Without the
  // default for alt, an entry that has none would contain the word “undefined” and turn up in a
  // search for it. The filter keeps the order of the list, and gives an empty array where nothing
  // matches.
  return trainingGlossary.filter(({ term, alt = '', def }) => `${term} ${alt} ${def}`.toLowerCase().includes(wanted));
}
