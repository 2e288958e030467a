/*
 * Draws one ribbon tab from its data as a horizontal toolbar, with a section for each group and a
 * RibbonControl for each item.
 */
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { focusSheet } from '../frame/focus-sheet';
import { ScrolledStrip } from '../frame/scrolled-strip';
import { RibbonControl } from './ribbon-controls';
import type { RibbonGroup } from './ribbon-items';
import type { RibbonTab } from './ribbon-tabs';
import './ribbon.css';

/** The groups of the selected tab. */
export function Ribbon({ tab: { label, groups } }: { tab: RibbonTab }) {
  // The key gives every tab a strip of its own, so nothing the strip holds, such as how far it is
  // scrolled, passes from one tab to the next.
  return (
    <ScrolledStrip key={label}>
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys */}
      <div className="msp-ribbon" aria-label={label} {...useToolbarKeys<HTMLDivElement>('horizontal', focusSheet)}>
        {groups.map((group) => (
          <Group key={group.label} group={group} />
        ))}
      </div>
    </ScrolledStrip>
  );
}

function Group({ group: { label, items } }: { group: RibbonGroup }) {
  // The section already has the label as its name, so the visible caption is hidden from assistive
  // technology, which would otherwise read it twice.
  return (
    <section className="rb-group" aria-label={label}>
      <div className="rb-items">
        {items.map((item, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the places are fixed
          <RibbonControl key={place} item={item} />
        ))}
      </div>
      <span className="rb-caption" aria-hidden>
        {label}
      </span>
    </section>
  );
}
