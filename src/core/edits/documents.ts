import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { webPageAt } from '../../basics/web-address';
import { rowMember } from '../merged-projects/members';
import { findActivity } from '../schedule/lookups';
import { activityMember, wbsMember } from '../schedule/own-project';
import type { DocumentReview, RegisterRow, Schedule } from '../schedule/schedule';
import { changeRegisterRow } from './registers';

/** What a document can be assigned to. */
export type DocumentTarget = { activityId: string } | { wbsId: string };

export const documentStatuses = [
  'Draft',
  'In Progress',
  'Submitted',
  'Under Review',
  'Approved',
  'Approved with Comments',
  'Revise and Resubmit',
  'Rejected',
  'Superseded',
] as const;

export const reviewDecisions = ['Approved', 'Approved with Comments', 'Revise and Resubmit', 'Rejected'] as const;

/** What lists call a document. */
export function documentTitle({ values }: RegisterRow): string {
  return values.Title?.trim() || values['Reference No.']?.trim() || 'Untitled document';
}

/** Whether the project hands a document over, as planners and other programs write that. */
export function isDeliverable({ values }: RegisterRow): boolean {
  return /^(y|yes|true|1)$/i.test(values.Deliverable?.trim() ?? '');
}

/** Where a document lies for all to see. An emptied location stays empty, whatever an older field still says. */
export function publicLocation({ values }: RegisterRow): string {
  return values['Public Location'] ?? values['Location / URL'] ?? '';
}

/** The page of the web where a document lies; null when its location is no such address. */
export function documentPage(document: RegisterRow): URL | null {
  return webPageAt(publicLocation(document).trim());
}

/** The activities that a document belongs to, the main one first. */
export function documentActivityIds({ activityId, links }: RegisterRow): string[] {
  return [...new Set([...(activityId ? [activityId] : []), ...(links?.activities ?? [])])];
}

/** The documents that belong to an activity, in the order of the register. */
export function activityDocuments(documents: readonly RegisterRow[], activityId: string): readonly RegisterRow[] {
  return documentsByActivity(documents).get(activityId) ?? none;
}

const none: readonly RegisterRow[] = [];

const documentsByActivity = remembered((documents: readonly RegisterRow[]) => {
  const found = new Map<string, RegisterRow[]>();
  for (const document of documents) {
    for (const id of documentActivityIds(document)) entryOf(found, id, () => []).push(document);
  }
  return found;
});

/** Assigns a document. Its first activity is its main one. Fails when it would then belong to two projects. */
export function assignDocument(schedule: Schedule, id: string, target: DocumentTarget): Schedule {
  return changeAssignments(schedule, id, (document) =>
    'wbsId' in target ? withWbs(document, target.wbsId) : withActivity(document, target.activityId),
  );
}

/** Gives a document another main activity, in the place of one that is gone. Fails for the same reason. */
export function setMainActivity(schedule: Schedule, id: string, activityId: string): Schedule {
  return changeAssignments(schedule, id, (document) => ({ ...document, activityId }));
}

function changeAssignments(schedule: Schedule, id: string, change: (document: RegisterRow) => RegisterRow): Schedule {
  return changeRegisterRow(schedule, 'documents', id, (document) => {
    const assigned = change(document);
    if (!isWithinOneProject(schedule, assigned)) {
      throw new Error('A document belongs to one project and cannot be assigned in another as well.');
    }
    return assigned;
  });
}

/** Takes a document off again. When its main activity goes, the next one becomes the main one. */
export function unassignDocument(schedule: Schedule, id: string, target: DocumentTarget): Schedule {
  return changeRegisterRow(schedule, 'documents', id, (document) => {
    const { activities = [], wbs = [] } = document.links ?? {};
    if ('wbsId' in target) {
      return { ...document, links: { ...document.links, wbs: wbs.filter((one) => one !== target.wbsId) } };
    }
    const others = activities.filter((one) => one !== target.activityId);
    const isMain = document.activityId === target.activityId;
    const [next = null, ...rest] = others;
    return {
      ...document,
      activityId: isMain ? next : document.activityId,
      links: { ...document.links, activities: isMain ? rest : others },
    };
  });
}

/** Adds a review to a document, whose status becomes the decision. */
export function recordDocumentReview(schedule: Schedule, id: string, review: DocumentReview): Schedule {
  return changeRegisterRow(schedule, 'documents', id, (document) => ({
    ...document,
    values: { ...document.values, Status: review.decision },
    reviews: [...(document.reviews ?? []), review],
  }));
}

function withActivity(document: RegisterRow, activityId: string): RegisterRow {
  if (documentActivityIds(document).includes(activityId)) return document;
  if (!document.activityId) return { ...document, activityId };
  const activities = [...(document.links?.activities ?? []), activityId];
  return { ...document, links: { ...document.links, activities } };
}

function withWbs(document: RegisterRow, wbsId: string): RegisterRow {
  const { wbs = [] } = document.links ?? {};
  return wbs.includes(wbsId) ? document : { ...document, links: { ...document.links, wbs: [...wbs, wbsId] } };
}

/** Of projects that are open as one, each is saved with its own documents, and they with what they link to in it. */
function isWithinOneProject(schedule: Schedule, document: RegisterRow): boolean {
  const own = rowMember(schedule, document);
  if (own === null) return true;
  const activities = documentActivityIds(document).flatMap((id) => findActivity(schedule.activities, id) ?? []);
  const members = [
    ...activities.map((activity) => activityMember(schedule, activity)),
    ...(document.links?.wbs ?? []).map((id) => wbsMember(schedule, id)),
  ];
  return members.every((member) => member === null || member === own);
}
