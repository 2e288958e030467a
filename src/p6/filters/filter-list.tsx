/*
 * Draws the built-in and the custom filters as one flat grid under two headings that fold. It
 * keeps no state: what is applied, highlighted and folded comes in as props, and clicks go out
 * through callbacks, so nothing changes until the parent passes new values. The groups are first
 * flattened into rows of three kinds, and each cell then decides by the kind what to draw.
 */
import { Funnel } from 'lucide-react';
import { describeFilter } from '../../core/fields/filter-drafts';
import { type ActivityFilter, builtInFilters } from '../../core/fields/filters';
import { CheckBox } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';

type FilterGroup = 'Default' | 'User Defined';

/**
 * The kind lets TypeScript tell the rows apart. The hint has an id as well, because the grid's key
 * and highlight read the id of any row.
 */
type Row =
  | { kind: 'group'; id: FilterGroup }
  | { kind: 'filter'; id: string; filter: ActivityFilter }
  | { kind: 'hint'; id: 'hint' };

interface FilterListProps {
  customFilters: readonly ActivityFilter[];
  /**
   * The ids of the filters in force; several may be applied at once.
   */
  applied: readonly string[];
  onApplied: (id: string, isApplied: boolean) => void;
  /** The id of a filter or the name of a group. */
  highlighted: string | null;
  onHighlight: (id: string) => void;
  folded: Readonly<Record<FilterGroup, boolean>>;
  onFold: (group: FilterGroup, isFolded: boolean) => void;
  onOpen: (filter: ActivityFilter) => void;
}

/** The built-in filters and the user's own, each with the box that applies it. */
export function FilterList(props: FilterListProps) {
  const { customFilters, applied, onApplied, highlighted, onHighlight, folded, onFold, onOpen } = props;
  // A folded group gives its heading alone, even if it is empty; an open one without filters gets
  // the hint. Two filters in an open group make three rows.
  const groupRows = (group: FilterGroup, filters: readonly ActivityFilter[]): Row[] => {
    const heading: Row = { kind: 'group', id: group };
    if (folded[group]) return [heading];
    if (filters.length === 0) return [heading, { kind: 'hint', id: 'hint' }];
    return [heading, ...filters.map((filter): Row => ({ kind: 'filter', id: filter.id, filter }))];
  };

  const columns: GridColumn<Row>[] = [
    {
      head: 'Filter',
      cell: (row) => {
        if (row.kind === 'filter') return <FilterName filter={row.filter} />;
        if (row.kind === 'hint') {
          return (
            <span className="indented muted">
              {noneYet('filters', 'Press New..., or copy and paste a default one.')}
            </span>
          );
        }
        // Only group rows get this far, so the id is a group name and can index the fold state.
        // The callback receives the new state: clicking an open "Default" calls onFold('Default',
        // true).
        return (
          <button type="button" aria-expanded={!folded[row.id]} onClick={() => onFold(row.id, !folded[row.id])}>
            {folded[row.id] ? '⊞' : '⊟'} {row.id}
          </button>
        );
      },
    },
    {
      head: 'Select',
      width: 70,
      align: 'center',
      // For headings and the hint this is false, which React draws as nothing.
      cell: (row) =>
        row.kind === 'filter' && (
          <CheckBox
            isBare
            label={`Select ${row.filter.name}`}
            checked={applied.includes(row.id)}
            onChange={(isApplied) => onApplied(row.id, isApplied)}
          />
        ),
    },
  ];

  // The key joins kind and id, so a filter whose id equals a group name would not clash with that
  // heading. The highlight compares ids alone, and opening a row does something for filters only.
  return (
    <Grid
      label="Filters"
      isList
      columns={columns}
      rows={[...groupRows('Default', builtInFilters), ...groupRows('User Defined', customFilters)]}
      keyOf={({ kind, id }) => `${kind} ${id}`}
      isHeading={({ kind }) => kind === 'group'}
      isSelected={({ id }) => id === highlighted}
      onSelect={({ id }) => onHighlight(id)}
      onOpen={(row) => row.kind === 'filter' && onOpen(row.filter)}
      height={480}
    />
  );
}

/**
 * The hover text comes from describeFilter, so a filter can be told from others without being
 * opened.
 */
function FilterName({ filter }: { filter: ActivityFilter }) {
  return (
    <div className="inline indented" title={describeFilter(filter)}>
      <Funnel size={13} className="muted" aria-hidden />
      <span>{filter.name}</span>
    </div>
  );
}
