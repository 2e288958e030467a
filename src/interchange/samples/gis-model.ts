/*
 * Builds the model of a substation from boxes at fixed places and tells how they are shown while
 * it is built. One collector is handed from one part of the site to the next, and each part adds
 * its boxes under the activity that builds them. Heights and spans are plain numbers that fit one
 * another, so moving one box often means moving its neighbours.
 */
import type { EquipmentPath } from '../../core/model/records';
import { type BaseQuantity, type BoxKind, type BoxPlace, boxModel, cranePath, type DemoBox, numbered } from './boxes';

type Add = ReturnType<typeof boxModel>['add'];

const concrete = '#b8b2a7';
const steel = '#7d8794';
const masonry = '#d9cfc0';
const cabinet = '#dfe3e8';
const copper = '#b87333';

/** The site lies from 0 to 130 m eastwards (x) and from 0 to 90 m northwards (z). */
export function gisDemoBoxes(): DemoBox[] {
  const { boxes, add } = boxModel('gis', quantitiesOf);
  // This covers x from −2 to 132 and z from −2 to 92, the same rectangle as the boundary wall.
  add(onSite('IfcGeographicElement', 'C-4000', '#cdbb94'), [
    'Site levelling & compacted fill',
    [65, -0.25, 45],
    [134, 0.3, 94],
  ]);
  add(
    onSite('IfcBuildingElementProxy', 'G-1020', '#f0ede4'),
    ...numbered<BoxPlace>(3, (n) => ['Site cabin', [74 + 12 * n, 1.3, 84], [10, 2.8, 3.5]]),
  );
  // Boxes get their ids from their place in the collection, so another order of these calls would
  // give them other ids.
  addHall(add);
  addSwitchgear(add);
  addTransformers(add);
  addControlBuilding(add);
  addCables(add);
  addExternalWorks(add);
  // The three names must begin alike, since `gisCranePath` finds the crane's boxes by that
  // beginning. The carrier stands at the first point of the path.
  add(
    onSite('IfcTransportElement', 'C-4900', '#f2c94c'),
    ['Mobile Crane 200t carrier', [118, 1.2, 70], [10, 2.4, 3]],
    ['Mobile Crane 200t boom', [118, 11, 70], [1, 17, 1]],
    ['Mobile Crane 200t jib', [112, 19, 70], [13, 0.8, 0.8]],
  );
  return boxes;
}

export function gisProfileFor(activityCode: string, ifcType: string): string {
  // The activity goes before the type, so whatever belongs to these two is temporary, even if its
  // type has a profile below.
  if (activityCode === 'G-1020' || activityCode === 'C-4900') return 'temporary';
  if (['IfcSlab', 'IfcFooting', 'IfcCableCarrierSegment'].includes(ifcType)) return 'install-pour';
  return ['IfcWall', 'IfcColumn', 'IfcCovering', 'IfcPile'].includes(ifcType) ? 'install-rise' : 'install';
}

export function gisCranePath(boxes: readonly DemoBox[]): EquipmentPath {
  return cranePath(boxes, 'Mobile Crane 200t', {
    id: 'gis-crane-path',
    name: '200 t crane: gate → T1 → T2',
    activityId: '2312',
    points: [
      [118, 0, 70],
      [90, 0, 64],
      [32, 0, 60],
      [56, 0, 60],
    ],
  });
}

function quantitiesOf(type: string): BaseQuantity[] {
  if (['IfcSlab', 'IfcFooting', 'IfcColumn', 'IfcBeam', 'IfcPile'].includes(type)) return ['NetVolume'];
  if (type === 'IfcWall' || type === 'IfcCovering') return ['NetSideArea'];
  return type === 'IfcCableSegment' || type === 'IfcCableCarrierSegment' ? ['Length'] : [];
}

const kindsIn =
  (storey: string) =>
  (type: string, activity: string, color: string): BoxKind => ({ type, activity, storey, color });
const onSite = kindsIn('Site');
const inFoundation = kindsIn('Foundation');
const inHall = kindsIn('GIS hall');

