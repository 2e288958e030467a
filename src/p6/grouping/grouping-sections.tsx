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
import { SortOrderSelect } from '../../panes/sort-order-select';
import { AddButton } from '../../ui/controls/add-button';
import { CheckBox, type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import './grouping.css';

interface SectionProps {
  grouping: Grouping;
  depthOfWbs: number;
  onChange: (grouping: Grouping) => void;
}

const firstLevelChoices: readonly Choice<string>[] = [
  ['wbs', 'WBS'],
  ['none', '<None>'],
];
const lowerLevelChoices: readonly Choice<string>[] = [['', '<None>']];

/** What the bands are made by, level under level. */
export function GroupLevels({ grouping, depthOfWbs, onChange }: SectionProps) {
  const catalogue = useColumns();
  const { indent, wbsToLevel } = grouping.groupOptions;
  const depths = Array.from({ length: depthOfWbs + 1 }, (_, n): Choice<number> => [n, n === 0 ? 'All' : `${n}`]);
  const columns: GridColumn<string>[] = [
    {
      head: 'Group By',
      cell: (id, place) => (
        <Select
          title={`Group by level ${place + 1}`}
          value={id}
          options={[...(place === 0 ? firstLevelChoices : lowerLevelChoices), ...groupableColumns(catalogue, id)]}
          onChange={(chosen) => onChange(withLevel(grouping, place, chosen))}
        />
      ),
    },
    {
      head: 'Indent',
      width: 70,
      align: 'center',
      cell: (_, place) =>
        place === 0 && (
          <CheckBox
            isBare
            label="Indent bands"
            checked={indent}
            onChange={(indent) => onChange(withOptions(grouping, { indent }))}
          />
        ),
    },
    {
      head: 'To Level',
      width: 90,
      cell: (id, place) =>
        place === 0 &&
        id === 'wbs' && (
          <Select
            title="WBS to level"
            value={wbsToLevel}
            options={depths}
            onChange={(wbsToLevel) => onChange(withOptions(grouping, { wbsToLevel }))}
          />
        ),
    },
  ];
  return (
    <FieldGroup label="Group By">
      <Grid label="Group By" columns={columns} rows={levelRows(grouping)} />
    </FieldGroup>
  );
}

const fontSizes = [10, 11, 12, 13, 14, 15, 16, 18].map((size): Choice<number> => [size, `${size}`]);

/** The type and the colours of the bands at each depth. */
export function BandStyles({ grouping, depthOfWbs, onChange }: SectionProps) {
  const levels = bandLevels(grouping, depthOfWbs, useColumns());
  const setStyles = (bandStyles: GroupOptions['bandStyles']) => onChange(withOptions(grouping, { bandStyles }));
  const restyle = (depth: number, change: Partial<BandStyle>) =>
    setStyles(restyled(grouping.groupOptions.bandStyles, levels.length, depth, change));
  const colorColumn = (head: string, name: string, part: 'bg' | 'fg'): GridColumn<BandLevel> => ({
    head,
    width: 104,
    cell: ({ style }, depth) => (
      <TextInput
        type="color"
        title={`${name} level ${depth + 1}`}
        value={style[part]}
        onChange={(color) => restyle(depth, { [part]: color })}
      />
    ),
  });
  const columns: GridColumn<BandLevel>[] = [
    { head: 'Level', cell: ({ label }) => label },
    {
      head: 'Sample',
      width: 160,
      cell: ({ style: { bg, fg, size } }) => (
        <div className="band-sample painted" style={{ background: bg, color: fg, fontSize: size }}>
          {size} Aa
        </div>
      ),
    },
    {
      head: 'Size',
      width: 76,
      cell: ({ style }, depth) => (
        <Select
          title={`Font size level ${depth + 1}`}
          value={style.size}
          options={fontSizes}
          onChange={(size) => restyle(depth, { size })}
        />
      ),
    },
    colorColumn('Background', 'Background', 'bg'),
    colorColumn('Text', 'Text colour', 'fg'),
  ];
  return (
    <FieldGroup label="Font & Color">
      <div className="inline">
        <button type="button" className="tb framed" onClick={() => setStyles(p6BandStyles)}>
          P6 classic colours
        </button>
        <button type="button" className="tb framed" onClick={() => setStyles(null)}>
          Vantrel colours
        </button>
        {grouping.groupOptions.bandStyles === null && (
          <small className="muted">Until a style is changed, the table follows the Look in User Preferences.</small>
        )}
      </div>
      <Grid label="Font & Color" columns={columns} rows={levels} />
    </FieldGroup>
  );
}

/** The order of the activities within the lowest bands. */
export function SortLevels({ sort, onChange }: { sort: readonly SortKey[]; onChange: (sort: SortKey[]) => void }) {
  const columns: GridColumn<SortKey>[] = [
    {
      head: 'Field',
      cell: ({ field }, place) => (
        <ColumnSelect
          title={`Sort field ${place + 1}`}
          value={field}
          onChange={(field) => onChange(changedAt(sort, place, { field }))}
        />
      ),
    },
    {
      head: 'Order',
      width: 130,
      cell: ({ desc }, place) => (
        <SortOrderSelect
          title={`Sort order ${place + 1}`}
          desc={desc}
          onChange={(order) => onChange(changedAt(sort, place, order))}
        />
      ),
    },
  ];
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
