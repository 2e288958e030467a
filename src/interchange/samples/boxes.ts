import type { EquipmentPath, ModelElement, Point3 } from '../../core/model/records';
import { decimalText } from '../values';

/** The property in which every element of a sample carries the Activity ID of its work. */
export const activityIdProperty = 'Pset_Vantrel.ActivityID';

/** An element of a sample's model: a box, in metres, with y pointing up. */
export interface DemoBox {
  element: ModelElement;
  center: Point3;
  size: Point3;
  color: string;
  /** Below 1, it can be seen through. */
  opacity?: number | undefined;
}

/** What some boxes have in common. */
export interface BoxKind {
  type: string;
  activity: string;
  storey: string;
  color: string;
  opacity?: number | undefined;
  properties?: Record<string, string>;
}

export type BoxPlace = readonly [name: string, center: Point3, size: Point3];

const measures = {
  NetVolume: ([x, y, z]: Point3) => x * y * z,
  GrossVolume: ([x, y, z]: Point3) => x * y * z,
  NetSideArea: ([x, y, z]: Point3) => Math.max(x, z) * y,
  Length: ([x, , z]: Point3) => Math.max(x, z),
};

export type BaseQuantity = keyof typeof measures;

/** Collects the boxes of a model, which are numbered as they come and measured as their IFC type asks. */
export function boxModel(prefix: string, quantitiesOf: (ifcType: string) => readonly BaseQuantity[]) {
  const boxes: DemoBox[] = [];
  const add = ({ type, activity, storey, color, opacity, properties }: BoxKind, ...places: readonly BoxPlace[]) => {
    for (const [name, center, size] of places) {
      const expressId = boxes.length + 1;
      const quantities = quantitiesOf(type).map((kind) => [
        `BaseQuantities.${kind}`,
        decimalText(measures[kind](size), 2),
      ]);
      const element: ModelElement = {
        id: `${prefix}-${String(expressId).padStart(4, '0')}`,
        expressId,
        ifcType: type,
        name,
        properties: {
          Storey: storey,
          [activityIdProperty]: activity,
          ...Object.fromEntries(quantities),
          ...properties,
        },
      };
      boxes.push({ element, center, size, color, opacity });
    }
  };
  return { boxes, add };
}

/** The path of a crane whose parts are the boxes with names that begin alike. */
export function cranePath(
  boxes: readonly DemoBox[],
  crane: string,
  path: Omit<EquipmentPath, 'elementIds' | 'orient'>,
): EquipmentPath {
  const parts = boxes.filter(({ element }) => element.name.startsWith(crane));
  return { ...path, elementIds: parts.map(({ element }) => element.id), orient: false };
}

/** What is made for each of the numbers from 1 on. */
export function numbered<Item>(count: number, make: (number: number) => Item): Item[] {
  return Array.from({ length: count }, (_, index) => make(index + 1));
}
