/*
 * Shows the playback bar and runs the loop that moves the date. The project store is the shared
 * state: buttons, slider and speed choice write to it, and the readouts read the current time from
 * it themselves. The player itself subscribes to the span, the activity count and the playing
 * flag, but not to the time, so a frame does not redraw the whole bar. Without a span it shows
 * advice instead.
 */
import {
  ChevronFirst,
  ChevronLast,
  ChevronLeft,
  ChevronRight,
  ChevronsLeft,
  ChevronsRight,
  Pause,
  Play,
} from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { advancePlayback, goToEnd, playbackSpan, stepPlayback, togglePlaying } from '../../commands/playback';
import { projectStore } from '../../state/project-store';
import { useTerms } from '../../state/terms';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { IconButton } from '../../ui/controls/icon-button';
import { ToolButton } from '../../ui/controls/tool-button';
import { useFocusAfterMouse } from '../../ui/use-focus-after-mouse';
import { useFrameLoop } from '../../ui/use-frame-loop';
import { noDates } from '../no-dates';
import { ActiveCodes, ActiveCount, DateSlider, PlaybackDate } from './readouts';
import './player.css';

/** Days of the schedule for each second of playback. */
const timelineSpeeds = [1, 3, 7, 14, 30, 60];

/**
 * Built once on loading, as pairs of value and label. At 7 days for each second, a schedule of 70
 * days plays in about ten seconds.
 */
const speedChoices = timelineSpeeds.map((days): Choice<number> => [days, `${counted(days, 'day')}/s`]);

/** The bar that shows and moves the playback date. Whoever sets `playing`, it is this bar's loop that plays. */
export function TimelinePlayer() {
  const span = projectStore.useValue(playbackSpan);
  // Stays undefined without a schedule, which `adviceFor` tells apart from a schedule with 0
  // activities.
  const count = projectStore.useValue(({ schedule }) => schedule?.activities.length);
  const playing = projectStore.useValue((state) => state.playing);
  const focusAfterMouse = useFocusAfterMouse();
  // Has to stand above the early return: React needs the same hooks in the same order on each
  // render, also when the span appears or vanishes.
  useFrameLoop(playing, advancePlayback);
  if (!span) return <p className="timeline muted">{adviceFor(count)}</p>;
  return (
    <section className="timeline" aria-label="Timeline" data-live {...focusAfterMouse}>
      <div className="timeline-controls">
        <Transport playing={playing} />
        <DataDateButton />
        <Speed />
        <div className="timeline-now">
          <PlaybackDate />
          <ActiveCount />
        </div>
      </div>
      <DateSlider span={span} />
      <div className="timeline-ends muted">
        <span>{formatDay(span.start)}</span>
        <ActiveCodes />
        <span>{formatDay(span.finish)}</span>
      </div>
    </section>
  );
}

/**
 * Goes from the most basic lack to the last: no schedule, then no activities, then activities that
 * have no dates yet.
 */
function adviceFor(activities: number | undefined): string {
  if (activities === undefined) return 'Load a schedule to use the timeline.';
  return activities === 0 ? 'The timeline begins with the first task.' : noDates;
}

function Transport({ playing }: { playing: boolean }) {
  // Icon and label name what a press will do, not the present state, so Pause shows while playing.
  // The steps beside it count in days, with negative numbers going back.
  const Icon = playing ? Pause : Play;
  return (
    <div className="timeline-transport">
      <IconButton icon={ChevronFirst} title="Go to start" onClick={() => goToEnd('start')} />
      <IconButton icon={ChevronsLeft} title="Back 1 week" onClick={() => stepPlayback(-7)} />
      <IconButton icon={ChevronLeft} title="Back 1 day" onClick={() => stepPlayback(-1)} />
      <button type="button" className="tb primary" title="Play / pause (space)" onClick={togglePlaying}>
        <Icon size={13} fill="currentColor" aria-hidden />
        {playing ? 'Pause' : 'Play'}
      </button>
      <IconButton icon={ChevronRight} title="Forward 1 day" onClick={() => stepPlayback(1)} />
      <IconButton icon={ChevronsRight} title="Forward 1 week" onClick={() => stepPlayback(7)} />
      <IconButton icon={ChevronLast} title="Go to finish" onClick={() => goToEnd('finish')} />
    </div>
  );
}

function DataDateButton() {
  const term = useTerms().dataDate;
  // A missing schedule and a schedule without a data date both become null, and the button is then
  // left out.
  const dataDate = projectStore.useValue(({ schedule }) => schedule?.dataDate ?? null);
  if (dataDate === null) return null;
  // Passes the date on without limiting it to the span. `DateSlider` clamps what it shows, so a
  // data date outside the span puts its thumb at the nearer end.
  const jump = () => projectStore.getState().setTime(dataDate);
  return <ToolButton label={term} title={`Jump to ${term.toLowerCase()}`} onClick={jump} />;
}

function Speed() {
  // Read from the store, so the selection also follows a speed set elsewhere. The setter is handed
  // over detached from the state object and so must not rely on `this`.
  const speed = projectStore.useValue((state) => state.speed);
  return (
    <Field label="Speed" className="timeline-speed">
      <Select value={speed} options={speedChoices} onChange={projectStore.getState().setSpeed} />
    </Field>
  );
}
