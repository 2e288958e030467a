/*
 * Builds the grid columns of each register from two sources: the titles in registerKinds and the
 * looks kept here under the same titles. Most texts end up in a TextCell; documents swap in their
 * own cells where there is one. Behind the texts come the extra columns of the kind, the linked
 * activity and, with several projects open, the project. The cells are closures over the view
 * passed in, so the columns have to be built again when the schedule, the selection or the new row
 * changes.
 */
import { counted } from '../../basics/texts';
import { thresholdParameters } from '../../core/checks/thresholds';
import { accrualTypes } from '../../core/cost/expenses';
import { isMultiProject, memberCode, rowMember } from '../../core/merged-projects/members';
import type { Activity } from '../../core/schedule/activity';
import { accountNames } from '../../core/schedule/cost-accounts';
import { byId, findActivity, wbsPaths } from '../../core/schedule/lookups';
import { registerKinds } from '../../core/schedule/registers';
import type { RegisterKind, RegisterRow, Schedule } from '../../core/schedule/schedule';
import type { FittedColumn } from '../../panes/fitted-columns';
import type { Choice } from '../../ui/controls/choices';
import { focusToRetype } from '../../ui/focus';
import { ActivityCell } from './activity-cell';
import { DocumentLink, documentCells } from './document-cells';
import { openRegisterDetail } from './register-detail-dialog';
import { RiskLevel, RiskScore } from './risk-cells';
import { cellLabel, TextCell } from './text-cell';

type Column = FittedColumn<RegisterRow>;

/**
 * What a text column adds to the grid's own settings. The suggestions are a function of the
 * schedule because some lists, such as expense categories and WBS paths, belong to the project.
 */
interface TextColumn extends Pick<Column, 'align' | 'title'> {
  width: number;
  isFigure?: true;
  suggestions?: (schedule: Schedule) => Iterable<Choice<string>>;
}

/**
 * These helpers are called while the table below is being built, so they must stand above it. The
 * lists further down are read only inside functions and may follow it.
 */
const text = (width: number, more: Omit<TextColumn, 'width'> = {}): TextColumn => ({ width, ...more });
const figure = (width: number) => text(width, { align: 'right', isFigure: true });
const date = text(96, { title: 'Such as 2026-03-31 or 31-Mar-26' });

/** How the texts of the registers look, by the title of their column. */
const textColumns: Record<RegisterKind, Record<string, TextColumn>> = {
  issues: {
    'Issue Name': text(200),
    Priority: text(76),
    Status: text(94),
    Responsible: text(118),
    'Date Identified': text(118),
    'Tracking Layout': text(124),
    Notes: text(182),
  },
  risks: {
    'Risk ID': text(66),
    'Risk Name': text(190),
    Category: text(106),
    Probability: text(90),
    'Impact (Schedule)': text(140),
    'Impact (Cost)': text(110, { isFigure: true }),
    Response: text(104),
    Owner: text(106),
    Status: text(94),
  },
  documents: {
    Title: text(190),
    'Reference No.': text(116),
    Version: text(64),
    Category: text(96),
    Status: text(196),
    Deliverable: text(96, { align: 'center' }),
    Author: text(96),
    Reviewer: text(96),
    'Revision Date': text(126),
    'Public Location': text(190),
    'Private Location': text(170),
  },
  expenses: {
    'Expense Item': text(166),
    Category: text(104, { suggestions: ({ expenseCategories = [] }) => expenseCategories.map(asChoice) }),
    Vendor: text(96),
    'Budgeted Cost': figure(116),
    'Actual Cost': figure(116),
    'Remaining Cost': figure(116),
    'Accrual Type': text(168, { suggestions: () => accrualChoices }),
    'Cost Account': text(106, {
      title: 'The ID of a cost account, or its full ID where several have that: 2.1',
      // The first of each pair is what the cell takes, the second explains it. The lookup relies
      // on accountNames having a name for every account in the list.
      suggestions: ({ costAccounts = [] }) => {
        const names = accountNames(costAccounts);
        return costAccounts.map(({ id, name }): Choice<string> => [names.get(id)!, name]);
      },
    }),
  },
  thresholds: {
    Parameter: text(220, { suggestions: () => parameters }),
    'Lower Threshold': figure(118),
    'Upper Threshold': figure(118),
    WBS: text(130, {
      title: 'The code path of a WBS element, such as 1.2. Empty = the whole project.',
      // The path is offered as the value and the element's name as its explanation, as this column
      // holds paths and not ids. The ids come from the same wbs, so each is found in it.
      suggestions: ({ wbs }) => [...wbsPaths(wbs)].map(([id, path]) => [path, byId(wbs).get(id)!.name]),
    }),
    'From Date': date,
    'To Date': date,
    Responsible: text(130),
    Status: text(90, { title: 'A threshold with the status "Disabled" is not monitored.' }),
  },
};

const asChoice = (words: string): Choice<string> => [words, words];
const accrualChoices = Object.values(accrualTypes).map((words) => asChoice(words));
/**
 * Made when the module loads, so it must stay below asChoice.
 */
const parameters = [...thresholdParameters.keys()].map(asChoice);

