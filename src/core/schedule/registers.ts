import type { RegisterKind, RegisterRow } from './schedule';

interface Register {
  /** What its window is called. */
  title: string;
  /** The titles of its columns, under which a row keeps its texts. */
  columns: readonly string[];
}

/** What planners call a row of a register; empty while it has no name. */
export function registerRowName(kind: RegisterKind, { values }: RegisterRow): string {
  // A risk is known by its number and its name.
  const parts = registerKinds[kind].columns.slice(0, kind === 'risks' ? 2 : 1);
  return parts
    .map((column) => values[column] ?? '')
    .join(' ')
    .trim();
}

/** The lists that a project keeps beside its activities. */
export const registerKinds: Readonly<Record<RegisterKind, Register>> = {
  issues: {
    title: 'Issues',
    columns: ['Issue Name', 'Priority', 'Status', 'Responsible', 'Date Identified', 'Tracking Layout', 'Notes'],
  },
  risks: {
    title: 'Risks',
    columns: [
      'Risk ID',
      'Risk Name',
      'Category',
      'Probability',
      'Impact (Schedule)',
      'Impact (Cost)',
      'Response',
      'Owner',
      'Status',
    ],
  },
  documents: {
    title: 'WPs & Docs',
    columns: [
      'Title',
      'Reference No.',
      'Version',
      'Category',
      'Status',
      'Deliverable',
      'Author',
      'Reviewer',
      'Revision Date',
      'Public Location',
      'Private Location',
    ],
  },
  expenses: {
    title: 'Expenses',
    columns: ['Expense Item', 'Category', 'Vendor', 'Budgeted Cost', 'Actual Cost', 'Remaining Cost', 'Accrual Type'],
  },
  thresholds: {
    title: 'Thresholds',
    columns: [
      'Parameter',
      'Lower Threshold',
      'Upper Threshold',
      'WBS',
      'From Date',
      'To Date',
      'Responsible',
      'Status',
    ],
  },
};
