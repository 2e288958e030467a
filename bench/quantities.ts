/*
 * Measures the way from elements with text properties to linked quantities, their groups by type
 * and a curve, against a scheduling run of the same project. Elements and links are made before
 * the timing starts, so `compare` is given only `open` and the run. The schedule is the shared one
 * from `largeProject`.
 */
import { standardProfiles } from '../src/core/model/profiles';
import type { ModelElement } from '../src/core/model/records';
import {
  installation,
  installedQuantities,
  linkedQuantities,
  quantityCurve,
  quantityPropertyKeys,
} from '../src/core/reports/analysis/quantities';
import { scheduleSpan } from '../src/core/schedule/span';
import { compare, type Subject } from './measure';
import { largeProject, schedulingRun } from './projects';

const types = ['IfcWall', 'IfcSlab', 'IfcColumn', 'IfcBeam'];

/** An element for each activity, with twenty properties such as models have. */
function modelElement(place: number): ModelElement {
  const properties: Record<string, string> = { 'BaseQuantities.NetVolume': `${place % 97}.5 m3` };
  // With the volume these nineteen make twenty. Multiples of 3 hold bare numbers, the others
  // words: for place 100, property 3 is "1" and property 4 is "Text 0".
  for (let n = 1; n < 20; n++) properties[`Pset.Property ${n}`] = n % 3 === 0 ? `${place % n}` : `Text ${place % n}`;
  return { id: `element-${place}`, expressId: place, ifcType: types[place % 4], name: `Element ${place}`, properties };
}

export const quantitySubject: Subject = {
  name: 'opening the quantities of 50,000 elements / scheduling run',
  goal: 2,
  measure: () => {
    const schedule = largeProject();
    const elements = schedule.activities.map((_, place) => modelElement(place));
    const links = schedule.activities.map(({ id }, place) => ({
      elementId: elements[place].id,
      activityId: id,
      profileId: standardProfiles[place % standardProfiles.length].id,
    }));
    const { start } = scheduleSpan(schedule)!;
    const open = () => {
      // A copy, so that nothing remembered from the round before helps.
      const [key] = quantityPropertyKeys([...elements]);
      const quantities = linkedQuantities(schedule, elements, links, standardProfiles, key);
      const groups = installedQuantities(quantities, 'type');
      quantityCurve(schedule, quantities, 40);
      // Each installation is a function of the date. Calling it once also counts any work that it
      // puts off until then.
      return [installation(quantities), ...groups.map(({ installedAt }) => installedAt)].map((at) => at(start));
    };
    return compare({ subject: open, yardstick: () => schedulingRun(schedule), rounds: 7 });
  },
};
