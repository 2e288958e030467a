import { CircleAlert, CircleCheck } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { classNames } from '../class-names';
import { createStore } from '../create-store';
import { controlsIn, keepFocusIn } from '../focus';
import { isUppermost, useLayer } from '../layers';
import { swallowSecondClick } from '../second-click';
import { grownWithText } from '../text-size';
import './dialog.css';

interface DialogProps {
  /** The name by which assistive technology announces it. */
  title: string;
  /** In pixels, as far as the window has room. It grows with a text size above the standard one. */
  width: number;
  /**
   * Called on Escape and on a press on the backdrop; the owner decides. Without it, neither does anything. Once a dialog
   * with a default button has been used, the backdrop leaves it open: a press beside it must not cost what was typed.
   */
  onClose?: () => void;
  /** Escape closes it only where it cannot be meant for a field, or to take back what has just been chosen. */
  sparesFields?: boolean;
  className?: string;
  backdropClassName?: string;
  /** Finds what gets the focus first, instead of the first control; without any, the box has it. Always the same function. */
  firstFocus?: (box: HTMLElement) => HTMLElement | undefined;
  /** The keys of the layout go on working outside its fields. */
  sharesKeys?: boolean;
  /** A message stays until the next one, instead of the next input. */
  keepsMessage?: boolean;
  children: ReactNode;
}

/** Whether a sentence tells of what has gone wrong or of what has been done. */
export type DialogTone = 'error' | 'done';

interface DialogMessage {
  text: string;
  tone: DialogTone;
}

interface OpenDialog {
  box: HTMLElement;
  showMessage: (message: DialogMessage) => void;
}

/** The dialogs on the screen, the uppermost last. */
export const dialogStore = createStore(() => ({ open: [] as readonly OpenDialog[] }));

/** Whether a dialog is on the screen, in which something may have been typed. */
export function hasOpenDialog(): boolean {
  return dialogStore.getState().open.length > 0;
}

/**
 * A box over a backdrop that holds the focus until it closes. The control marked `data-autofocus` gets it first, else
 * the first one of the part marked `data-dialog-body` that is no tab. Enter in a field presses the button marked
 * `data-default`.
 */
export function Dialog(props: DialogProps) {
  const { title, width, onClose, sparesFields, className, backdropClassName, firstFocus, children } = props;
  const { sharesKeys, keepsMessage } = props;
  const box = useRef<HTMLDivElement>(null);
  const [message, showMessage] = useState<DialogMessage | null>(null);
  const clearMessage = () => keepsMessage || showMessage(null);
  const isUsed = useRef(false);
  useLayer(box, firstFocus ?? firstControl);
  useLayoutEffect(() => {
    const field = document.activeElement;
    // What stands there is a proposal, or a name to be changed: the next key replaces it.
    if (field instanceof HTMLInputElement && box.current!.contains(field)) field.select();
  }, []);
  useLayoutEffect(() => {
    const dialog = { box: box.current!, showMessage };
    dialogStore.setState(({ open }) => ({ open: [...open, dialog] }));
    return () => {
      dialogStore.setState(({ open }) => ({ open: open.filter((other) => other !== dialog) }));
      swallowSecondClick();
    };
  }, []);

  // Heard on the document: a button that has disabled or removed itself leaves the focus outside the box.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || event.isComposing || !isUppermost(box.current)) return;
    if (event.key === 'Tab') keepFocusIn(box.current!, event);
    else if (event.key === 'Enter') pressDefaultButton(box.current!, event);
    else if (event.key === 'Escape') {
      event.stopPropagation();
      // A key that is held a little too long must not close the page or the dialog beneath as well.
      const isForField = sparesFields && (event.target as Element).matches('input, select, textarea, [aria-pressed]');
      if (!event.repeat && !isForField) onClose?.();
    }
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape does for the keyboard what the backdrop does for the mouse
    <div
      className={classNames('help-backdrop', backdropClassName)}
      onMouseDown={(event) => {
        if (event.target !== event.currentTarget) return;
        // The press must not take the focus that the dialog gives back.
        event.preventDefault();
        const isWaiting = isUsed.current && box.current!.querySelector('[data-default]') !== null;
        // The second press of a double click on whatever opened the dialog is not meant for it.
        if (event.detail < 2 && !isWaiting) onClose?.();
      }}
    >
      <div
        ref={box}
        className={classNames('dialog', className)}
        role="dialog"
        aria-label={title}
        aria-modal
        data-shares-keys={sharesKeys || undefined}
        tabIndex={-1}
        style={{ width: grownWithText(width) }}
        // The last message goes before the field hears of the input, whose answer may be the next one. A check box is
        // answered on its click, which comes first.
        onClickCapture={({ target }) => {
          if ((target as Element).closest('button:not([role="tab"])')) isUsed.current = true;
          if (isTicked(target)) clearMessage();
        }}
        onInputCapture={({ target }) => {
          isUsed.current = true;
          if (!isTicked(target)) clearMessage();
        }}
      >
        {children}
        {message && <MessageLine {...message} />}
      </div>
    </div>
  );
}

