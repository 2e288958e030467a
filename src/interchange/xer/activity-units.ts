import type { Activity } from '../../core/schedule/activity';
import { leftAfter, unitsPercent } from '../../core/schedule/percent-complete';
import type { Schedule, XerRow } from '../../core/schedule/schedule';
import { formatXerAmount, numberOf } from './rows';

/*
 * P6 keeps the units of an activity in its own row too, and works out its percentage from them. They are those of its
 * assignments, but for materials; an activity without assignments may have some as well.
 */

const unitFields = ['target', 'act', 'remain'].flatMap((part) => [`${part}_work_qty`, `${part}_equip_qty`]);

const noUnits = unitFields.map(() => 0);

/** How far an activity is by its units. */
export function unitsPercentIn(row: XerRow): number {
  const [, , work, equipment, workLeft, equipmentLeft] = unitsIn(row);
  return unitsPercent(work + equipment, workLeft + equipmentLeft);
}

/** Tells what has changed in the units that stand in the rows of activities. */
export function activityUnits(schedule: Schedule, asRead: Schedule) {
  const [now, read] = [schedule, asRead].map(unitsByActivity);
  return (activity: Activity, readActivity?: Activity, row: XerRow = {}): XerRow => {
    const own = now.get(activity.id) ?? noUnits;
    const before = read.get(activity.id) ?? noUnits;
    const { pctType, status, percentComplete } = activity;
    const isTyped =
      pctType === 'units' && status === 'in-progress' && percentComplete !== readActivity?.percentComplete;
    if (own !== noUnits || !isTyped) return unitTexts(own, before);
    const units = unitsIn(row);
    return unitTexts(doneTo(percentComplete, units), units);
  };
}

const unitsIn = (row: XerRow) => unitFields.map((field) => numberOf(row, field));

function unitTexts(units: readonly number[], before: readonly number[]): XerRow {
  const texts: XerRow = {};
  for (const [place, field] of unitFields.entries()) {
    if (units[place] !== before[place]) texts[field] = formatXerAmount(units[place]);
  }
  return texts;
}

function doneTo(percent: number, [budget, budgetOfEquipment, ...units]: number[]): number[] {
  const whole = [units[0] + units[2], units[1] + units[3]];
  const left = whole.map((one) => leftAfter(one, percent));
  return [budget, budgetOfEquipment, ...whole.map((one, place) => one - left[place]), ...left];
}

function unitsByActivity({ assignments, resources }: Schedule): Map<string, number[]> {
  const types = new Map(resources.map(({ id, type }) => [id, type]));
  const units = new Map<string, number[]>();
  for (const { activityId, resourceId, budgetQty, actualQty, remainingQty } of assignments) {
    const type = types.get(resourceId);
    if (type === 'material') continue;
    const own = units.get(activityId) ?? [...noUnits];
    const place = type === 'equipment' ? 1 : 0;
    own[place] += budgetQty;
    own[place + 2] += actualQty;
    own[place + 4] += remainingQty;
    units.set(activityId, own);
  }
  return units;
}
