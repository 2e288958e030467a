/*
 * Builds small IFC4 files in memory from a list of boxes, for use as test data. `ifcFile` hands a
 * `write` function to `writeBuilding`, which writes each line through the IFC library and gets
 * back a reference for use in later lines. Referenced lines are therefore written first, and
 * storeys come last, once their products are known. Extra lines are spliced into the finished
 * text, past the library.
 */
import { ENUM, IfcAPI, INTEGER, LABEL, REAL, REF, STRING } from 'web-ifc';
import { entryOf } from '../../../basics/grouping';
import type { Point3 } from '../../../core/model/records';

/** A building product in the shape of a box. */
export interface IfcBox {
  name: string;
  /** "IfcWall" unless said otherwise. */
  type?: string;
  /** `boxGlobalId` of its place in the list unless said otherwise. */
  globalId?: string;
  /** In metres as the 3D view has them, with y pointing up. */
  center: Point3;
  /**
   * Width, height and depth, along x, y and z of the 3D view.
   */
  size: Point3;
  /** "#rrggbb", or "#rrggbbaa" for one that can be seen through. */
  color?: string;
  /**
   * Boxes that name the same storey share it; without a name the box is placed in none.
   */
  storey?: string;
  /** By the name of the set, a dot and the name of the property. */
  properties?: Record<string, string | number>;
}

interface IfcContent {
  boxes: readonly IfcBox[];
  /** Lines as they stand in a file, for what boxes cannot say. They may refer to `#${boxExpressId(place)}`. */
  lines?: readonly string[];
}

/**
 * Three letters and 19 digits make the 22 characters of an IFC GlobalId.
 */
export const boxGlobalId = (place: number) => `Box${String(place).padStart(19, '0')}`;

/** The numbers below these are free for `lines`. */
const boxExpressId = (place: number) => 1000 + place;

/** An IFC4 file, written by the IFC library. */
export async function ifcFile({ boxes, lines = [] }: IfcContent): Promise<Uint8Array<ArrayBuffer>> {
  const api = new IfcAPI();
  await api.Init();
  const model = api.CreateModel({ schema: 'IFC4' });
  // Products take the numbers from 1000 on, and other lines follow behind them. With two boxes the
  // products are 1000 and 1001, and the first other line is 1003.
  let lastId = boxExpressId(boxes.length);
  const write: Write = (type, values, id = ++lastId) => {
    api.WriteRawLineData(model, { ID: id, type: api.GetTypeCodeFromName(type.toUpperCase()), arguments: values });
    return { type: REF, value: id };
  };
  writeBuilding(write, boxes);
  const pieces: Buffer[] = [];
  // `Buffer.from` copies each piece, so the file outlasts the library's memory, which is given up
  // next.
  api.SaveModelToCallback(model, (piece) => pieces.push(Buffer.from(piece)));
  api.Dispose();
  const file = Buffer.concat(pieces);
  // The header section ends with the same word, so the last one is needed to add lines to the data
  // section.
  const end = file.lastIndexOf('ENDSEC;');
  const added = Buffer.from(lines.map((line) => `${line}\n`).join(''));
  // Copying into a new array gives the file an `ArrayBuffer` of exactly its own length, which a
  // Node buffer need not have.
  return new Uint8Array(Buffer.concat([file.subarray(0, end), added, file.subarray(end)]));
}

type Write = (type: string, values: unknown[], id?: number) => object;

/**
 * An empty text is written as no value at all, as for the names of relations.
 */
const text = (value: string) => (value ? { type: STRING, value } : null);
const real = (value: number) => ({ type: REAL, value, internalValue: value });
const choice = (value: string) => ({ type: ENUM, value });
const none = (count: number) => Array<null>(count).fill(null);
/**
 * The value of a property may be of several types, so its type is written with it. Whole numbers
 * become IFCREAL too.
 */
const typed = (value: string | number) =>
  typeof value === 'string'
    ? { type: LABEL, label: 'IFCLABEL', valueType: STRING, value }
    : { type: LABEL, label: 'IFCREAL', valueType: REAL, internalValue: value, value };

