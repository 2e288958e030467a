/**
 * Lists twenty badges as plain data, each with an id, a title and a sentence on what was done to
 * earn it. The conditions exist only as prose: counts and limits such as 90 seconds or AED 350,000
 * are part of the text, and nothing here computes or tests them. Rewording a sentence therefore
 * changes what a reader sees and no rule. The sentences are in the past tense because they
 * describe something already achieved.
 */
interface CourseBadge {
  /**
   * Unique within the list, and not derivable from the title: tallowmark belongs to Master planner
   * and calpedant to Calendar pedant. A title can be reworded on its own, but a changed id would
   * no longer match one stored earlier.
   */
  id: string;
  n: string;
  /** What has been done to earn it. */
  d: string;
}

/** The badges of the game that the course once was. It grants none; old progress files may hold some. */
export const BADGES: CourseBadge[] = [
  { id: 'float', n: 'Float keeper', d: 'Worked out total and free float right in three exercises.' },
  { id: 'paths', n: 'Pathfinder', d: 'Found the critical path in four exercises.' },
  { id: 'auditor', n: 'Auditor', d: 'Flagged every defect of a programme extract, and no clean row.' },
  { id: 'cost', n: 'Cost controller', d: 'Gave five right answers in a row on earned value.' },
  { id: 'timelord', n: 'Time reader', d: 'Solved the earned schedule exercise in less than 90 seconds.' },
  { id: 'claim', n: 'Claimant', d: 'Completed the level 4 review, a delay claim from events to entitlement.' },
  { id: 'frontload', n: 'Curve reader', d: 'Recognised the shape of eight S-curves in a row.' },
  { id: 'calpedant', n: 'Calendar pedant', d: 'Solved three exercises on working hours and calendars.' },
  { id: 'noshort', n: 'No short cuts', d: 'Answered every check of a level without having an answer shown.' },
  { id: 'comeback', n: 'Comeback', d: 'Completed a level review after failing it.' },
  { id: 'seven', n: 'Seven days', d: 'Answered a check right on each of seven days in a row.' },
  { id: 'thirty', n: 'Thirty days', d: 'Answered a check right on each of thirty days in a row.' },
  { id: 'perfect', n: 'Right first time', d: 'Answered every check of a level at the first attempt.' },
  { id: 'logician', n: 'Logician', d: 'Solved two exercises on relationship types and lags.' },
  { id: 'dcma', n: 'Schedule doctor', d: 'Solved two exercises on the DCMA 14-point assessment.' },
  { id: 'pert', n: 'Three points', d: 'Solved the exercise on three-point estimates.' },
  { id: 'crasher', n: 'Bargain hunter', d: 'Saved 12 days for less than AED 350,000 in the crashing exercise.' },
  { id: 'forensic', n: 'Forensic mind', d: 'Chose the strongest option in all four decision scenarios.' },
  { id: 'sequencer', n: 'Sequencer', d: 'Put all five processes in their right order.' },
  { id: 'tallowmark', n: 'Master planner', d: 'Completed all four level reviews and passed the final assessment.' },
];
