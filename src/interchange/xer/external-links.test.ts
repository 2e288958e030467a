/*
 * Checks what becomes of links between two projects of one XER file when one is read alone, when
 * both are opened together and split again, and when a project is exported, restored from storage
 * or updated. The tests share the tables, the bridge read from them, and one link in two forms:
 * with the id of its row in TASKPRED, and without it, like a link that was made here. That id ties
 * a link to the file: a link for which no row is found is reported as left out of an export.
 */
import { expect, test } from 'vitest';
import { deleteActivities } from '../../core/edits/activity-sets';
import { asOneProject } from '../../core/edits/one-project';
import { mergeProjects } from '../../core/merged-projects/merge';
import { splitProjects } from '../../core/merged-projects/split';
import type { Relationship } from '../../core/schedule/activity';
import { linkTexts } from '../../core/schedule/example-project.fixture';
import type { ExternalRelationship, Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { leftOutOfXer } from '../left-out';
import { openStoredSchedule } from '../stored-schedule';
import { withCarriedOver } from '../update/carry-over';
import { exampleTables } from './example-file.fixture';
import { openXerFile, readXerSchedule } from './read-schedule';
import { headerRow } from './tables';
import { exportXer } from './write-schedule';

/** In this file, A1010 of the bridge waits for R1000 of the road, and that for A1000 of the bridge. */
const tables: XerTables = { ...exampleTables, ERMHDR: [headerRow()] };
/**
 * Only TASKPRED is replaced, in a new object, so a test can change or drop links without touching
 * the shared tables.
 */
const read = (projectId: string, links: XerRow[] = tables.TASKPRED) =>
  readXerSchedule({ ...tables, TASKPRED: links }, { projectId });
const bridge = read('1');

/**
 * The bridge comes first, so its ids begin with p1~ and those of the road with p2~. The road's
 * copy is db1, which the update test names as well.
 */
const together = (road = read('2')) =>
  mergeProjects(
    [bridge, road].map((schedule, n) => ({ copies: [{ place: 'x', id: `db${n}`, version: 1 }], schedule })),
  );

/**
 * Row 3 of TASKPRED as the bridge alone sees it: the predecessor's id 2000 has given way to the
 * codes of its project and activity.
 */
const fromRoad: ExternalRelationship = {
  ...{ id: '3', predecessorProject: 'ROAD', predecessorCode: 'R1000' },
  ...{ successorId: '1001', type: 'FS', lagHours: 0 },
};
const { id: _row, ...madeHere } = fromRoad;

test('links between the projects of a file join them again when they are opened together, however they are called', () => {
  expect(bridge.externalRelationships).toEqual([fromRoad]);
  for (const merged of [together(), together({ ...read('2'), projectCode: 'ACCESS' })])
    expect(linkTexts(merged)).toEqual(expect.arrayContaining(['R1000 FS A1010', 'A1000 FS R1000']));
});

// Each case gives the edit, the fields in which row 3 should differ after the export, and what is
// reported as left out. The link made again as rel-1 still finds row 3, as it joins the same
// activities with the same type; an FF link beside the first finds none.
test.each<[name: string, edit: (link: Relationship) => Relationship[], row: XerRow | undefined, leftOut: string[]]>([
  ['only opened', (link) => [link], {}, []],
  ['changed', (link) => [{ ...link, type: 'SS', lagHours: 12 }], { pred_type: 'PR_SS', lag_hr_cnt: '12' }, []],
  ['deleted', () => [], undefined, []],
  ['deleted and made again', (link) => [{ ...link, id: 'rel-1', lagHours: 4 }], { lag_hr_cnt: '4' }, []],
  [
    'joined by another one',
    (link) => [link, { ...link, id: 'rel-1', type: 'FF' }],
    {},
    ['1 link from another project'],
  ],
  [
    'moved to another predecessor',
    (link) => [{ ...link, predecessorId: 'p2~new' }],
    undefined,
    ['1 link from another project'],
  ],
])(
  'a link from another project that was %s while both were open goes back into the file so',
  (_, edit, row, leftOut) => {
    const merged = together();
    // The last activity is R1000, the only one of the road. Its link to A1010 is the one edited
    // below.
    const road = merged.activities.at(-1)!;
    const [edited, ofRoad] = splitProjects({
      ...merged,
      activities: [...merged.activities, { ...road, id: 'p2~new', code: 'R1010' }],
      relationships: merged.relationships.flatMap((link) =>
        link.successorId === 'p1~1001' && link.predecessorId === road.id ? edit(link) : [link],
      ),
    }).map(({ schedule }) => schedule);
    const links = openXerFile(exportXer(edited).bytes).TASKPRED;
    const before = tables.TASKPRED.find((one) => one.task_pred_id === '3');
    // An empty object still asks for the whole row as it was, while undefined asks that no row is
    // found.
    expect(links.find((one) => one.task_pred_id === '3')).toEqual(
      row && expect.objectContaining({ ...before, ...row }),
    );
    // The export of the bridge also keeps row 4, which belongs to the road.
    expect(links).toHaveLength(row ? 4 : 3);
    expect(leftOutOfXer(edited)).toEqual(leftOut);
    expect(ofRoad.externalRelationships).toMatchObject([{ id: '4', predecessorCode: 'A1000' }]);
  },
);

test('projects that become one have no rows for the links that still wait for others', () => {
  const one = asOneProject(mergeProjects([{ schedule: bridge }]));
  // The link has lost the id of its row, and so it is reported below.
  expect(one.externalRelationships).toEqual([{ ...madeHere, successorId: 'p1~1001' }]);
  expect(leftOutOfXer(one)).toContain('1 link from another project');
});

test('a project that an earlier build has stored gets the links of its file, but none that was made here twice', () => {
  const { links, ...header } = headerRow();
  const { externalRelationships: _none, ...earlier } = bridge;
  const stored = (more: Partial<Schedule>) =>
    openStoredSchedule(structuredClone({ ...earlier, ...more, sourceXer: { ...tables, ERMHDR: [header] } }));
  expect(stored({})).toEqual(bridge);
  const others = ['C', 'D'].map((predecessorProject) => ({ ...madeHere, predecessorProject }));
  // The link with a lag of 8 joins what row 3 joins, so it takes that id and keeps its lag. Those
  // from C and D match no row.
  expect(stored({ externalRelationships: [{ ...madeHere, lagHours: 8 }, ...others] }).externalRelationships).toEqual([
    { ...fromRoad, lagHours: 8 },
    ...others,
  ]);
  // Nor does a link within the project become one when its predecessor is deleted.
  expect(stored(deleteActivities(earlier, ['1000'])).externalRelationships).toEqual([fromRoad]);
});

test('an update brings the links of the newer file, and keeps those that were made here', () => {
  const predecessor = { projectId: 'db1', activityId: '2000' };
  const own = { ...madeHere, predecessorProject: 'RAIL', predecessor };
  const open = { ...bridge, externalRelationships: [{ ...fromRoad, lagHours: 40, predecessor }, own] };
  const links = (change: XerRow) =>
    tables.TASKPRED.map((row) => (row.task_pred_id === '3' ? { ...row, ...change } : row));
  const updated = (newer: Schedule) => withCarriedOver(open, newer).externalRelationships;
  // Type and lag come from the newer file, so the 40 hours give way to 0, while the predecessor is
  // carried over.
  expect(updated(read('1', links({ pred_type: 'PR_SS' })))).toEqual([{ ...fromRoad, type: 'SS', predecessor }, own]);
  // A link that had a row goes when the newer file lacks it.
  expect(updated(read('1', []))).toEqual([own]);
  // What was made here may have been made in P6 since.
  const known = withCarriedOver({ ...bridge, externalRelationships: [madeHere] }, bridge);
  expect(known.externalRelationships).toEqual([fromRoad]);
});
