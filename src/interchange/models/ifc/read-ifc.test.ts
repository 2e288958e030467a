/*
 * Checks the whole way from the bytes of an IFC file to elements and meshes in metres, with no
 * worker. Most tests describe boxes, which `ifcFile` turns into a file, and add hand-written lines
 * for what boxes cannot express; others change the finished text before it is read. Results are
 * judged by the records of the elements, by the corners of their bounding boxes and by the buffers
 * of their meshes. The stubs are set once, ahead of all groups.
 */
import { Box3, DoubleSide, type Mesh, type MeshLambertMaterial, Triangle, Vector3 } from 'three';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { roundTo } from '../../../basics/numbers';
import type { Point3 } from '../../../core/model/records';
import type { MeshModel } from '../mesh-model';
import { boxGlobalId, type IfcBox, ifcFile } from './ifc-file.fixture';
import { loadIfcHere } from './read-ifc.fixture';

beforeAll(() => {
  vi.stubGlobal('document', { hidden: true });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

/**
 * Reaches from -1 to 3 in x, from 0 to 3 in y and from -2.1 to -1.9 in z. It stands on the ground
 * near the origin, so by itself it is not moved.
 */
const wall: IfcBox = { name: 'Wall', center: [1, 1.5, -2], size: [4, 3, 0.2] };

/**
 * Boxes have express ids from 1000 on, in their order. Extra lines refer to them by these, and
 * need other numbers for themselves.
 */
const textOf = async (boxes: IfcBox[], lines: string[] = []) => Buffer.from(await ifcFile({ boxes, lines })).toString();
const loadText = (text: string) => loadIfcHere(Buffer.from(text));
const load = async (boxes: IfcBox[], lines: string[] = []) => loadIfcHere(await ifcFile({ boxes, lines }));
const meshesOf = (model: MeshModel, id: string) => model.objects.get(id)!.children as Mesh[];

/** The least and the greatest corner of an element, to a tenth of a millimetre. */
function cornersOf(model: MeshModel, id = boxGlobalId(0)): number[] {
  // The union starts from an empty box, which adds nothing. The boxes of the meshes were set anew
  // when the product was put in its place, so they are in metres of the scene.
  const { min, max } = meshesOf(model, id).reduce((box, mesh) => box.union(mesh.geometry.boundingBox!), new Box3());
  return [...min, ...max].map((metres) => roundTo(metres, 4));
}

/** A product with the id "made", of the solids that are named. */
const productOf = (solids: string, type = 'IFCBEAM') => [
  `#90=IFCSHAPEREPRESENTATION($,'Body','Tessellation',(${solids}));`,
  '#91=IFCPRODUCTDEFINITIONSHAPE($,$,(#90));',
  `#92=${type}('made',$,'Made',$,'Kind',$,#91,'T-1',$);`,
];

/** A slanting triangle, #81. */
const triangle = [
  '#80=IFCCARTESIANPOINTLIST3D(((1.,0.,0.),(0.,1.,0.),(0.,0.,1.)));',
  '#81=IFCTRIANGULATEDFACESET(#80,$,$,((1,2,3)),$);',
];

describe('elements', () => {
  test('a product gives a record, and a group that stands upright in its place', async () => {
    const model = await load([
      { ...wall, type: 'IfcWallStandardCase', storey: 'Étage', properties: { '4D.Task': 'A10' } },
    ]);
    const id = boxGlobalId(0);
    expect(model.elements).toEqual([
      {
        id,
        expressId: 1000,
        ifcType: 'IfcWallStandardCase',
        name: 'Wall',
        properties: { Storey: 'Étage', '4D.Task': 'A10' },
      },
    ]);
    expect(model.objects.get(id)!.userData).toEqual({ id });
    expect(cornersOf(model)).toEqual([-1, 0, -2.1, 3, 3, -1.9]);
  });

  // A key is split at its dot, so '.Mass' is a property of a set with an empty name. The number
  // comes back as text.
  test('what has no name is named by its express id, and a set without one is "Pset"', async () => {
    const { elements } = await load([{ ...wall, name: '', globalId: '', storey: '', properties: { '.Mass': 2.5 } }]);
    const properties = { Storey: expect.stringMatching(/^Storey #\d+$/), 'Pset.Mass': '2.5' };
    expect(elements).toMatchObject([{ id: 'express-1000', name: '#1000', properties }]);
  });

  // The second wall spans 9 to 13 in x. Its meshes join the group of the first, so the box ends at
  // 13, while the record of the first stays.
  test('products that share an id are one element with the geometry of both', async () => {
    const model = await load([wall, { ...wall, name: 'Twin', globalId: boxGlobalId(0), center: [11, 1.5, -2] }]);
    expect(model.elements.map(({ name }) => name)).toEqual(['Wall']);
    expect(cornersOf(model)).toEqual([-1, 0, -2.1, 13, 3, -1.9]);
  });

  test.each([
    ['IFCBEAM', { Tag: 'T-1', ObjectType: 'Kind' }],
    ['IFCSITE', { ObjectType: 'Kind' }],
    ['IFCSPACE', undefined],
    ['IFCOPENINGELEMENT', undefined],
  ])('the attributes of an %s give %o', async (type, properties) => {
    // Rooms and openings make no element at all, hence `undefined`. A site is made, but has no
    // `Tag`, though the line holds 'T-1' at the same place.
    const { elements } = await load([wall], [...triangle, ...productOf('#81', type)]);
    expect(elements.find(({ id }) => id === 'made')?.properties).toEqual(properties);
  });

  test("single values and quantities are read, and a product's own win over those of its type", async () => {
    // The first wall's empty 'Use' gives way to the 'true' of its type, while its 'Rating' stays.
    // The set also refers to #999, which does not exist, and to a property without a name; both
    // are passed over, as is the quantity of time. '__proto__' and 'constructor' are names that
    // every plain object already knows, so a lookup that is careless about them would fail here.
    const { elements } = await load(
      [{ ...wall, properties: { 'Common.Rating': 'own', 'Common.Use': '' } }, wall],
      [
        "#1=IFCPROPERTYSINGLEVALUE('Rating',$,IFCLABEL('of the type'),$);",
        "#2=IFCPROPERTYSINGLEVALUE('Use',$,IFCBOOLEAN(.T.),$);",
        "#3=IFCPROPERTYSINGLEVALUE($,$,IFCLABEL('nameless'),$);",
        "#4=IFCPROPERTYSET('s',$,'Common',$,(#1,#999,#2,#3));",
        "#5=IFCWALLTYPE('t',$,'Type',$,$,(#4),$,$,$,.STANDARD.);",
        "#6=IFCRELDEFINESBYTYPE('r',$,$,$,(#1000,#1001),#5);",
        "#7=IFCQUANTITYAREA('constructor',$,$,12.,$);",
        "#8=IFCQUANTITYTIME('Time',$,$,5.,$);",
        "#9=IFCELEMENTQUANTITY('q',$,'__proto__',$,$,(#7,#8));",
        "#10=IFCRELDEFINESBYPROPERTIES('p',$,$,$,(#1001),IFCPROPERTYSETDEFINITIONSET((#9)));",
      ],
    );
    expect(elements.map(({ properties }) => properties)).toEqual([
      { 'Common.Rating': 'own', 'Common.Use': 'true' },
      { 'Common.Rating': 'of the type', 'Common.Use': 'true', '__proto__.constructor': '12' },
    ]);
  });

  test('a storey is found through rooms and assemblies, and the nearest one counts', async () => {
    // #1001 climbs from the assembly #3 to the room #2 and on to the storey #1. #1002 is in the
    // same assembly, but its own storey 'Roof' is nearer. #1003 is in nothing. The last line also
    // puts the room into the assembly that it contains, a circle in which the search must not run
    // forever.
    const { elements } = await load(
      [wall, wall, { ...wall, storey: 'Roof' }, wall],
      [
        "#1=IFCBUILDINGSTOREY('s',$,'Ground',$,$,$,$,$,$,$);",
        "#2=IFCSPACE('r',$,'Hall',$,$,$,$,$,$,$,$);",
        "#3=IFCELEMENTASSEMBLY('a',$,'Stair',$,$,$,$,$,$,$);",
        "#4=IFCRELAGGREGATES('1',$,$,$,#1,(#2));",
        "#5=IFCRELCONTAINEDINSPATIALSTRUCTURE('2',$,$,$,(#1000,#3),#2);",
        "#6=IFCRELAGGREGATES('3',$,$,$,#3,(#1001,#1002,#2));",
      ],
    );
    expect(elements.map(({ properties }) => properties.Storey)).toEqual(['Ground', 'Ground', 'Roof', undefined]);
  });

  test('progress is told in counts, and every batch of a larger model is in its place', async () => {
    const boxes = Array.from({ length: 2100 }, (_, place): IfcBox => ({ ...wall, center: [place / 10, 1.5, 0] }));
    const texts: string[] = [];
    const model = await loadIfcHere(await ifcFile({ boxes }), (text) => texts.push(text));
    // Counts are told at full steps only, 2000 for geometry and 500 for properties, so the last
    // 100 elements bring no message.
    expect(texts).toEqual([
      'Opening model…',
      'Reading geometry…',
      'Reading geometry… 2000 elements',
      'Reading properties for 2100 elements…',
      ...[500, 1000, 1500, 2000].map((done) => `Reading properties… ${done}/2100`),
    ]);
    // Box 2090 has its centre at x = 209, and so reaches from 207 to 211. The middle of the row is
    // near 105, within the 500 metres in which a model keeps its coordinates.
    expect(cornersOf(model, boxGlobalId(2090))).toEqual([207, 0, -0.1, 211, 3, 0.1]);
  });
});

describe('geometry', () => {
  test('one colour is one material, in sRGB, and none is invisible', async () => {
    // The last two digits are alpha: 33 is 51 of 255, or 0.2, and 00 is raised to the least
    // opacity of 0.1.
    const model = await load(['#336699', '#336699', '#33669933', '#33669900'].map((color) => ({ ...wall, color })));
    const [solid, same, glass, clear] = model.elements.map(
      ({ id }) => meshesOf(model, id)[0].material as MeshLambertMaterial,
    );
    // The very same object, not just an equal one: materials are shared by colour across products.
    expect(same).toBe(solid);
    expect([solid.color.getHexString(), solid.transparent, solid.side]).toEqual(['336699', false, DoubleSide]);
    expect(glass).toMatchObject({ transparent: true, opacity: expect.closeTo(0.2) });
    expect(clear.opacity).toBe(0.1);
  });

  test('solids of one colour are one mesh, whose faces look outwards also when mirrored and stretched', async () => {
    // #8 repeats the triangle, mirrored in x and stretched threefold, beside the plain one.
    const model = await load(
      [],
      [
        ...triangle,
        '#1=IFCCARTESIANPOINT((0.,0.,0.));',
        '#2=IFCAXIS2PLACEMENT3D(#1,$,$);',
        "#3=IFCSHAPEREPRESENTATION($,'Body','Tessellation',(#81));",
        '#4=IFCREPRESENTATIONMAP(#2,#3);',
        '#5=IFCDIRECTION((-1.,0.,0.));',
        '#6=IFCDIRECTION((0.,1.,0.));',
        '#7=IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM(#5,#6,#1,3.,$,1.,1.);',
        '#8=IFCMAPPEDITEM(#4,#7);',
        ...productOf('#81,#8'),
      ],
    );
    // The file has z up and the scene y up, so a point (x, y, z) comes out as (x, z, -y). The
    // mirrored twin reaches to x = -3.
    expect(cornersOf(model, 'made')).toEqual([-3, 0, -1, 1, 1, 0]);
    const [{ geometry }, ...others] = meshesOf(model, 'made');
    expect([others.length, geometry.index!.count]).toEqual([0, 6]);
    for (const first of [0, 3]) {
      const [a, b, c] = geometry.index!.array.slice(first);
      const face = new Triangle()
        .setFromAttributeAndIndices(geometry.attributes.position, a, b, c)
        .getNormal(new Vector3());
      // Both triangles look upwards if their corners run the right way round; a swapped pair would
      // give a negative y.
      expect(face.y).toBeGreaterThan(0);
      // Normals turned by the plain matrix would fail: in the file's axes the twin would get (-3,
      // 1, 1) instead of (-1/3, 1, 1), and the product would be about 0.62.
      expect(face.dot(new Vector3().fromBufferAttribute(geometry.attributes.normal, a))).toBeCloseTo(1);
    }
  });

  // All four units are in each file, but only those listed in the unit assignment count. The wall
  // is 3 units high, so inches give 3 × 0.0254 = 0.0762. With '#5,#2' the first length unit wins:
  // 3 × 0.3048 = 0.9144.
  const metre = '#1=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);';
  const inch = "#2=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'inch',#3);#3=IFCMEASUREWITHUNIT(IFCRATIOMEASURE(25.4),#4);";
  const millimetre = '#4=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);';
  const bareFoot = "#5=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'foot',#6);#6=IFCMEASUREWITHUNIT(0.3048,#1);";
  test.each([
    ['millimetres', '#4', 0.003],
    ['inches that are given in millimetres', '#2', 0.0762],
    ['feet with a bare factor, before a second length unit', '#5,#2', 0.9144],
    ['no unit', '', 3],
  ])('a model in %s has its true size', async (_unit, units, height) => {
    const text = await textOf([wall], [metre, inch, millimetre, bareFoot]);
    const model = await loadText(text.replace(/IFCUNITASSIGNMENT\(.*\)/, `IFCUNITASSIGNMENT((${units}))`));
    // The greatest y, which is the height, as the wall stands at 0.
    expect(cornersOf(model)[4]).toBe(height);
  });

  // The cellar's foot at -1 is allowed below the ground. At 412 the foot is 410.5, which is taken
  // off. In site coordinates the origin is rounded to x = 7,400,000 and z = -510,000, which leaves
  // 10.123 and -20.456 for the centre. Near 7.4 million, 32-bit numbers are half a metre apart, so
  // the decimals survive only if the origin is taken off in 64 bits.
  test.each<[string, Point3, number[]]>([
    ['with a cellar keeps its coordinates', [300, 0.5, 20], [298, -1, 19.9, 302, 2, 20.1]],
    ['high above the sea is set on the ground', [0, 412, 0], [-2, 0, -0.1, 2, 3, 0.1]],
    [
      'in site coordinates comes near, and stays exact',
      [7_400_010.123, 1.5, -510_020.456],
      [8.123, 0, -20.556, 12.123, 3, -20.356],
    ],
  ])('a model %s', async (_case, center, corners) => {
    expect(cornersOf(await load([{ ...wall, center }]))).toEqual(corners);
  });

  test('a marker at the survey point does not keep the building far away or in the air', async () => {
    // Of 61 parts, the foot is read at place floor(0.02 × 61) = 1, just past the marker at place
    // 0. With fewer than 50 parts it would be the marker itself, and the building would stay in
    // the air.
    const building = Array<IfcBox>(60).fill({ ...wall, center: [1_000_000.001, 401.5, 0] });
    expect(cornersOf(await load([...building, wall]))).toEqual([-1.999, 0, -0.1, 2.001, 3, 0.1]);
  });

  test.each([
    ['refers to nothing', '#81=IFCMAPPEDITEM(#998,#999);'],
    [
      'breaks the IFC library',
      `${triangle[0]}#79=IFCINDEXEDPOLYGONALFACE((1,2,999999999));#81=IFCPOLYGONALFACESET(#80,$,(#79),$);`,
    ],
  ])('a product whose solid %s costs no other product', async (_fault, solid) => {
    // One of the sound products is a beam like the faulty one. The space is missing from the
    // result, as rooms are not shown.
    const types = ['IfcBeam', 'IfcColumn', 'IfcSlab', 'IfcSpace', 'IfcWall'];
    const boxes = types.map((type) => ({ ...wall, type, name: type }));
    const model = await load(boxes, [solid, ...productOf('#81')]);
    const meshCounts = model.elements.map(({ id, name }) => `${name} ${meshesOf(model, id).length}`);
    expect(meshCounts.sort()).toEqual(['IfcBeam 1', 'IfcColumn 1', 'IfcSlab 1', 'IfcWall 1']);
  });
});

describe('files', () => {
  // Still empty when the tables below are built, since `beforeAll` runs later. So their cases are
  // functions, called inside the tests.
  let file = '';
  beforeAll(async () => {
    file = await textOf([{ ...wall, name: 'Tür;', storey: 'One', properties: { 'Set.Key': 'value' } }, wall]);
  });
  // Puts the bare letter in place of its escape. The semicolon in the name must not be taken for
  // the end of a line.
  const rawName = () => file.replace(/'T\\.*?;'/, "'Tür;'");

  // The comments hold an apostrophe, a semicolon and what looks like another #1000, none of which
  // may count. Small letters spare a word right before a quotation mark, so the name of the schema
  // stays as it is.
  test.each<[string, () => string | Buffer]>([
    ['a byte-order mark and UTF-8', () => `\ufeff${rawName()}`],
    ['letters of a code page', () => Buffer.from(rawName(), 'latin1')],
    ['comments', () => file.replaceAll(';\n#', "; /* it's #1000=IFCSLAB(); */\n#").replaceAll(',$', ',/*;*/$')],
    ['blanks and line breaks', () => file.replace(/=(\w+)\(/g, ' = $1 (\r\n ')],
    ['small letters', () => file.replace(/\b(IFC\w+|FILE_\w+|ENDSEC|DATA|ISO)\b(?!')/g, (word) => word.toLowerCase())],
    ['a corrigendum of a schema', () => file.replace("'IFC4'", "'IFC4X3_TC1'")],
  ])('a file with %s is read', async (_trait, content) => {
    const { elements } = await loadIfcHere(Buffer.from(content()));
    expect(elements).toMatchObject([
      { name: 'Tür;', properties: { Storey: 'One', 'Set.Key': 'value' } },
      { name: 'Wall' },
    ]);
  });

  // The file cut between two lines has only whole lines, but no end; the one that lost a piece has
  // its end, but a broken line. Two stray quotation marks keep their number even, so counting them
  // would not reveal the damage. The last case is refused by `readIfc` itself, once the mesher is
  // done and has given no product.
  test.each<[string, () => string, string]>([
    ['is empty', () => '', 'is empty'],
    ['is something else', () => 'ERMHDR\t8.0', 'not an IFC model'],
    ['is packed', () => 'PK\x03\x04', 'ZIP archive'],
    ['is XML', () => '<?xml version="1.0"?><ifcXML/>', 'is ifcXML'],
    ['ends between two lines', () => file.slice(0, file.indexOf('#1001=')), 'cut off'],
    ['has lost a piece', () => file.replace(/(#1001=IFCWALL\().*ENDSEC/s, '$1ENDSEC'), 'damaged'],
    ['has stray quotation marks', () => file.replace("'Set'", "'Set's'").replace("'Wall'", "'Wall's'"), 'damaged'],
    ['names no schema', () => file.replace(/FILE_SCHEMA.*/, ''), 'damaged'],
    ['has another schema', () => file.replace("'IFC4'", "'IFC2X2_FINAL'"), 'schema, IFC2X2_FINAL, is not supported'],
    ['has no shapes', () => file.replace(/.*IFCEXTRUDEDAREASOLID.*/g, ''), 'no 3D geometry'],
  ])('a file that %s is refused', async (_fault, content, sentence) => {
    await expect(loadText(content())).rejects.toThrow(sentence);
  });
});
