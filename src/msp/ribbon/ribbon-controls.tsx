import { Check } from 'lucide-react';
import { type CSSProperties, type MouseEvent, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { runCommand } from '../../commands/command';
import { menuItems } from '../../panes/command-menu';
import { useAsItStands, useCommandState } from '../../panes/use-command-state';
import { classNames } from '../../ui/class-names';
import { contextMenuStore } from '../../ui/menus/context-menu';
import type { MenuItem } from '../../ui/menus/menu-list';
import { focusSheet } from '../frame/focus-sheet';
import { Picture } from './pictures';
import type { ListOptions, RibbonButton, RibbonCheck, RibbonItem, RibbonList, RibbonMenu } from './ribbon-items';

export function RibbonControl({ item }: { item: RibbonItem }): ReactNode {
  switch (item.kind) {
    case 'button':
      return <CommandFace item={item} />;
    case 'menu':
      return <MenuFace item={item} />;
    case 'check':
      return <CheckFace item={item} />;
    case 'list':
      return <ListFace item={item} />;
    case 'part':
      return item.content;
    default:
      return (
        <div className={`rb-${item.kind}`}>
          {item.items.map((part, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the places are fixed
            <RibbonControl key={place} item={part} />
          ))}
        </div>
      );
  }
}

/** Pressed by a key too, it leaves the next keys to the task sheet: the name of a new row is typed at once. */
function CommandFace({ item }: { item: RibbonButton }) {
  const { command } = item;
  const run = ({ currentTarget, detail }: MouseEvent<HTMLElement>) => {
    focusSheet();
    flushSync(() => void runCommand(command));
    // A view without a sheet has no use for them.
    if (detail === 0 && document.activeElement === document.body) currentTarget.focus();
  };
  return <Face item={item} keys={command.keys?.[0]} onClick={run} />;
}

function MenuFace({ item }: { item: RibbonMenu }) {
  const [shown, setShown] = useState<readonly MenuItem[]>();
  const isOpen = contextMenuStore.useValue(({ at, items }) => at !== null && items === shown);
  const toggle = ({ currentTarget, detail }: MouseEvent) => {
    const { show, hide } = contextMenuStore.getState();
    if (isOpen) return hide();
    const { left, bottom } = currentTarget.getBoundingClientRect();
    const items = menuItems(item.lines());
    setShown(items);
    show(left, bottom + 1, items, detail === 0);
  };
  return <Face item={item} isOpen={isOpen} onClick={toggle} />;
}

interface FaceProps {
  item: RibbonButton | RibbonMenu;
  keys?: string | undefined;
  /** For a button with a menu. */
  isOpen?: boolean;
  onClick: (event: MouseEvent<HTMLElement>) => void;
}

function Face({ item: { size, label: labelOf, tone, picture, command }, keys, isOpen, onClick }: FaceProps) {
  const { isOffered, isEnabled, isOn: isCommandOn } = useCommandState(command);
  // At rest, a button tells nothing about what is selected elsewhere.
  const isOn = isCommandOn && isEnabled;
  const label = useAsItStands(() => (typeof labelOf === 'string' ? labelOf : labelOf()));
  const hasMenu = isOpen !== undefined;
  const title = size === 'percent' ? `${label} Complete` : label;
  if (!isOffered) return null;
  return (
    <button
      type="button"
      className={classNames(`rb rb-${size}`, tone && `tone-${tone}`, isOn && 'active')}
      title={keys ? `${title} (${inWords(keys)})` : title}
      aria-label={size === 'icon' || size === 'percent' ? title : undefined}
      style={size === 'percent' ? ({ '--share': label } as CSSProperties) : undefined}
      aria-disabled={!isEnabled}
      aria-pressed={hasMenu ? undefined : isOn}
      aria-haspopup={hasMenu ? 'menu' : undefined}
      aria-expanded={isOpen}
      onClick={isEnabled ? onClick : undefined}
    >
      {picture && <Picture name={picture} />}
      {tone && command.icon && <command.icon aria-hidden />}
      {size !== 'icon' && <Label text={hasMenu ? `${label} ▾` : label} />}
    </button>
  );
}

/** A label that fills two lines as evenly as its words allow, where it stands under a picture. */
function Label({ text }: { text: string }) {
  const [first, second] = twoLines(text);
  return (
    <span>
      <span className="rb-line">{first}</span>
      {second && ' '}
      {second && <span className="rb-line">{second}</span>}
    </span>
  );
}

function twoLines(text: string): [first: string, second: string] {
  // The sign of a menu stays with the word before it.
  const spaces = [...text.matchAll(/ (?!▾)/g)].map(({ index }) => index);
  if (spaces.length === 0) return [text, ''];
  const lengthOfLonger = (space: number) => Math.max(space, text.length - space);
  const space = spaces.reduce((best, next) => (lengthOfLonger(next) < lengthOfLonger(best) ? next : best));
  return [text.slice(0, space), text.slice(space + 1)];
}

/** Keys as a tooltip tells them, where an arrow might be taken for a sign to type. */
function inWords(keys: string): string {
  return keys.replace('←', 'Left').replace('→', 'Right');
}

/** A button, not a native box: like all of the ribbon, it leaves the focus with the work. */
function CheckFace({ item: { command } }: { item: RibbonCheck }) {
  const { isEnabled, isOn } = useCommandState(command);
  return (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <button
      type="button"
      role="checkbox"
      className="rb rb-check"
      aria-checked={isOn}
      aria-disabled={!isEnabled}
      onClick={() => void runCommand(command)}
    >
      <span className="rb-box painted" aria-hidden>
        {isOn && <Check strokeWidth={4} />}
      </span>
      {command.label}
    </button>
  );
}

function ListFace({ item }: { item: RibbonList }) {
  const { isEnabled } = useCommandState(item);
  const value = useAsItStands(item.value);
  const options = useAsItStands(item.options);
  return (
    <label className="rb-list">
      <span>{item.caption}</span>
      <select
        aria-label={item.name ?? item.caption.replace(':', '')}
        disabled={!isEnabled}
        value={value}
        onChange={({ target }) => item.choose(target.value)}
      >
        <Options options={options} />
        {item.standIn && (
          <option hidden value={item.standIn[0]}>
            {item.standIn[1]}
          </option>
        )}
      </select>
    </label>
  );
}

function Options({ options }: { options: ListOptions }) {
  return options.map((option) =>
    'group' in option ? (
      <optgroup key={option.group} label={option.group}>
        <Options options={option.options} />
      </optgroup>
    ) : (
      <option key={option[0]} value={option[0]}>
        {option[1]}
      </option>
    ),
  );
}