/** The hall has no roof sheets and no north wall, so that its switchgear can be seen. */
function addHall(add: Add): void {
  // The 27 piles reach from −13 to −1 m, where the raft begins; the raft's top at 0.2 m carries
  // the columns.
  const piles = numbered(9, (n) =>
    [11, 20, 29].map((z): BoxPlace => [`Pile P${n}-${z}`, [3.75 + 7.25 * n, -7, z], [0.9, 12, 0.9]]),
  );
  add(inFoundation('IfcPile', 'C-4010', '#9c978d'), ...piles.flat());
  add(inFoundation('IfcFooting', 'C-4020', concrete), ['GIS building raft', [40, -0.4, 20], [62, 1.2, 22]]);

  // The nine axes run from 10 to 70 m. Columns and roof trusses share them, so that each truss
  // lies on a pair of columns: these end at 12.2 m, where the truss begins.
  const axis = (n: number) => 2.5 + 7.5 * n;
  const column = (name: string, x: number, z: number): BoxPlace => [
    `GIS hall column C${name}`,
    [x, 6.2, z],
    [0.8, 12, 0.8],
  ];
  add(
    inHall('IfcColumn', 'C-4030', concrete),
    ...numbered(9, (n) => [column(`${n}S`, axis(n), 10), column(`${n}N`, axis(n), 30)]).flat(),
  );
  add(
    inHall('IfcBeam', 'C-4030', concrete),
    ['Crane girder south', [40, 9, 10.8], [60, 0.9, 0.6]],
    ['Crane girder north', [40, 9, 29.2], [60, 0.9, 0.6]],
  );
  add(
    kindsIn('Roof')('IfcBeam', 'C-4040', steel),
    ...numbered<BoxPlace>(9, (n) => [`Roof truss T${n}`, [axis(n), 12.7, 20], [0.4, 1, 21]]),
  );
  add(
    inHall('IfcCovering', 'C-4040', '#a9bccd'),
    ['Cladding – south wall', [40, 6.2, 9.5], [61, 12, 0.2]],
    ['Cladding – west wall', [9.5, 6.2, 20], [0.2, 12, 21]],
    ['Cladding – east wall', [70.5, 6.2, 20], [0.2, 12, 21]],
  );
  // Its underside at 9.45 m rests on the tops of the two girders, at 9 + 0.9 / 2.
  add(inHall('IfcBuildingElementProxy', 'C-4050', '#e0a526'), ['EOT crane bridge 10 t', [36, 9.9, 20], [1.6, 0.9, 19]]);
  add(inHall('IfcFlowTerminal', 'C-4060', '#8fa3b8'), ['HVAC units – GIS hall', [73, 1.2, 20], [2.6, 2.4, 10]]);
}

const bayUses = [
  'Line 1',
  'Line 2',
  'Transformer T1',
  'Bus coupler',
  'Transformer T2',
  'Line 3',
  'Line 4',
  'Bus section',
  'Spare',
];

function addSwitchgear(add: Add): void {
  for (const [index, use] of bayUses.entries()) {
    const bay = `GIS bay ${index + 1}`;
    // Bays are 6 m apart, which is also the length of a busbar section, so the nine sections join
    // into one run from 13 to 67 m.
    const x = 16 + 6 * index;
    const properties = { Bay: `Bay ${index + 1}`, BayUse: use };
    // Bays 1 to 5 belong to the first activity, 6 to 9 to the second.
    const part = (type: string, color: string) => ({
      ...inHall(type, index < 5 ? 'C-5000' : 'C-5010', color),
      properties,
    });
    add(
      part('IfcSwitchingDevice', '#8fb0a4'),
      [`${bay} circuit breaker (${use})`, [x, 1.7, 20], [2, 3, 4.5]],
      [`${bay} disconnector & earthing switch`, [x, 1.4, 23.7], [1.6, 2.4, 2.6]],
    );
    add(part('IfcCableSegment', '#c9ced6'), [`${bay} busbar section`, [x, 3.6, 19], [6, 0.8, 0.8]]);
    add(part('IfcElectricDistributionBoard', cabinet), [
      `${bay} local control cubicle`,
      [x, 1.3, 13.5],
      [1.4, 2.2, 0.8],
    ]);
  }
}

function addTransformers(add: Add): void {
  const inYard = kindsIn('Transformer yard');
  const addTransformer = (unit: string, activity: string, x: number) => {
    const name = `Transformer ${unit}`;
    add(inYard('IfcFooting', 'C-4080', concrete), [`${name} foundation & oil pit`, [x, 0, 47], [16, 0.8, 12]]);
    add(
      inYard('IfcTransformer', activity, '#6f8a7a'),
      [`${name} tank`, [x, 2.6, 47], [8, 4.4, 4]],
      [`${name} radiator bank 1`, [x - 5.2, 2.4, 47], [2, 3.4, 4.6]],
      [`${name} radiator bank 2`, [x + 5.2, 2.4, 47], [2, 3.4, 4.6]],
      [`${name} conservator`, [x, 5.5, 48.3], [4.5, 1.4, 1.4]],
    );
    // For T1 at 26 m, the bushings stand at 23.6, 26 and 28.4 m, on the tank's top at 4.8 m.
    add(
      inYard('IfcTransformer', activity, '#8a5a44'),
      ...numbered<BoxPlace>(3, (n) => [`${name} HV bushing ${n}`, [x + 2.4 * (n - 2), 6.1, 45.8], [0.45, 2.6, 0.45]]),
    );
  };
  addTransformer('T1', 'C-5030', 26);
  addTransformer('T2', 'C-5040', 50);
  // Halfway between the centres at 26 and 50 m, it keeps 3.75 m from either foundation.
  add(inYard('IfcWall', 'C-4080', concrete), ['Firewall between T1 and T2', [38, 4, 47], [0.5, 8, 13]]);
}

