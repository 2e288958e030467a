import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { classNames } from '../class-names';

interface TabStripProps<Id> {
  tabs: readonly (readonly [id: Id, label: string])[];
  /** Perhaps none of them. */
  current: Id;
  onChange: (id: Id) => void;
  className: string;
  /** The class of the current tab. */
  currentClassName: string;
  /** Enter on a tab does not confirm the dialog around it. */
  keepsEnter?: boolean;
}

/** A row of tabs. It is one stop for Tab; the arrows move along it. */
export function TabStrip<Id>(props: TabStripProps<Id>) {
  const { tabs, current, onChange, className, currentClassName, keepsEnter } = props;
  const stop = Math.max(
    tabs.findIndex(([id]) => id === current),
    0,
  );
  const onKeyDown = (event: KeyboardEvent, place: number) => {
    if (keepsEnter && event.key === 'Enter') event.stopPropagation();
    const next = { ArrowLeft: place + tabs.length - 1, ArrowRight: place + 1, Home: 0, End: tabs.length - 1 }[
      event.key
    ];
    if (next === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    (event.currentTarget.parentElement!.children[next % tabs.length] as HTMLElement).focus();
    onChange(tabs[next % tabs.length][0]);
  };
  return (
    <div className={classNames('tabs', className)} role="tablist">
      {tabs.map(([id, label], place) => (
        <button
          key={label}
          type="button"
          role="tab"
          className={id === current ? currentClassName : undefined}
          aria-selected={id === current}
          tabIndex={place === stop ? 0 : -1}
          onClick={() => onChange(id)}
          onKeyDown={(event) => onKeyDown(event, place)}
        >
          {label}
        </button>
      ))}
    </div>
  );
}

interface DetailTabsProps {
  tabs: readonly (readonly [label: string, content: ReactNode])[];
  /** For pages that take long to draw: the others wait until they are turned to. Each brings the same height. */
  drawsOnlyCurrent?: boolean;
}

/** The pages of a dialog. All take the room of the largest, so that the dialog stands still when they are turned. */
export function DetailTabs({ tabs, drawsOnlyCurrent }: DetailTabsProps) {
  const [chosen, setChosen] = useState(0);
  const current = Math.min(chosen, tabs.length - 1);
  return (
    <div>
      <TabStrip
        tabs={tabs.map(([label], place) => [place, label])}
        current={current}
        onChange={setChosen}
        className="p6-detail-tabs"
        currentClassName="on"
      />
      <div className="p6-detail-body">
        {tabs.map(([label, content], place) => (
          <div key={label} className="stack" role="tabpanel" aria-label={label} inert={place !== current}>
            {(place === current || !drawsOnlyCurrent) && content}
          </div>
        ))}
      </div>
    </div>
  );
}
