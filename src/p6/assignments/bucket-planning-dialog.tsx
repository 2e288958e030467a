import { useState } from 'react';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { p6UiStore } from '../../state/p6-ui-store';

/** The assignment that the dialog is to plan. */
let bucketPlanningAssignmentId: string | null = null;

export function openBucketPlanning(assignmentId: string): void {
  bucketPlanningAssignmentId = assignmentId;
  p6UiStore.getState().open('buckets');
}

export function BucketPlanningDialog() {
  const [id] = useState(bucketPlanningAssignmentId);
  return <P6DialogFrame title={`Future Period Bucket Planning ${id}`}>To be built.</P6DialogFrame>;
}