function addControlBuilding(add: Add): void {
  const inside = kindsIn('Control building');
  add(inside('IfcSlab', 'C-4070', '#cfc9be'), ['Control building foundation slab', [97, 0, 47.5], [30, 0.6, 15]]);
  add(
    inside('IfcWall', 'C-4070', masonry),
    ['Control building south wall', [97, 2.8, 40.15], [30, 5, 0.3]],
    ['Control building west wall', [82.15, 2.8, 47.5], [0.3, 5, 15]],
    ['Control building east wall', [111.85, 2.8, 47.5], [0.3, 5, 15]],
  );
  add(
    inside('IfcElectricDistributionBoard', 'C-5060', '#9fb2c6'),
    ...numbered<BoxPlace>(12, (n) => [`33 kV switchgear panel J${n}`, [84 + 1.3 * n, 1.5, 44], [1.2, 2.4, 2]]),
  );
  add(
    inside('IfcElectricDistributionBoard', 'C-5070', cabinet),
    ...numbered<BoxPlace>(10, (n) => [`Protection & control panel R${n}`, [84 + n, 1.4, 51], [0.9, 2.2, 0.8]]),
  );
  add(inside('IfcElectricFlowStorageDevice', 'C-5090', '#4d5560'), [
    'Battery bank 110 V DC',
    [107, 1, 51],
    [5, 1.4, 1.2],
  ]);
  add(inside('IfcElectricDistributionBoard', 'C-5090', cabinet), [
    'LVAC & DC distribution boards',
    [107, 1.4, 44],
    [5, 2.2, 0.8],
  ]);
}

function addCables(add: Add): void {
  add(
    onSite('IfcCableCarrierSegment', 'C-4090', '#8c8a84'),
    ['Cable trench – main east-west', [58, -0.3, 36], [88, 0.6, 2]],
    ['Cable trench to T1', [26, -0.3, 36], [2, 0.6, 10]],
    ['Cable trench to T2', [50, -0.3, 36], [2, 0.6, 10]],
    ['Cable trench – 220 kV incomers', [19, -0.3, 3.5], [3, 0.6, 11]],
  );
  add(
    onSite('IfcCableSegment', 'C-5050', '#b23a30'),
    ['33 kV and control cables', [58, 0.1, 36], [88, 0.2, 0.8]],
    ['220 kV cable to T1', [26, 0.15, 36], [0.7, 0.3, 10]],
    ['220 kV cable to T2', [50, 0.15, 36], [0.7, 0.3, 10]],
    ['220 kV incoming line cables', [19, 0.15, 3.5], [1.6, 0.3, 11]],
  );
  // Seven lines lie from z = 3 to 87 and nine from x = 3 to 127, and the lengths of 84 and 124 m
  // are just those spans. When the number or spacing of one set changes, the length of the other
  // must follow.
  add(
    onSite('IfcCableSegment', 'C-5080', copper),
    ...numbered<BoxPlace>(7, (n) => [`Earthing conductor E-W ${n}`, [65, -0.08, 14 * n - 11], [124, 0.1, 0.15]]),
    ...numbered<BoxPlace>(9, (n) => [`Earthing conductor N-S ${n}`, [15.5 * n - 12.5, -0.08, 45], [0.15, 0.1, 84]]),
  );
  const masts = [6, 76].flatMap((x) => [6, 56].map((z): BoxPlace => ['Lightning mast', [x, 11, z], [0.4, 22, 0.4]]));
  add(onSite('IfcBuildingElementProxy', 'C-5080', steel), ...masts);
}

function addExternalWorks(add: Add): void {
  add(
    onSite('IfcWall', 'C-4100', masonry),
    ...wallPanels([-2, -2], [132, -2]),
    ...wallPanels([132, -2], [132, 92]),
    ...wallPanels([132, 92], [-2, 92]),
    ...wallPanels([-2, 92], [-2, -2]),
  );
  // The roads meet edge to edge: the eastern one begins at z = 5, where the southern one ends, and
  // its western edge at x = 115 is the end of the access road.
  add(
    onSite('IfcSlab', 'C-4100', '#55585d'),
    ['Internal road – south', [72, 0, 2.5], [96, 0.2, 5]],
    ['Internal road – east', [118, 0, 41], [6, 0.2, 72]],
    ['Internal road – transformer access', [65, 0, 61], [100, 0.2, 7]],
  );
  add(onSite('IfcBuildingElementProxy', 'C-4100', masonry), ['Gatehouse', [124, 1.6, 6], [5, 3.2, 4]]);
}

/** One side of the boundary wall, in panels of about 22 m. */
function wallPanels([x1, z1]: [number, number], [x2, z2]: [number, number]): BoxPlace[] {
  // A side of 134 m gets 6 panels of 22.3 m, and one of 94 m gets 4 of 23.5 m. Below 11 m the
  // number rounds to 0 and the side has no panels.
  const count = Math.round(Math.hypot(x2 - x1, z2 - z1) / 22);
  const dx = (x2 - x1) / count;
  const dz = (z2 - z1) / count;
  // Half a step back puts the centre of a panel in the middle of its stretch. Along the axis that
  // a side doesn't follow, the step is 0 and the wall's thickness of 0.3 m takes its place.
  return numbered(count, (n) => [
    'Boundary wall panel',
    [x1 + (n - 0.5) * dx, 1.5, z1 + (n - 0.5) * dz],
    [Math.abs(dx) || 0.3, 3, Math.abs(dz) || 0.3],
  ]);
}