function writeBuilding(write: Write, boxes: readonly IfcBox[]): void {
  let count = 0;
  // Puts the four attributes that all rooted entities begin with before the others: GlobalId,
  // owner history, name and description. The counter keeps the GlobalIds apart from each other,
  // and from those of `boxGlobalId`, which begin with letters.
  const rooted = (type: string, name: string, ...values: unknown[]) =>
    write(type, [text(String(++count).padStart(22, '0')), null, text(name), null, ...values]);
  const placeAt = (...point: Point3) =>
    write('IfcAxis2Placement3D', [write('IfcCartesianPoint', [point.map(real)]), null, null]);

  const origin = placeAt(0, 0, 0);
  const centre = write('IfcAxis2Placement2D', [write('IfcCartesianPoint', [[0, 0].map(real)]), null]);
  const up = write('IfcDirection', [[0, 0, 1].map(real)]);
  const dimensions = { type: INTEGER, value: 3 };
  const context = write('IfcGeometricRepresentationContext', [null, text('Model'), dimensions, null, origin, null]);
  // Without a prefix the unit is the plain metre, so sizes go into the file unscaled.
  const metre = write('IfcSIUnit', [null, choice('LENGTHUNIT'), null, choice('METRE')]);
  const project = rooted('IfcProject', 'Project', ...none(3), [context], write('IfcUnitAssignment', [[metre]]));
  const building = rooted('IfcBuilding', 'Building', ...none(8));
  rooted('IfcRelAggregates', '', project, [building]);

  const styles = new Map<string, object>();
  // Gathered by storey while the boxes are written, since one relation lists all products of a
  // storey.
  const contents = new Map<string, object[]>();
  boxes.forEach(({ name, type = 'IfcWall', globalId, center, size, color, storey, properties = {} }, place) => {
    const [x, y, z] = center;
    const [width, height, depth] = size;
    const profile = write('IfcRectangleProfileDef', [choice('AREA'), null, centre, real(width), real(depth)]);
    // The profile lies centred in the ground plane and is pulled upwards, so the height of the
    // view becomes the z extent in IFC.
    const solid = write('IfcExtrudedAreaSolid', [profile, origin, up, real(height)]);
    if (color) write('IfcStyledItem', [solid, [entryOf(styles, color, () => writeStyle(write, color))], null]);
    const body = write('IfcShapeRepresentation', [context, text('Body'), text('SweptSolid'), [solid]]);
    const shape = write('IfcProductDefinitionShape', [null, null, [body]]);
    // IFC has z pointing up, so the view's (x, y, z) becomes (x, -z, y). The solid grows from its
    // base, hence half the height is taken off: a centre of (1, 2, 3) and a height of 4 give (1,
    // -3, 0), and the box reaches from 0 to 4.
    const placement = write('IfcLocalPlacement', [null, placeAt(x, -z, y - height / 2)]);
    const values = [text(globalId ?? boxGlobalId(place)), null, text(name), null, null, placement, shape, null, null];
    // The fixed number is what lets `lines` refer to the box by its place in the list.
    const product = write(type, values, boxExpressId(place));
    if (storey !== undefined) entryOf(contents, storey, () => []).push(product);
    for (const [set, members] of writeProperties(write, properties))
      rooted('IfcRelDefinesByProperties', '', [product], rooted('IfcPropertySet', set, members));
  });

  for (const [name, products] of contents) {
    const storey = rooted('IfcBuildingStorey', name, ...none(6));
    rooted('IfcRelAggregates', '', building, [storey]);
    rooted('IfcRelContainedInSpatialStructure', '', products, storey);
  }
}

function writeStyle(write: Write, color: string): object {
  // The pattern skips the "#" and takes the digits in pairs. "#ff000080" gives red 1, green 0,
  // blue 0 and alpha 128/255, about 0.5.
  const [red, green, blue, alpha = 1] = color.match(/\w\w/g)!.map((pair) => Number.parseInt(pair, 16) / 255);
  const rgb = write('IfcColourRgb', [null, real(red), real(green), real(blue)]);
  // IFC stores transparency, the opposite of alpha, so a colour without alpha gets 0.
  const surface = write('IfcSurfaceStyleRendering', [rgb, real(1 - alpha), ...none(6), choice('NOTDEFINED')]);
  return write('IfcSurfaceStyle', [null, choice('BOTH'), [surface]]);
}

/** The properties that were written, by the name of their set. */
function writeProperties(write: Write, properties: Record<string, string | number>): Map<string, object[]> {
  const sets = new Map<string, object[]>();
  for (const [key, value] of Object.entries(properties)) {
    // Only the first dot divides: "A.B.C" is property "B.C" of set "A". A key without a dot has
    // place -1, which leaves the whole key as the name and an empty set name.
    const dot = key.indexOf('.');
    const property = write('IfcPropertySingleValue', [text(key.slice(dot + 1)), null, typed(value), null]);
    entryOf(sets, key.slice(0, Math.max(0, dot)), () => []).push(property);
  }
  return sets;
}
