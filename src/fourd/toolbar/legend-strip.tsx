import { useMemo } from 'react';
import { formatDay } from '../../basics/dates';
import { legendItems } from '../../core/model/playback/legend';
import { projectStore } from '../../state/project-store';
import { Swatch } from '../../ui/controls/swatch';
import { viewerStore } from '../viewport/viewer-store';
import { openPanels } from './open-panels';

/** The playback date, and what the colours in the view mean. The animation editor has its own date, and needs the room. */
export function LegendStrip() {
  const isWanted = projectStore.useValue(({ view3d, schedule }) => view3d.legend === true && schedule !== null);
  const hasRoom = openPanels.useValue((state) => !state.hasEditor);
  const hasView = viewerStore.useValue(({ viewer }) => viewer !== null);
  return isWanted && hasRoom && hasView && <Legend />;
}

function Legend() {
  const sim = projectStore.useValue((state) => state.sim);
  const profiles = projectStore.useValue((state) => state.profiles);
  const links = projectStore.useValue((state) => state.links);
  const schedule = projectStore.useValue((state) => state.schedule);
  const items = useMemo(() => legendItems(sim, profiles, links, schedule), [sim, profiles, links, schedule]);
  if (items.length === 0) return null;
  return (
    <section className="view-legend" aria-label="Legend">
      <PlaybackDay />
      <ul>
        {items.map(({ label, color }, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two profiles may have one name
          <li key={place}>
            <Swatch color={color} />
            {label}
          </li>
        ))}
      </ul>
    </section>
  );
}

/** While the sequence plays, only this is drawn anew, and only when another day begins. */
function PlaybackDay() {
  return <b>{projectStore.useValue(({ time }) => formatDay(time))}</b>;
}
