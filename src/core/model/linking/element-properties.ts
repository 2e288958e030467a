import { remembered } from '../../../basics/remembered';
import { compareText } from '../../../basics/texts';
import type { ModelElement } from '../records';

/** What every element has. A property of the same name is hidden by it. */
export const builtInProperties: readonly string[] = ['Name', 'IfcType', 'GlobalId'];

/** A property with more values than this tells elements apart one by one, and is no way to choose among them. */
const mostValues = 300;

/** The properties that elements can be selected and linked by. */
export const elementPropertyKeys = remembered((elements: readonly ModelElement[]): readonly string[] => {
  const keys = new Set(builtInProperties);
  for (const { properties } of elements) for (const key of Object.keys(properties)) keys.add(key);
  return [...keys].sort(compareText);
});

export function elementPropertyValue({ id, name, ifcType, properties }: ModelElement, property: string): string | null {
  if (property === 'Name') return name;
  if (property === 'IfcType') return ifcType;
  if (property === 'GlobalId') return id;
  return Object.hasOwn(properties, property) ? properties[property] : null;
}

/** The values of a property, sorted; of very many only those met first, and then `isCut` says so. */
export function propertyValues(
  elements: readonly ModelElement[],
  property: string,
): { values: string[]; isCut: boolean } {
  const values = new Set<string>();
  let isCut = false;
  for (const element of elements) {
    const value = elementPropertyValue(element, property);
    if (!value || values.has(value)) continue;
    isCut = values.size > mostValues;
    if (isCut) break;
    values.add(value);
  }
  return { values: [...values].sort(), isCut };
}

/** The ids of the elements whose property has exactly a value. */
export function elementsWhere(elements: readonly ModelElement[], property: string, value: string): Set<string> {
  const holders = elements.filter((element) => (elementPropertyValue(element, property) ?? '') === value);
  return new Set(holders.map(({ id }) => id));
}
