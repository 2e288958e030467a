/*
 * Lists the portfolios under one heading row and shows the chosen one below for editing. The
 * buttons and the details change the shared list only through write, which takes a function from
 * the old list to the new one; the dialog then renders again from usePortfolios. The selection is
 * held as an ID and looked up at each render, so edits show at once and a deleted portfolio leaves
 * nothing selected. Cut and Copy fill a store outside the component, from which Paste adds a copy.
 */
import { BriefcaseBusiness } from 'lucide-react';
import { changedById } from '../../basics/lists';
import { keepForAll } from '../../commands/keep-for-all';
import { copyOfPortfolio, newPortfolio, type Portfolio } from '../../core/company/project-portfolio';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { readPortfolios, usePortfolios, writePortfolios } from '../../state/company-settings';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { TreeCell } from '../../ui/controls/tree-cell';
import { createStore } from '../../ui/create-store';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import { useCurrentRecord } from '../../ui/use-current-record';
import { PortfolioDetails } from './portfolio-details';
import './portfolios.css';
import { useListedProjects } from '../stored-projects/use-listed-projects';

/** What Cut or Copy has taken. It outlives the dialog. */
const portfolioClipboard = createStore(() => ({ portfolio: null as Portfolio | null }));

/** Stands over the portfolios, which are those of everybody. */
const heading = 'heading';
/**
 * The heading is a plain string among the portfolios, so cells and handlers have to compare with
 * it before they read a field of the row.
 */
type Row = Portfolio | typeof heading;

const columns: GridColumn<Row>[] = [
  {
    head: 'Portfolio Name',
    cell: (row) =>
      row === heading ? (
        '⊟ Global Portfolios'
      ) : (
        <TreeCell depth={1}>
          <BriefcaseBusiness size={13} aria-hidden /> {row.name}
        </TreeCell>
      ),
  },
  { head: 'Projects', width: 90, align: 'right', cell: (row) => row !== heading && row.projectIds.length },
];

/** Maintains the sets of projects that windows can be limited to. */
export function PortfoliosDialog() {
  const portfolios = usePortfolios();
  const [stored] = useListedProjects();
  const { current: chosen, unnamed, select, selectNew } = useCurrentRecord(() => readPortfolios().at(0)?.id ?? null);
  const taken = portfolioClipboard.useValue(({ portfolio }) => portfolio);
  // Undefined when nothing is chosen or the chosen portfolio has gone from the list. The buttons
  // that need one are then disabled, and a hint replaces the details.
  const current = portfolios.find(({ id }) => id === chosen);

  const add = (portfolio: Portfolio) => {
    write((list) => [...list, portfolio]);
    selectNew(portfolio.id);
  };
  // Filters by ID, so a portfolio that has already gone from the list does no harm.
  const remove = ({ id }: Portfolio) => {
    write((list) => list.filter((portfolio) => portfolio.id !== id));
    select(null);
  };
  const askToRemove = async (portfolio: Portfolio) => {
    const question = `Delete portfolio ${portfolio.name}? Its projects stay in the database.`;
    if (await askBeforeLoss(question)) remove(portfolio);
  };
  // Holds the portfolio as it is now. A later change of its name or description makes a new object
  // and does not reach what was taken.
  const copy = (portfolio: Portfolio) => portfolioClipboard.setState({ portfolio });
  // Asks nothing, unlike Delete, because the portfolio can still be pasted. There is one slot,
  // though: the next Cut or Copy replaces what is in it.
  const cut = (portfolio: Portfolio) => {
    copy(portfolio);
    remove(portfolio);
  };

  // Gives a button both its disabled state and its click, so that the two cannot disagree on
  // whether a portfolio is selected. The result of act is discarded, as askToRemove returns a
  // promise that nobody awaits here.
  const ofCurrent = (act: (portfolio: Portfolio) => unknown) => ({
    disabled: !current,
    onClick: () => current && void act(current),
  });
  // Paste is disabled while nothing is taken, which is what its non-null assertion relies on.
  // Pasting does not empty the clipboard, so the same portfolio can be added several times.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" onClick={() => add(newPortfolio())} />
      <SideButton label="Delete" {...ofCurrent(askToRemove)} />
      <SideButton label="Cut" kind="cut" {...ofCurrent(cut)} />
      <SideButton label="Copy" {...ofCurrent(copy)} />
      <SideButton label="Paste" disabled={!taken} onClick={() => add(copyOfPortfolio(taken!))} />
    </>
  );
  // The heading row is there even without portfolios, so the hint for an empty list stands below
  // the grid. Keying the details by ID mounts them afresh for another portfolio, so that no state
  // of the former one carries over.
  return (
    <P6DialogFrame title="Project Portfolios" width={720} help="portfolios" foot={foot}>
      <div>
        <DisplayListHead>Portfolios</DisplayListHead>
        <Grid
          label="Portfolios"
          columns={columns}
          rows={[heading, ...portfolios]}
          keyOf={(row) => (row === heading ? '' : row.id)}
          isHeading={(row) => row === heading}
          isSelected={(row) => row !== heading && row.id === current?.id}
          onSelect={(row) => row !== heading && select(row.id)}
          isList
          isLong
          height={190}
        />
      </div>
      {current ? (
        <PortfolioDetails
          key={current.id}
          portfolio={current}
          isNew={current.id === unnamed}
          stored={stored}
          onChange={(change) => write((list) => changedById(list, current.id, change))}
        />
      ) : (
        <p className="muted no-portfolio">
          {portfolios.length > 0
            ? 'Select a portfolio to see its projects.'
            : noneYet('portfolios', 'Press Add for the first one, and tick its projects.')}
        </p>
      )}
    </P6DialogFrame>
  );
}

/** A change applies to the list as it is at that moment, so that what colleagues have done meanwhile stays. */
function write(change: (portfolios: Portfolio[]) => Portfolio[]): void {
  // Callers do not wait for the writing; keepForAll receives the promise together with the text
  // for a failure.
  void keepForAll(writePortfolios(change), 'The portfolios have not reached the team');
}
