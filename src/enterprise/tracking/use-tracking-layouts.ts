import { useState } from 'react';
import {
  builtInTrackingLayouts,
  type TrackingLayout,
  trackingLayoutsOf,
  withoutTrackingLayout,
  withTrackingLayout,
} from '../../core/company/tracking/tracking-layouts';
import { kept } from '../../platform/kept';
import { createStore } from '../../ui/create-store';

/** The user's own, which all windows of the browser share. */
const keptLayouts = kept('vantrel.tracking.v1', trackingLayoutsOf, (saved) => savedLayouts.setState({ saved }));
const savedLayouts = createStore(() => ({ saved: keptLayouts.initial }));

/** The layouts to choose from, and the one in use. */
export function useTrackingLayouts() {
  const { saved } = savedLayouts.useValue((state) => state);
  const [layout, setLayout] = useState<TrackingLayout>(saved[0] ?? builtInTrackingLayouts[0]);
  const all = [...builtInTrackingLayouts, ...saved];
  return {
    layout,
    names: [...new Set([...all, layout].map(({ name }) => name))],
    isSaved: saved.some(({ name }) => name === layout.name),
    choose: (name: string) => setLayout(all.find((other) => other.name === name) ?? layout),
    /** Changes what is shown; it is kept only when asked for. */
    change: (fields: Partial<TrackingLayout>) => setLayout({ ...layout, ...fields }),
    /** Tells whether the browser has kept it. */
    saveAs: (name: string) => {
      const named = { ...layout, name };
      setLayout(named);
      return keptLayouts.change((layouts) => withTrackingLayout(layouts, named));
    },
    remove: () => {
      keptLayouts.change((layouts) => withoutTrackingLayout(layouts, layout.name));
      setLayout(builtInTrackingLayouts[0]);
    },
  };
}
