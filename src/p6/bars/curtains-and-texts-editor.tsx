/*
 * Edits two lists in the layout, curtains and notes, through the same list control. A change hands
 * back a whole list, which replaces the old one in the layout store. Only the notes that `notesOf`
 * picks for the schedule are listed, but edits are made to the full list, so notes that are not
 * shown are kept.
 */
import { dayMs, wallClockNow } from '../../basics/time';
import { newCurtain, newNote, notesOf, pinnedTo } from '../../core/layouts/bar-additions';
import type { Curtain } from '../../core/layouts/layout';
import { findActivity } from '../../core/schedule/lookups';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { DateInput } from '../../ui/controls/fields';
import { AdditionList } from './addition-list';

/** The shaded ranges of days and the notes that lie over the chart. */
export function CurtainsAndTextsEditor() {
  const { setBars } = p6LayoutStore.getState();
  // A layout may have neither list yet; the first addition then starts from an empty one.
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
        columns={({ date, field, text }, change) => [
          date('From', 'start', 144),
          field({ head: 'To', width: 144 }, DateInput, (curtain) => ({
            value: curtain.finish - dayMs,
            'aria-invalid': endsTooEarly(curtain),
            // `finish` is the first moment after the curtain, while the field shows its last day.
            // A To of 10 May 00:00 is stored as 11 May 00:00, and the value above takes the day
            // off again. Clearing the field gives null and leaves the curtain unchanged.
            onChange: (last) => last !== null && change(curtain, { finish: last + dayMs }),
          })),
          text('Label', 'label', undefined, { placeholder: 'e.g. Shutdown' }),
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
        columns={({ date, text }, change) => [
          date('Date', 'date', 144),
          {
            head: 'Activity row',
            width: 200,
            // A note stores the id of its activity. The button pins the note anew to the selected
            // activity, and is disabled without a selection.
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
          text('Text', 'text'),
        ]}
      />
    </>
  );
}

/**
 * Equality counts as too early because `finish` is exclusive: a To one day before From makes the
 * two equal, while a curtain of a single day has a `finish` one day after its start.
 */
function endsTooEarly({ start, finish }: Curtain): boolean {
  return finish <= start;
}

function ActivityCode({ id }: { id: string | null }) {
  // The hook has to run before the early return, since React needs the same hooks on each render.
  const activities = projectStore.useValue(({ schedule }) => schedule?.activities);
  if (id === null) return <span className="muted">top</span>;
  // An id that is not found in the schedule, or no schedule at all, shows as a question mark.
  const activity = activities && findActivity(activities, id);
  return <span title={activity && `${activity.code} ${activity.name}`}>{activity?.code ?? '?'}</span>;
}
