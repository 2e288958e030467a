import {
  ArrowDown,
  ArrowLeft,
  ArrowRight,
  ArrowUp,
  Ban,
  Check,
  CheckCheck,
  ChevronLeft,
  ChevronRight,
  CircleHelp,
  ClipboardPaste,
  Copy,
  type LucideIcon,
  Pencil,
  Play,
  Plus,
  RotateCcw,
  Scissors,
  Trash2,
  X,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { isDisplayWindow } from '../../platform/address';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { sendWindowEvent } from '../../state/window-events';
import { classNames } from '../../ui/class-names';
import { IconButton } from '../../ui/controls/icon-button';
import { Answers } from '../../ui/dialogs/answers';

const sideButtonIcons = {
  ok: Check,
  close: X,
  cancel: Ban,
  apply: CheckCheck,
  add: Plus,
  delete: Trash2,
  cut: Scissors,
  copy: Copy,
  paste: ClipboardPaste,
  modify: Pencil,
  default: RotateCcw,
  help: CircleHelp,
  next: ChevronRight,
  back: ChevronLeft,
  run: Play,
} satisfies Record<string, LucideIcon>;

type SideButtonKind = keyof typeof sideButtonIcons;

const kindsByLabel: readonly [RegExp, SideButtonKind][] = [
  [/^ok\b/, 'ok'],
  [/^close/, 'close'],
  [/^cancel/, 'cancel'],
  [/^apply/, 'apply'],
  [/^(add|new|insert)/, 'add'],
  [/^(delete|remove|clear|unassign)/, 'delete'],
  [/^(default|reset|p6 defaults)/, 'default'],
  [/^(modify|edit|rename)/, 'modify'],
  [/^copy/, 'copy'],
  [/^paste/, 'paste'],
  [/^help/, 'help'],
  [/^next/, 'next'],
  [/^< back/, 'back'],
];

/** The icon that the first word of a label asks for. */
export function buttonIconKind(label: string): SideButtonKind {
  return kindsByLabel.find(([start]) => start.test(label.toLowerCase()))?.[1] ?? 'run';
}

interface SideButtonProps {
  label: string;
  onClick: () => void;
  /** Where the label does not tell it. */
  kind?: SideButtonKind;
  disabled?: boolean;
  /** Its tooltip, such as why it is disabled. */
  title?: string | undefined;
  /** The button that Enter presses. */
  primary?: boolean;
}

/** A button of the column at the side of a dialog. One that its own action has disabled keeps the focus. */
export function SideButton({
  label,
  onClick,
  kind = buttonIconKind(label),
  disabled,
  title,
  primary,
}: SideButtonProps) {
  const Icon = sideButtonIcons[kind];
  return (
    <button
      type="button"
      className={classNames('p6-side-btn', primary && 'primary-side')}
      title={title}
      data-default={primary}
      aria-disabled={disabled}
      tabIndex={disabled ? -1 : undefined}
      onClick={disabled ? undefined : onClick}
    >
      <Icon size={15} data-kind={kind} aria-hidden />
      <span>{label}</span>
    </button>
  );
}

interface SideAnswersProps extends Omit<SideButtonProps, 'primary'> {
  /** Further ways to answer. */
  others?: ReactNode;
  /** "Close" where each answer is one of several, and the dialog stays. */
  cancel?: 'Cancel' | 'Close';
  /** Absent: the dialog closes. */
  onCancel?: () => void;
}

/** The buttons that answer a dialog, the first of which Enter presses. */
export function SideAnswers(props: SideAnswersProps) {
  const { others, cancel = 'Cancel', onCancel = closeP6Dialog, ...ok } = props;
  return (
    <Answers
      ok={<SideButton {...ok} primary />}
      others={others}
      cancel={<SideButton label={cancel} onClick={onCancel} />}
    />
  );
}

/** The answers of a dialog that works on a copy: OK applies it and closes. */
export function ApplyAnswers({ onApply }: { onApply: () => void }) {
  const applyAndClose = () => {
    onApply();
    closeP6Dialog();
  };
  return (
    <Answers
      ok={<SideButton label="OK" onClick={applyAndClose} primary />}
      cancel={<SideButton label="Cancel" onClick={closeP6Dialog} />}
      apply={<SideButton label="Apply" onClick={onApply} />}
    />
  );
}

export function SideButtonColumn({ children }: { children: ReactNode }) {
  return <div className="p6-dlg2-side">{children}</div>;
}

/** Parts groups of side buttons. */
export function SideGap() {
  return <div className="p6-side-gap" />;
}

/** The help belongs to the main window, so a display window has no such button. */
export function HelpSideButton({ topic }: { topic: string }) {
  if (isDisplayWindow()) return null;
  return <SideButton label="Help" onClick={() => sendWindowEvent('vantrel:help', topic)} />;
}

type Moves = Partial<Record<'up' | 'left' | 'right' | 'down', (() => void) | undefined>>;

/** The buttons that move an entry of an ordered list; a move that is not given is disabled. */
export function SideArrows({ up, left, right, down }: Moves) {
  return (
    <div className="p6-side-arrows">
      <IconButton icon={ArrowUp} title="Move up" onClick={up} />
      <IconButton icon={ArrowLeft} title="Move left" onClick={left} />
      <IconButton icon={ArrowRight} title="Move right" onClick={right} />
      <IconButton icon={ArrowDown} title="Move down" onClick={down} />
    </div>
  );
}
