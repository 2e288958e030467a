import type { ReactNode } from 'react';
import type { Command } from '../../commands/command';
import type { MenuLine } from '../../panes/command-menu';
import type { Choice } from '../../ui/controls/choices';
import type { PictureName } from './pictures';

/* What a ribbon consists of. All that its buttons do is said by commands; here they get their faces and places. */

export interface RibbonGroup {
  label: string;
  items: readonly RibbonItem[];
}

export type RibbonItem = RibbonButton | RibbonMenu | RibbonCheck | RibbonList | RibbonBlock | RibbonPart;

/** A large icon over its label, a small one beside it, a small one alone, or a share of progress. */
type RibbonSize = 'big' | 'small' | 'icon' | 'percent';

/** What an icon stands for, which gives it its colour. */
type RibbonTone = 'plan' | 'go' | 'note' | 'stop' | 'plain';

/** Words that follow the selection are a function. */
type RibbonLabel = string | (() => string);

interface RibbonFace {
  size: RibbonSize;
  label: RibbonLabel;
  tone?: RibbonTone;
  /** Of a large button, in place of the icon. */
  picture?: PictureName;
}

export interface RibbonButton extends RibbonFace {
  kind: 'button';
  command: Command;
}

/** A button that drops down a menu, whose lines are made when it opens. */
export interface RibbonMenu extends RibbonFace {
  kind: 'menu';
  command: Partial<Pick<Command, 'icon' | 'enabled' | 'checked'>>;
  lines: () => readonly MenuLine[];
}

/** A switch with a box to tick. */
export interface RibbonCheck {
  kind: 'check';
  command: Command;
}

export type ListOptions = readonly (Choice<string> | OptionGroup)[];

interface OptionGroup {
  group: string;
  options: readonly Choice<string>[];
}

/** One of several values, under a caption. */
export interface RibbonList {
  kind: 'list';
  caption: string;
  /** Its name, where the caption does not say enough. */
  name?: string;
  enabled?: NonNullable<Command['enabled']>;
  value: () => string;
  /** The same list until it changes. */
  options: () => ListOptions;
  /** Stands only in the closed list, for an option that opens a dialog and can so be chosen again. */
  standIn?: Choice<string>;
  choose: (value: string) => void;
}

/** Items beside each other, or one below the other. */
interface RibbonBlock {
  kind: 'row' | 'column';
  items: readonly RibbonItem[];
}

/** A control that other screens have too. */
interface RibbonPart {
  kind: 'part';
  content: ReactNode;
}

export function big(label: string, picture: PictureName, command: Command): RibbonButton {
  return { kind: 'button', size: 'big', label, picture, command };
}

export function small(label: RibbonLabel, command: Command, tone: RibbonTone = 'plain'): RibbonButton {
  return { kind: 'button', size: 'small', label, tone, command };
}

export function icon(label: string, command: Command, tone: RibbonTone = 'plain'): RibbonButton {
  return { kind: 'button', size: 'icon', label, tone, command };
}

export function bigMenu(
  label: string,
  picture: PictureName,
  command: Omit<RibbonMenu['command'], 'icon'>,
  lines: RibbonMenu['lines'],
): RibbonMenu {
  return { kind: 'menu', size: 'big', label, picture, command, lines };
}

export function menu(
  label: string,
  command: RibbonMenu['command'],
  lines: RibbonMenu['lines'],
  tone: RibbonTone = 'plain',
): RibbonMenu {
  return { kind: 'menu', size: 'small', label, tone, command, lines };
}

export function check(command: Command): RibbonCheck {
  return { kind: 'check', command };
}

export function column(...items: RibbonItem[]): RibbonBlock {
  return { kind: 'column', items };
}

export function row(...items: RibbonItem[]): RibbonBlock {
  return { kind: 'row', items };
}
