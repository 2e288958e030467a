import { dayMs, type Time, wallClockNow } from '../../basics/time';
import { newCurtain, newNote, notesOf, pinnedTo } from '../../core/layouts/bar-additions';
import type { Curtain } from '../../core/layouts/layout';
import { findActivity } from '../../core/schedule/lookups';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { DateInput, TextInput } from '../../ui/controls/fields';
import type { GridColumn } from '../../ui/controls/grid';
import { AdditionList } from './addition-list';

/** The shaded ranges of days and the notes that lie over the chart. */
export function CurtainsAndTextsEditor() {
  const { setBars } = p6LayoutStore.getState();
  const { curtains = [], texts = [] } = p6LayoutStore.useValue(({ layout }) => layout.bars);
  const schedule = projectStore.useValue((state) => state.schedule);
  const selected = projectStore.useValue((state) => state.selectedActivity);
  return (
    <>
      <AdditionList
        label="Curtains"
        noun="curtain"
        hint="Shades a date range over the bar chart, e.g. a shutdown or Ramadan working hours."
        fault={curtains.some(endsTooEarly) ? 'A curtain whose To lies before its From is not drawn.' : undefined}
        items={curtains}
        make={() => newCurtain(schedule, wallClockNow())}
        onChange={(curtains) => setBars({ curtains })}
        columns={(change) => [
          dayColumn(
            'From',
            ({ start }) => start,
            (curtain, start) => change(curtain, { start }),
          ),
          dayColumn(
            'To',
            ({ finish }) => finish - dayMs,
            (curtain, last) => change(curtain, { finish: last + dayMs }),
            endsTooEarly,
          ),
          {
            head: 'Label',
            cell: (curtain) => (
              <TextInput
                title="Label"
                placeholder="e.g. Shutdown"
                value={curtain.label}
                onChange={(label) => change(curtain, { label })}
              />
            ),
          },
        ]}
      />
      <AdditionList
        label="Text attachments"
        noun="text"
        hint="Pins a note to a date, on the selected activity's row (or the top)."
        items={texts}
        listed={notesOf(schedule, texts)}
        make={() => newNote(schedule, selected, wallClockNow())}
        onChange={(texts) => setBars({ texts })}
        columns={(change) => [
          dayColumn(
            'Date',
            ({ date }) => date,
            (note, date) => change(note, { date }),
          ),
          {
            head: 'Activity row',
            width: 200,
            cell: (note) => (
              <div className="inline">
                <ActivityCode id={note.activityId} />
                <button
                  type="button"
                  className="link"
                  title="Attach to the selected activity"
                  disabled={selected === null}
                  onClick={() => change(note, pinnedTo(schedule, selected))}
                >
                  use selected
                </button>
              </div>
            ),
          },
          {
            head: 'Text',
            cell: (note) => <TextInput title="Text" value={note.text} onChange={(text) => change(note, { text })} />,
          },
        ]}
      />
    </>
  );
}

function endsTooEarly({ start, finish }: Curtain): boolean {
  return finish <= start;
}

/** A day that its record cannot be without: emptying the field changes nothing. */
function dayColumn<Item>(
  head: string,
  dayOf: (item: Item) => Time,
  setDay: (item: Item, day: Time) => void,
  isWrong?: (item: Item) => boolean,
): GridColumn<Item> {
  return {
    head,
    width: 144,
    cell: (item) => (
      <DateInput
        title={head}
        value={dayOf(item)}
        aria-invalid={isWrong?.(item)}
        onChange={(day) => day !== null && setDay(item, day)}
      />
    ),
  };
}

function ActivityCode({ id }: { id: string | null }) {
  const activities = projectStore.useValue(({ schedule }) => schedule?.activities);
  if (id === null) return <span className="muted">top</span>;
  const activity = activities && findActivity(activities, id);
  return <span title={activity && `${activity.code} ${activity.name}`}>{activity?.code ?? '?'}</span>;
}
