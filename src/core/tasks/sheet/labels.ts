/*
 * Gives constraints and task types their wording in the sheet. Labels are not unique: "start-on"
 * and "mandatory-start" share one, so a label does not lead back to a single type.
 */
import type { ConstraintType } from '../../schedule/activity';
import type { TaskType } from '../work/task-type';

/** What the sheet calls constraints; "asap" stands for none. */
export const constraintTypeNames: Readonly<Record<ConstraintType | 'asap', string>> = {
  asap: 'As Soon As Possible',
  'start-on-or-after': 'Start No Earlier Than',
  'start-on-or-before': 'Start No Later Than',
  'finish-on-or-after': 'Finish No Earlier Than',
  'finish-on-or-before': 'Finish No Later Than',
  'start-on': 'Must Start On',
  'mandatory-start': 'Must Start On',
  'finish-on': 'Must Finish On',
  'mandatory-finish': 'Must Finish On',
  'as-late-as-possible': 'As Late As Possible',
};

/**
 * A new task type does not compile until it is named here.
 */
export const taskTypeNames: Readonly<Record<TaskType, string>> = {
  'fixed-units': 'Fixed Units',
  'fixed-duration': 'Fixed Duration',
  'fixed-work': 'Fixed Work',
};
