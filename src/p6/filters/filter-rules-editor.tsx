/*
 * Edits a list of filter rules, one to a grid row, without keeping them: every edit passes a new
 * array to the caller, who has to give it back as a prop. The column that a rule names decides
 * which operators, which unit and which kind of value control its row gets. Each rule is also
 * tested against that column and the data date, and one that fails keeps its place and shows a
 * warning with its consequence. Rules are told apart by their position in the list.
 */
import { TriangleAlert } from 'lucide-react';
import { parseDateText } from '../../basics/dates';
import { changedAt } from '../../basics/lists';
import { timeToDateInput } from '../../basics/time';
import type { ColumnDef } from '../../core/fields/column';
import { operatorsOf, ruleOn, unitOf } from '../../core/fields/filter-drafts';
import { type FilterRule, filterOperatorLabels, isReadableRule, takesValue } from '../../core/fields/filters';
import { ColumnSelect, useColumns } from '../../panes/column-select';
import { fieldsNamedBy } from '../../panes/field-columns';
import { projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { DateInput, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

interface FilterRulesEditorProps {
  rules: readonly FilterRule[];
  onChange: (rules: FilterRule[]) => void;
  /** The place of the rule that the buttons of the dialog act on. */
  marked?: number | null;
  /**
   * Optional like the mark itself: without them no row is shown as selected and selecting one does
   * nothing.
   */
  onMark?: (place: number) => void;
  /** What comes of a rule that cannot be applied. Absent: it hides nothing. */
  fault?: string;
  /** Stands in the place of the rules while there are none. */
  empty?: string;
  /** In pixels. Absent: it grows with the rules. */
  height?: number;
}

/** The rules of a filter, one to a row. Those that cannot be applied as they stand carry a warning. */
export function FilterRulesEditor({
  rules,
  onChange,
  marked,
  onMark,
  fault = 'every activity passes this rule',
  empty = noneYet('rules', 'Press Add for the first one.'),
  height,
}: FilterRulesEditorProps) {
  const catalogue = useColumns(rules.map(({ field }) => field));
  // Rules that are written without a project may count from the data date of any.
  const dataDate = projectStore.useValue(({ schedule }) => (schedule ? schedule.dataDate : 0));
  // Undefined for a field that is not in the catalogue. The value control then falls back to plain
  // text, and the warning says that the column is missing.
  const columnOf = (field: string) => catalogue.find(({ id }) => id === field);
  const isReadable = (rule: FilterRule) => isReadableRule(rule, columnOf(rule.field), dataDate);

  const columns: GridColumn<FilterRule>[] = [
    field({ head: 'Parameter' }, ColumnSelect, (rule, place) => ({
      value: rule.field,
      // The rule is built anew for the chosen column instead of having its field patched, since
      // the choice of operators and the kind of value depend on the column.
      onChange: (id) => onChange(rules.with(place, ruleOn(id, columnOf(id)))),
    })),
    field({ head: 'Operator', scale: 'Is' }, Select<FilterRule['op']>, (rule, place) => ({
      value: rule.op,
      options: operatorsOf(rule, columnOf(rule.field)).map((op) => [op, filterOperatorLabels[op]] as const),
      // Only the operator is passed as changed. The value box disappears for an operator that
      // takes no value.
      onChange: (op) => onChange(changedAt(rules, place, { op })),
    })),
    {
      head: 'Value',
      width: 240,
      // The key mounts a new value control when the parameter changes, so nothing half typed for
      // the old column carries over. The warning stands outside the test for a value, so a rule
      // that takes none can still show it.
      cell: (rule, place) => (
        <div className="inline">
          {takesValue(rule.op) && (
            <RuleValue
              key={rule.field}
              title={`Value ${place + 1}`}
              column={columnOf(rule.field)}
              value={rule.value ?? ''}
              unit={unitOf(rule, columnOf(rule.field))}
              isReadable={isReadable(rule)}
              onChange={(value) => onChange(changedAt(rules, place, { value }))}
            />
          )}
          {!isReadable(rule) && <RuleWarning rule={rule} column={columnOf(rule.field)} fault={fault} />}
        </div>
      ),
    },
  ];

  // Removing a row goes by its place, and toSpliced copies, so the caller's array stays untouched.
  return (
    <Grid
      label="Rules"
      columns={columns}
      rows={rules}
      isSelected={(_, place) => place === marked}
      onSelect={(_, place) => onMark?.(place)}
      onRemove={(_, place) => onChange(rules.toSpliced(place, 1))}
      empty={empty}
      height={height}
    />
  );
}

/**
 * Stands below the component that uses it, which works because the component first runs after the
 * whole module has loaded.
 */
const field = fieldsNamedBy<FilterRule>();

interface RuleValueProps {
  title: string;
  column: ColumnDef | undefined;
  value: string;
  unit: string | null;
  isReadable: boolean;
  onChange: (value: string) => void;
}

/**
 * The rest gathers title, value and onChange, which the select and the text box take as they are;
 * the other three props are not meant for those controls. Within this function it hides the
 * module's own field helper.
 */
function RuleValue({ column, isReadable, unit, ...field }: RuleValueProps) {
  const { title, value, onChange } = field;
  if (column?.type === 'enum') {
    // The leading empty option allows a rule without a value, and the set drops repeats: options
    // of 'Low', '' and 'High' come out as '', 'Low', 'High'.
    const options = [...new Set(['', ...(column.options ?? [])])];
    return <Select {...field} options={options.map((option) => [option, option])} />;
  }
  if (column?.type === 'date') {
    // Text that is not a plain date gives null and leaves the date box empty, so it is shown
    // beside the box instead. It stays in the rule until a chosen date overwrites it.
    const day = parseDateText(value);
    return (
      <>
        <DateInput title={title} value={day} onChange={(chosen) => onChange(timeToDateInput(chosen))} />
        {day === null && value !== '' && (
          <span title={`The rule keeps "${value}" until a date is chosen. DD is the data date.`}>{value}</span>
        )}
      </>
    );
  }
  // An empty box is not marked invalid, since nothing wrong has been typed yet; the warning icon
  // may still stand beside it.
  return (
    <>
      <TextInput {...field} placeholder={unit ?? undefined} aria-invalid={value !== '' && !isReadable} />
      {unit && <small className="muted">{unit}</small>}
    </>
  );
}

interface RuleWarningProps {
  rule: FilterRule;
  column: ColumnDef | undefined;
  fault: string;
}

/**
 * A missing column outranks any fault of the value, because no value could mend it. The icon is
 * muted only when the column exists and the value is still empty; an unreadable value or a missing
 * column makes it 'bad'.
 */
function RuleWarning({ rule, column, fault }: RuleWarningProps) {
  const valueFault = rule.value ? 'The value cannot be read' : 'There is no value yet';
  // With a known column, no value and the default consequence this reads "There is no value yet,
  // so every activity passes this rule."
  const text = `${column ? valueFault : 'This project has no such column'}, so ${fault}.`;
  return (
    <TriangleAlert size={15} className={rule.value || !column ? 'bad' : 'muted'} role="img" aria-label={text}>
      <title>{text}</title>
    </TriangleAlert>
  );
}
