/*
 * Checks how documents in the register are assigned to activities and WBS elements, reviewed,
 * named and opened. Small rows are built by hand and put behind another document, which edits must
 * leave as it is. The last test merges two projects and splits them again, to show that a document
 * and its links stay within one of them.
 */
import { describe, expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { exampleProject } from '../schedule/example-project.fixture';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import {
  activityDocuments,
  assignDocument,
  type DocumentTarget,
  documentActivityIds,
  documentPage,
  documentTitle,
  publicLocation,
  recordDocumentReview,
  unassignDocument,
} from './documents';
import { addRegisterRow } from './registers';

const document = (special: Partial<RegisterRow> = {}): RegisterRow => ({
  id: 'd',
  activityId: null,
  values: {},
  ...special,
});
const other = document({ id: 'other', activityId: 'id-B' });
const projectWith = (row: RegisterRow): Schedule =>
  exampleProject({ A: {}, B: {}, C: {} }, [], { registers: { issues: [], documents: [other, row] } });

describe('a document of the activities before the arrow', () => {
  /** The activities, the main one first, then the WBS elements after a bar. */
  const read = (text: string): RegisterRow => {
    const [activities, wbs] = text.split('|').map((part) => part.split(' ').filter(Boolean));
    // Without activities the main one is null, as in a row that belongs to none.
    const [main = null, ...others] = activities;
    return document({ activityId: main, links: { activities: others, wbs } });
  };
  const activity = (activityId: string): DocumentTarget => ({ activityId });
  const element = (wbsId: string): DocumentTarget => ({ wbsId });

  // Where both sides of the arrow read the same, the edit has nothing to do. Taking A off "A B C"
  // moves B up to main and leaves just C among the links.
  test.each([
    ['| → A |', assignDocument, activity('A')],
    ['A | w → A B | w', assignDocument, activity('B')],
    ['A B | → A B |', assignDocument, activity('A')],
    ['A B | → A B |', assignDocument, activity('B')],
    ['A | → A | w', assignDocument, element('w')],
    ['A | w → A | w', assignDocument, element('w')],
    ['A B C | w → B C | w', unassignDocument, activity('A')],
    ['A B C | → A C |', unassignDocument, activity('B')],
    ['A | w → | w', unassignDocument, activity('A')],
    ['A | v w → A | w', unassignDocument, element('v')],
  ])('%s (%o %o)', (text, change, target) => {
    const [before, after] = text.split(' → ').map(read);
    const schedule = projectWith(before);
    const changed = change(schedule, 'd', target);
    expect(changed.registers).toEqual({ issues: [], documents: [other, after] });
    // An edit without effect must return the very same schedule, not an equal copy. The two sides
    // are compared as text, so such cases need identical spelling.
    expect(changed === schedule).toBe(text.split(' → ')[0] === text.split(' → ')[1]);
  });
});

test('a review makes its decision the status and is added to the log', () => {
  const review = { at: '2026-03-09T08:00:00Z', by: 'Noor', decision: 'Approved', comment: '' };
  const reviewed = recordDocumentReview(projectWith(document({ values: { Title: 'Plan' } })), 'd', review);
  const again = recordDocumentReview(reviewed, 'd', { ...review, decision: 'Rejected' });
  // The document is second because the other one is stored first. The later decision replaces the
  // status, while both reviews stay in the log, oldest first.
  expect(again.registers?.documents?.[1]).toMatchObject({
    values: { Title: 'Plan', Status: 'Rejected' },
    reviews: [review, { decision: 'Rejected' }],
  });
});

test('a document is called by what it has, and is opened only on the web', () => {
  // A title of blanks counts as none, so the reference number takes its place.
  const titles = [{ Title: ' ', 'Reference No.': 'MS-14' }, {}].map((values) => documentTitle(document({ values })));
  expect(titles).toEqual(['MS-14', 'Untitled document']);
  const older = { 'Location / URL': 'http://old' };
  expect(publicLocation(document({ values: older }))).toBe('http://old');
  // An emptied public location still wins over the older field; only a missing one falls back to
  // it.
  expect(publicLocation(document({ values: { ...older, 'Public Location': '' } }))).toBe('');
  const pages = ['  HTTPS://docs.example/a', '\\\\server\\share', 'docs.example', 'javascript:alert(1)'].map(
    (text) => documentPage(document({ values: { 'Public Location': text } }))?.href,
  );
  // Blanks around the address are trimmed and its scheme comes out in lower case. The share, the
  // bare host name and the script give no page, so they have no href.
  expect(pages).toEqual(['https://docs.example/a', undefined, undefined, undefined]);
});

test('of projects that are open as one, each keeps its documents with all that they are assigned to', () => {
  const member = { schedule: exampleProject({ A: {}, B: {} }) };
  // Both members have the same activity ids, which the merged schedule tells apart by the prefixes
  // p1~ and p2~.
  const merged = mergeProjects([member, { ...member, schedule: { ...member.schedule, projectCode: 'TWO' } }]);
  const added = addRegisterRow(merged, 'documents', 'd', 'p2~id-A');
  expect(() => assignDocument(added, 'd', { activityId: 'p1~id-A' })).toThrow(/one project/);
  const assigned = assignDocument(added, 'd', { activityId: 'p2~id-B' });
  const [one, two] = splitProjects(assigned).map(({ schedule }) => schedule.registers?.documents ?? []);
  // After the split the ids are without their prefix again, and the first project has got no
  // document.
  expect([one, two.map(documentActivityIds)]).toEqual([[], [['id-A', 'id-B']]]);
  expect(activityDocuments(assigned.registers!.documents!, 'p2~id-B')).toHaveLength(1);

  // With its only activity gone, the document must still be saved with the second project, so its
  // place cannot depend on an assignment.
  const free = unassignDocument(added, 'd', { activityId: 'p2~id-A' });
  expect(splitProjects(free)[1].schedule.registers?.documents).toHaveLength(1);
});