interface RegisterView {
  schedule: Schedule;
  kind: RegisterKind;
  /** The activity that rows can be linked to. */
  selected: Activity | null;
  /** A new row, whose first text gets the focus. */
  unnamed: string | null;
}

/** The columns of a register: its texts, then what is made of them and what lies behind a row. */
export function registerColumns(view: RegisterView): Column[] {
  // The unnamed row is matched by id and the selection goes to each activity cell. Neither affects
  // which columns there are.
  const { schedule, kind, selected, unnamed } = view;
  const { columns } = registerKinds[kind];
  // Expenses get the cost account behind their listed columns. Each title needs an entry in
  // textColumns under its kind; a missing one throws here, as undefined cannot be destructured.
  const texts = [...columns, ...(kind === 'expenses' ? ['Cost Account'] : [])].map((column): Column => {
    // The suggestions and the figure flag are meant for the cell. What remains, the width,
    // alignment and title, is spread into the column.
    const { suggestions, isFigure, ...look } = textColumns[kind][column];
    // The test for the kind matters because titles recur: Status is also a column of issues, risks
    // and thresholds, which must not get the document choices.
    const DocumentCell = kind === 'documents' ? documentCells[column] : undefined;
    return {
      head: column,
      ...look,
      // Only the first listed column of the new row gets the ref, so one cell takes the focus. In
      // every other cell it is undefined.
      cell: (row) =>
        DocumentCell ? (
          <DocumentCell document={row} />
        ) : (
          <TextCell
            ref={column === columns[0] && row.id === unnamed ? focusToRetype : undefined}
            schedule={schedule}
            kind={kind}
            row={row}
            column={column}
            suggestions={suggestions}
            isFigure={isFigure}
          />
        ),
    };
  });
  const activity: Column = {
    head: 'Activity',
    width: 96,
    // An activity that is not found gives an empty text instead of an error, since a row may
    // outlive its activity.
    text: ({ activityId }) => findActivity(schedule.activities, activityId ?? '')?.code ?? '',
    cell: (row) => <ActivityCell schedule={schedule} kind={kind} row={row} selected={selected} />,
  };
  // Thresholds have no activity column, as they apply to a WBS element or the whole project. The
  // project column appears only when several projects are open as one.
  return [
    ...texts,
    ...extraColumns(schedule)[kind],
    ...(kind === 'thresholds' ? [] : [activity]),
    ...(isMultiProject(schedule) ? [projectColumn(schedule)] : []),
  ];
}

/** Each of several projects that are open as one has registers of its own. */
const projectColumn = (schedule: Schedule): Column => ({
  head: 'Project',
  width: 120,
  cell: (row) => memberCode(schedule, rowMember(schedule, row) ?? undefined),
});

/**
 * All five kinds are built at each call and one is picked by the caller. That costs little, as the
 * cells run only when drawn. The Record type demands an entry for every kind, so one without
 * extras needs an empty list.
 */
const extraColumns = (schedule: Schedule): Record<RegisterKind, Column[]> => ({
  issues: [
    {
      head: 'History',
      width: 78,
      cell: (issue) => (
        <DetailLink
          kind="issues"
          row={issue}
          column="History"
          text={countedOrNone(issue.history, 'entry')}
          offer="Open…"
        />
      ),
    },
  ],
  risks: [
    {
      head: 'Score',
      title: 'Probability × impact from the risk scoring matrix',
      width: 54,
      align: 'right',
      cell: (risk) => <RiskScore schedule={schedule} risk={risk} />,
    },
    { head: 'Level', width: 90, cell: (risk) => <RiskLevel schedule={schedule} risk={risk} /> },
    {
      head: 'Response Plan',
      width: 116,
      cell: (risk) => (
        <DetailLink
          kind="risks"
          row={risk}
          column="Response Plan"
          text={countedOrNone(risk.responsePlan, 'step')}
          offer="Plan…"
        />
      ),
    },
  ],
  documents: [{ head: 'Assignments / Review', width: 158, cell: (document) => <DocumentLink document={document} /> }],
  expenses: [],
  thresholds: [],
});

/**
 * A missing list and an empty one both give an empty text, which makes DetailLink show its offer
 * in place of a zero.
 */
const countedOrNone = (list: readonly unknown[] = [], noun: string) =>
  list.length > 0 ? counted(list.length, noun) : '';

/**
 * The kind is limited to the two registers that openRegisterDetail accepts.
 */
interface DetailLinkProps {
  kind: 'issues' | 'risks';
  row: RegisterRow;
  column: string;
  text: string;
  /** Stands in the place of an empty text. */
  offer: string;
}

/** Leads to the history of an issue or to the response plan of a risk. */
function DetailLink({ text, offer, ...place }: DetailLinkProps) {
  // The rest object keeps kind, row and column together for cellLabel. The spoken label starts
  // with its result, because a count or "Open…" alone would sound the same in many rows.
  const { kind, row } = place;
  return (
    <button
      type="button"
      className={text ? 'link' : 'link offer'}
      aria-label={`${cellLabel(place)}: ${text || offer}`}
      onClick={() => openRegisterDetail(kind, row.id)}
    >
      {text || offer}
    </button>
  );
}
