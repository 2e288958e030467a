/*
 * Lays out a small concrete frame of boxes with its excavation, walls, scaffold and crane, and
 * says how it is to be played. rcDemoBoxes ties each box to the code of an activity, rcProfileFor
 * chooses from such a code and the type how an element appears, and rcCranePath moves the crane
 * boxes along fixed points. Positions are the middles of the boxes in metres, with y upwards.
 */
import type { EquipmentPath } from '../../core/model/records';
import { type BaseQuantity, boxModel, cranePath, type DemoBox } from './boxes';

/**
 * A type that is not listed here, such as the crane or the falsework, gets no quantities.
 */
const quantities: Record<string, BaseQuantity[]> = {
  IfcWall: ['NetSideArea', 'Length'],
  IfcColumn: ['NetVolume'],
  IfcSlab: ['NetVolume'],
  IfcFooting: ['NetVolume'],
  IfcEarthworksCut: ['GrossVolume'],
};

const frame = '#b8b2a7';

/** Three bays by two of six metres each, two storeys high, with its temporary works. */
export function rcDemoBoxes(): DemoBox[] {
  const { boxes, add } = boxModel('demo', (type) => quantities[type] ?? []);
  const kind = (type: string, activity: string, storey: string, color: string) => ({ type, activity, storey, color });

  add(kind('IfcEarthworksCut', 'SW-100', 'Foundation', '#8b6f47'), ['Excavation', [9, -1.2, 6], [21, 2.4, 15]]);
  // Columns stand at x = 0 to 18 and z = 0 to 12, so the middle is (9, 6), where the slabs are
  // centred. Heights meet: footings end at 0, and the columns run from 0 to 3.5 and from 3.5 to 7.
  for (const { label, x, z } of grid(4, 3)) {
    add(kind('IfcFooting', 'SW-110', 'Foundation', frame), [`Footing F${label}`, [x, -0.6, z], [1.8, 1.2, 1.8]]);
    add(kind('IfcColumn', 'ST-200', 'Level 1', frame), [`Column L1-C${label}`, [x, 1.75, z], [0.45, 3.5, 0.45]]);
    add(kind('IfcColumn', 'ST-300', 'Level 2', frame), [`Column L2-C${label}`, [x, 5.25, z], [0.45, 3.5, 0.45]]);
  }
  add(kind('IfcSlab', 'SW-120', 'Ground', '#cfc9be'), ['Ground Floor Slab', [9, -0.1, 6], [19, 0.2, 13]]);
  add(kind('IfcSlab', 'ST-210', 'Level 1', '#cfc9be'), ['Level 1 Slab', [9, 3.5, 6], [19, 0.25, 13]]);
  add(kind('IfcSlab', 'ST-310', 'Roof', '#cfc9be'), ['Roof Slab', [9, 7, 6], [19, 0.25, 13]]);
  const falsework = kind('IfcElementAssembly', 'TW-020', 'Level 1', '#c79a3a');
  // One fewer than the column lines each way gives the 3 × 2 bays, and adding 3 moves from a
  // corner column to the middle of its bay.
  for (const { label, x, z } of grid(3, 2))
    add(falsework, [`L1 Falsework B${label}`, [x + 3, 1.65, z + 3], [5, 3.1, 5]]);

  // A wall 3.2 high around y = 1.75 reaches from 0.15 to 3.35, just below the slab, whose
  // underside is at 3.375.
  const addWalls = (activity: string, storey: string, y: number) =>
    add(
      kind('IfcWall', activity, storey, '#d9cfc0'),
      [`${storey} Wall South`, [9, y, -0.35], [18.9, 3.2, 0.25]],
      [`${storey} Wall North`, [9, y, 12.35], [18.9, 3.2, 0.25]],
      [`${storey} Wall West`, [-0.35, y, 6], [0.25, 3.2, 12.45]],
      [`${storey} Wall East`, [18.35, y, 6], [0.25, 3.2, 12.45]],
    );
  addWalls('EN-400', 'Ground', 1.75);
  addWalls('EN-410', 'Level 1', 5.25);

  add(kind('IfcBuildingElementProxy', 'TW-010', 'Site', '#e0a526'), ['Scaffold South', [9, 3.5, -1.6], [21, 8, 1.2]]);
  // The names of all three pieces begin with the text that rcCranePath passes on, so they must be
  // renamed together.
  const crane = (color: string) => kind('IfcTransportElement', 'LG-100', 'Site', color);
  add(crane('#d64545'), ['Mobile Crane Carrier', [-4, 0.9, -7], [7, 1.8, 2.6]]);
  add(
    crane('#f2c94c'),
    ['Mobile Crane Mast', [-4, 7, -7], [0.8, 10.5, 0.8]],
    ['Mobile Crane Jib', [1.5, 12, -7], [12, 0.6, 0.6]],
  );
  return boxes;
}

function grid(alongX: number, alongZ: number): { label: string; x: number; z: number }[] {
  return Array.from({ length: alongX * alongZ }, (_, at) => {
    // Counts along z first: with alongZ = 3, place 5 gives i = 1 and j = 2, so label 12 at x = 6
    // and z = 12.
    const i = Math.floor(at / alongZ);
    const j = at % alongZ;
    return { label: `${i}${j}`, x: 6 * i, z: 6 * j };
  });
}

export function rcProfileFor(activityCode: string, ifcType: string): string {
  // The code is tested before the type, so an element of temporary works stays temporary whatever
  // its type. Among the rest, slabs and walls have their own profile, and a column or footing
  // falls back to install.
  if (activityCode === 'SW-100') return 'remove';
  if (/^(TW|LG)-/.test(activityCode)) return 'temporary';
  return { IfcSlab: 'install-pour', IfcWall: 'install-rise' }[ifcType] ?? 'install';
}

/**
 * The path starts where the carrier stands, at x = -4 and z = -7, and turns at x = 22, beyond the
 * slab edge at 18.5.
 */
export function rcCranePath(boxes: readonly DemoBox[]): EquipmentPath {
  return cranePath(boxes, 'Mobile Crane', {
    id: 'demo-crane-path',
    name: 'Crane along south face',
    activityId: '1130',
    points: [
      [-4, 0, -7],
      [9, 0, -7],
      [22, 0, -7],
      [22, 0, 19],
    ],
  });
}
