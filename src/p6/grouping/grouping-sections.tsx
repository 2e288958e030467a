/*
 * Draws the three editable grids of the grouping dialog: the levels that bands are made by, the
 * style of the bands at each depth, and the sort keys within them. No section holds state. Each
 * builds its columns from the values it is given, and an edit in a cell produces a new value that
 * goes up through onChange. In the first two that value is a complete grouping, in the sort grid a
 * complete list of keys. The row's place in its grid is what tells an edit which level, depth or
 * key it belongs to.
 */
import { changedAt } from '../../basics/lists';
import type { SortKey } from '../../core/layouts/activity-order';
import { p6BandStyles } from '../../core/layouts/band-styles';
import {
  type BandLevel,
  bandLevels,
  type Grouping,
  groupableColumns,
  levelRows,
  restyled,
  withLevel,
  withOptions,
} from '../../core/layouts/group-levels';
import type { BandStyle, GroupOptions } from '../../core/layouts/layout';
import { ColumnSelect, useColumns } from '../../panes/column-select';
import { CellText, fieldsNamedBy, TickBox } from '../../panes/field-columns';
import { SortOrderSelect } from '../../panes/sort-order-select';
import { AddButton } from '../../ui/controls/add-button';
import { type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { ToolButton } from '../../ui/controls/tool-button';
import './grouping.css';

/**
 * Shared by the two sections that edit the grouping as a whole. They derive rows from it and from
 * the depth of the WBS, so both values must belong to the same moment.
 */
interface SectionProps {
  grouping: Grouping;
  depthOfWbs: number;
  onChange: (grouping: Grouping) => void;
}

/**
 * Only the first row is given these; the rows below it get the shorter list, which does not name
 * WBS. The columns that can be grouped by follow in either case.
 */
const firstLevelChoices: readonly Choice<string>[] = [
  ['wbs', 'WBS'],
  ['none', '<None>'],
];
const lowerLevelChoices: readonly Choice<string>[] = [['', '<None>']];

const levelField = fieldsNamedBy<string>();

/** What the bands are made by, level under level. */
export function GroupLevels({ grouping, depthOfWbs, onChange }: SectionProps) {
  const catalogue = useColumns(levelRows(grouping));
  const { indent, wbsToLevel } = grouping.groupOptions;
  // One entry more than the WBS is deep, because 0 stands for all levels. A depth of 3 gives All,
  // 1, 2 and 3.
  const depths = Array.from({ length: depthOfWbs + 1 }, (_, n): Choice<number> => [n, n === 0 ? 'All' : `${n}`]);
  const columns = [
    levelField({ head: 'Group by level', scale: 'Group By' }, Select<string>, (id, place) => ({
      value: id,
      options: [...(place === 0 ? firstLevelChoices : lowerLevelChoices), ...groupableColumns(catalogue, id)],
      // The place decides which level is replaced: 0 is the top one, 1 the first below it.
      onChange: (chosen) => onChange(withLevel(grouping, place, chosen)),
    })),
    levelField(
      { head: 'Indent', width: 70, align: 'center' },
      TickBox,
      (_, place) =>
        place === 0 && {
          title: 'Indent bands',
          value: indent,
          // Indenting is one setting for all bands, so it is offered in the first row only; for
          // the other rows the function answers false instead of props.
          onChange: (indent) => onChange(withOptions(grouping, { indent })),
        },
    ),
    levelField(
      { head: 'To Level', width: 90 },
      Select<number>,
      (id, place) =>
        place === 0 &&
        id === 'wbs' && {
          title: 'WBS to level',
          value: wbsToLevel,
          options: depths,
          // Reached only from the first row, and only while that row groups by WBS, since the
          // limit has no meaning for another column.
          onChange: (wbsToLevel) => onChange(withOptions(grouping, { wbsToLevel })),
        },
    ),
  ];
  return (
    <FieldGroup label="Group By">
      <Grid label="Group By" columns={columns} rows={levelRows(grouping)} />
    </FieldGroup>
  );
}

/**
 * Pairs of value and label, such as 10 with '10'. These are the only sizes that the grid offers.
 */
const fontSizes = [10, 11, 12, 13, 14, 15, 16, 18].map((size): Choice<number> => [size, `${size}`]);

const styleField = fieldsNamedBy<BandLevel>();

/** The type and the colours of the bands at each depth. */
export function BandStyles({ grouping, depthOfWbs, onChange }: SectionProps) {
  // One row for each band level, so the index of a row is the depth that restyle receives.
  const levels = bandLevels(grouping, depthOfWbs, useColumns(levelRows(grouping)));
  const setStyles = (bandStyles: GroupOptions['bandStyles']) => onChange(withOptions(grouping, { bandStyles }));
  // Hands over the number of levels along with the stored styles, because those may still be null
  // when the first style is changed.
  const restyle = (depth: number, change: Partial<BandStyle>) =>
    setStyles(restyled(grouping.groupOptions.bandStyles, levels.length, depth, change));
  // Builds both colour columns. The part serves twice, to read the colour from the style and as
  // the key of the change, so 'bg' can never write to the text colour.
  const colorColumn = (head: string, scale: string, part: 'bg' | 'fg') =>
    styleField({ head, scale, width: 104 }, CellText, ({ style }, depth) => ({
      type: 'color',
      value: style[part],
      onChange: (color) => restyle(depth, { [part]: color }),
    }));
  const columns: GridColumn<BandLevel>[] = [
    { head: 'Level', cell: ({ label }) => label },
    {
      head: 'Sample',
      width: 160,
      // The sample is painted with the level's own colours and size, so it shows an edit before
      // the layout has it.
      cell: ({ style: { bg, fg, size } }) => (
        <div className="band-sample painted" style={{ background: bg, color: fg, fontSize: size }}>
          {size} Aa
        </div>
      ),
    },
    styleField({ head: 'Font size level', scale: 'Size', width: 76 }, Select<number>, ({ style }, depth) => ({
      value: style.size,
      options: fontSizes,
      // Passes the size alone; restyled receives it as a partial style for this depth.
      onChange: (size) => restyle(depth, { size }),
    })),
    colorColumn('Background level', 'Background', 'bg'),
    colorColumn('Text colour level', 'Text', 'fg'),
  ];
  return (
    <FieldGroup label="Font & Color">
      <div className="inline">
        <ToolButton label="P6 classic colours" onClick={() => setStyles(p6BandStyles)} />
        <ToolButton label="Vantrel colours" onClick={() => setStyles(null)} />
        {grouping.groupOptions.bandStyles === null && (
          <small className="muted">Until a style is changed, the table follows the Look in User Preferences.</small>
        )}
      </div>
      <Grid label="Font & Color" columns={columns} rows={levels} />
    </FieldGroup>
  );
}

const sortField = fieldsNamedBy<SortKey>();

/** The order of the activities within the lowest bands. */
export function SortLevels({ sort, onChange }: { sort: readonly SortKey[]; onChange: (sort: SortKey[]) => void }) {
  // Changes one key by its place, not by its field, so two keys with the same field stay apart.
  const change = (place: number, fields: Partial<SortKey>) => onChange(changedAt(sort, place, fields));
  const columns = [
    sortField({ head: 'Sort field', scale: 'Field' }, ColumnSelect, ({ field }, place) => ({
      value: field,
      onChange: (field) => change(place, { field }),
    })),
    sortField({ head: 'Sort order', scale: 'Order', width: 130 }, SortOrderSelect, ({ desc }, place) => ({
      desc,
      // The order select already answers with fields of a sort key, so its answer is passed on as
      // it is, whereas the chosen column above has to be wrapped.
      onChange: (order) => change(place, order),
    })),
  ];
  // Removing uses toSpliced, which leaves the given list untouched: taking place 1 from three keys
  // gives a new list of the first and the third. A new key sorts by 'code' and goes last, where it
  // only decides among activities that the earlier keys leave equal.
  return (
    <FieldGroup label="Sort">
      <Grid
        label="Sort"
        columns={columns}
        rows={sort}
        onRemove={(_, place) => onChange(sort.toSpliced(place, 1))}
        empty={noneYet('sort levels', 'Without one, activities follow their Activity ID.')}
      />
      <AddButton label="Add sort level" onClick={() => onChange([...sort, { field: 'code' }])} />
    </FieldGroup>
  );
}
