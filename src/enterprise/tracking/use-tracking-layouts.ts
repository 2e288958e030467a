import { useState } from 'react';
import {
  builtInTrackingLayouts,
  type TrackingLayout,
  withoutTrackingLayout,
  withTrackingLayout,
} from '../../core/company/tracking/tracking-layouts';
import { loadTrackingLayouts, saveTrackingLayouts } from './stored-layouts';

/** The layouts to choose from, and the one in use. */
export function useTrackingLayouts() {
  const [saved, setSaved] = useState(loadTrackingLayouts);
  const [layout, setLayout] = useState<TrackingLayout>(saved[0] ?? builtInTrackingLayouts[0]);
  const all = [...builtInTrackingLayouts, ...saved];

  /** Another window may have kept layouts since this one was opened. */
  const changeSaved = (change: (layouts: readonly TrackingLayout[]) => TrackingLayout[]) => {
    const next = change(loadTrackingLayouts());
    saveTrackingLayouts(next);
    setSaved(next);
  };
  return {
    layout,
    names: [...new Set([...all, layout].map(({ name }) => name))],
    isSaved: saved.some(({ name }) => name === layout.name),
    choose: (name: string) => setLayout(all.find((other) => other.name === name) ?? layout),
    /** Changes what is shown; it is kept only when asked for. */
    change: (fields: Partial<TrackingLayout>) => setLayout({ ...layout, ...fields }),
    saveAs: (name: string) => {
      const named = { ...layout, name };
      changeSaved((layouts) => withTrackingLayout(layouts, named));
      setLayout(named);
    },
    remove: () => {
      changeSaved((layouts) => withoutTrackingLayout(layouts, layout.name));
      setLayout(builtInTrackingLayouts[0]);
    },
  };
}