/** Shows a sentence in the uppermost dialog, as a rule until the next input; false when no dialog is open. */
export function showInDialog(text: string, tone: DialogTone = 'error'): boolean {
  const dialog = dialogStore.getState().open.at(-1);
  dialog?.showMessage({ text, tone });
  return dialog !== undefined;
}

/** Whether every date in the uppermost dialog can be taken. If not, the dialog says why and leads to the field. */
export function checkDialogDates(): boolean {
  const dialog = dialogStore.getState().open.at(-1);
  const refusal = dialog && refusalOfDates(dialog.box);
  if (refusal) showInDialog(refusal);
  return !refusal;
}

/** Why the first date in a box cannot be taken that cannot, to which it leads; null when there is none. */
export function refusalOfDates(box: HTMLElement): string | null {
  const field = box.querySelector<HTMLInputElement>('input[data-refusal]');
  field?.focus();
  return field?.dataset.refusal ?? null;
}

function MessageLine({ text, tone }: DialogMessage) {
  const Icon = tone === 'error' ? CircleAlert : CircleCheck;
  return (
    <p className={`dialog-message ${tone}`} role={tone === 'error' ? 'alert' : 'status'}>
      <Icon size={15} aria-hidden />
      {text}
    </p>
  );
}

function isTicked(target: EventTarget): boolean {
  return target instanceof HTMLInputElement && ['checkbox', 'radio'].includes(target.type);
}

function firstControl(box: HTMLElement): HTMLElement | undefined {
  const body = box.querySelector('[data-dialog-body]');
  const controls = body ? controlsIn(body) : [];
  const first = controls.find((control) => !control.matches('[role="tab"], th'));
  // What is typed is to go into the field of a cell.
  const field = first?.matches('td')
    ? (first.querySelector<HTMLElement>(':is(input, select, textarea):enabled') ?? first)
    : first;
  return box.querySelector<HTMLElement>('[data-autofocus]') ?? field ?? controls[0];
}

function pressDefaultButton(box: HTMLElement, event: KeyboardEvent): void {
  const { target } = event;
  const isField =
    (target instanceof HTMLInputElement && !['color', 'file'].includes(target.type)) ||
    (target instanceof HTMLTextAreaElement && target.rows === 1);
  const hasNoAnswer = target instanceof Element && target.matches('[role="dialog"], [role="tab"], [data-dialog-body]');
  // A form within the dialog has its own answer to Enter.
  if (!((isField && !target.form) || hasNoAnswer) || !box.contains(target)) return;
  event.preventDefault();
  if (target.matches('[data-refusal]') && showInDialog(refusalOfDates(box)!)) return;
  // What stands in the field would not be what is taken; the browser says what is wrong with it.
  if (target instanceof HTMLInputElement && target.validity.badInput) {
    target.reportValidity();
    return;
  }
  // An Enter that is still held from opening the dialog must not confirm it unseen.
  if (!event.repeat) box.querySelector<HTMLElement>('[data-default]')?.click();
}
