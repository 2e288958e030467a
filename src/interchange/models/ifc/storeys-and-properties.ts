import { entryOf } from '../../../basics/grouping';
import { eachInSteps, type Steps } from '../../../basics/steps';
import type { ModelElement } from '../../../core/model/records';
import { metresPerUnit } from './length-unit';
import type { Product } from './shapes';
import { indexStepFile, type StepFile } from './step-file';
import { idsIn, ifcValueText } from './step-line';

/** All that an IFC file says beside its geometry. */
export interface Descriptions {
  file: StepFile;
  metresPerUnit: number;
  storeys: Map<number, string>;
  /** The property sets of each product, those of its type first, so that its own values win. */
  sets: Map<number, PropertySet[]>;
}

type Property = [name: string, text: string];

interface PropertySet {
  name: string;
  properties: Property[];
}

/** Reads units, storeys and property sets. Each relation and each set is read once, however many products share it. */
export function* readDescriptions(bytes: Uint8Array): Steps<Descriptions> {
  const listed = ['IFCPROJECT', storeyType, byType, byProperties, ...Object.keys(wholeAndParts)];
  const file = yield* indexStepFile(bytes, listed);
  const storeys = yield* ifcStoreyMap(file);
  return { file, metresPerUnit: metresPerUnit(file), storeys, sets: yield* setsOfProducts(file) };
}

/** The record of a product, with what its own line says. */
export function elementOf({ expressId, ifcType, tagPlace }: Product, file: StepFile): ModelElement {
  const values = file.line(expressId)?.values ?? [];
  const [globalId, , name, , objectType] = values;
  const element: ModelElement = {
    id: ifcValueText(globalId) || `express-${expressId}`,
    expressId,
    ifcType,
    name: ifcValueText(name) || `#${expressId}`,
    properties: {},
  };
  if (tagPlace !== undefined) enter(element, 'Tag', ifcValueText(values[tagPlace]));
  enter(element, 'ObjectType', ifcValueText(objectType));
  return element;
}

/** Completes a new record with its storey and the values of its property sets. */
export function addProperties(element: ModelElement, { storeys, sets }: Descriptions): void {
  enter(element, 'Storey', storeys.get(element.expressId));
  // With its dot, no key can be one that every object has.
  for (const set of sets.get(element.expressId) ?? [])
    for (const [name, text] of set.properties) enter(element, `${set.name}.${name}`, text);
}

/** The name of the nearest storey above each product, be it through a room or an assembly, by express id. */
function* ifcStoreyMap(file: StepFile): Steps<Map<number, string>> {
  const partsOf = new Map<number, number[][]>();
  for (const [type, places] of Object.entries(wholeAndParts))
    yield* eachInSteps(file.idsOf(type), (id) => {
      const { values } = file.line(id)!;
      for (const whole of idsIn(values[places.whole]))
        entryOf(partsOf, whole, () => []).push(idsIn(values[places.parts]));
    });

  const storeys = file.idsOf(storeyType);
  const names = new Map(storeys.map((id) => [id, ifcValueText(file.line(id)!.values[2]) || `Storey #${id}`]));
  // The loop also comes to the entries that it adds, so it goes down from all storeys at once, level by level.
  for (const [id, name] of names)
    for (const parts of partsOf.get(id) ?? []) for (const part of parts) if (!names.has(part)) names.set(part, name);
  for (const id of storeys) names.delete(id);
  return names;
}

function enter({ properties }: ModelElement, key: string, text: string | undefined): void {
  if (text) properties[key] = text;
}

const storeyType = 'IFCBUILDINGSTOREY';
const byType = 'IFCRELDEFINESBYTYPE';
const byProperties = 'IFCRELDEFINESBYPROPERTIES';

/** The relations that put one thing into another, with the places of their attributes. */
const wholeAndParts = {
  IFCRELCONTAINEDINSPATIALSTRUCTURE: { whole: 5, parts: 4 },
  IFCRELAGGREGATES: { whole: 4, parts: 5 },
  IFCRELNESTS: { whole: 4, parts: 5 },
};

function* setsOfProducts(file: StepFile): Steps<Map<number, PropertySet[]>> {
  const properties = new Map<number, Property>();
  const sets = new Map<number, PropertySet>();
  const propertyAt = (id: number) => entryOf(properties, id, () => readProperty(file, id));
  const setAt = (id: number) => entryOf(sets, id, () => readSet(file, id, propertyAt));

  const setsOf = new Map<number, PropertySet[]>();
  const readRelations = (type: string, setIdsOf: (definition: number) => number[]) =>
    eachInSteps(file.idsOf(type), (id) => {
      const [, , , , products, definitions] = file.line(id)!.values;
      for (const definition of idsIn(definitions)) {
        const given = setIdsOf(definition).map(setAt);
        for (const product of idsIn(products)) entryOf(setsOf, product, () => []).push(...given);
      }
    });
  yield* readRelations(byType, (type) => idsIn(file.line(type)?.values[5]));
  yield* readRelations(byProperties, (set) => [set]);
  return setsOf;
}

function readSet(file: StepFile, id: number, propertyAt: (id: number) => Property): PropertySet {
  const { type, values = [] } = file.line(id) ?? {};
  const members = type === 'IFCPROPERTYSET' ? values[4] : type === 'IFCELEMENTQUANTITY' ? values[5] : null;
  const properties = idsIn(members).map(propertyAt);
  return { name: ifcValueText(values[2]) || 'Pset', properties: properties.filter(([name]) => name !== '') };
}

/** The kinds of properties that are read, with the place of the value among their attributes. */
const valuePlaces = new Map([
  ['IFCPROPERTYSINGLEVALUE', 2],
  ['IFCQUANTITYLENGTH', 3],
  ['IFCQUANTITYAREA', 3],
  ['IFCQUANTITYVOLUME', 3],
  ['IFCQUANTITYCOUNT', 3],
  ['IFCQUANTITYWEIGHT', 3],
]);

function readProperty(file: StepFile, id: number): Property {
  const { type = '', values = [] } = file.line(id) ?? {};
  const place = valuePlaces.get(type);
  return [ifcValueText(values[0]), place === undefined ? '' : ifcValueText(values[place])];
}
