import { CircleHelp } from 'lucide-react';
import type { ReactNode } from 'react';
import { LayoutDialog } from '../../panes/dialog/layout-dialog';
import { closeMspDialog } from '../../state/msp-ui-store';
import { sendWindowEvent } from '../../state/window-events';
import { IconButton } from '../../ui/controls/icon-button';
import { TabStrip } from '../../ui/controls/tabs';
import { ToolButton } from '../../ui/controls/tool-button';
import { Answers } from '../../ui/dialogs/answers';
import { checkDialogDates } from '../../ui/dialogs/dialog';
import { controlsIn } from '../../ui/focus';
import { grownWithText } from '../../ui/text-size';
import './msp-dialog.css';

interface MspDialogFrameProps<Tab extends string> {
  title: string;
  /** Called by the title bar, Cancel or Close, Escape and the backdrop. Absent: the dialog closes. */
  onClose?: () => void;
  /** Called by OK and by Enter once all dates can be read. Absent: there is no OK button. */
  onOk?: () => void;
  okLabel?: string;
  width?: number;
  tabs?: readonly (readonly [key: Tab, label: string])[];
  tab?: Tab;
  onTab?: (key: Tab) => void;
  /** Fields that belong to all pages, and stand above them. */
  head?: ReactNode;
  /** Further buttons before OK. */
  extra?: ReactNode;
  /** For a dialog that only shows something, whose OK is its one button. */
  noCancel?: boolean;
  /**
   * The keys of the layout rest, which else go on working outside of fields. For a dialog with nothing to type into, or
   * with a list of its own that Delete would seem to mean.
   */
  keepsKeys?: boolean;
  /** `FormRow`s and check boxes stand in two columns; all else takes the whole width. */
  children: ReactNode;
}

/** A dialog of the Microsoft Project layout: a title bar, tabs, a body that scrolls, and its buttons along the foot. */
export function MspDialogFrame<Tab extends string>(props: MspDialogFrameProps<Tab>) {
  const { title, onClose = closeMspDialog, onOk, okLabel = 'OK', width = 560, extra, noCancel, children } = props;
  const { tabs, tab, onTab, head, keepsKeys } = props;
  return (
    <LayoutDialog
      title={title}
      width={width}
      onClose={onClose}
      className="msp-dlg"
      firstFocus={firstField}
      sharesKeys={!keepsKeys}
      keepsMessage
    >
      {tabs && tab && onTab && (
        <TabStrip
          tabs={tabs}
          current={tab}
          onChange={onTab}
          className="msp-dlg-tabs"
          currentClassName="on"
          keepsEnter
        />
      )}
      {head && <div className="msp-dlg-fields msp-dlg-head">{head}</div>}
      <div
        className="msp-dlg-fields msp-dlg-body"
        data-dialog-body
        {...(tab && {
          role: 'tabpanel',
          'aria-label': tabs?.find(([key]) => key === tab)?.[1],
          // Turning the pages must not make the dialog jump.
          style: { minHeight: `min(${grownWithText(300)}, 100dvh - 300px)` },
        })}
      >
        {children}
      </div>
      <footer className="msp-dlg-foot">
        <IconButton icon={CircleHelp} title="Help" onClick={() => sendWindowEvent('vantrel:help', undefined)} />
        <span className="spacer" />
        {extra}
        <Answers
          ok={
            onOk && (
              <button type="button" className="tb primary" data-default onClick={() => checkDialogDates() && onOk()}>
                {okLabel}
              </button>
            )
          }
          cancel={!noCancel && <ToolButton label={onOk ? 'Cancel' : 'Close'} onClick={onClose} />}
        />
      </footer>
    </LayoutDialog>
  );
}

/**
 * Somebody who opens a form means to type, not to tick or to press the first button. Another field than the first is marked
 * `data-autofocus`.
 */
function firstField(box: HTMLElement): HTMLElement | undefined {
  const fields = controlsIn(box).filter((control) =>
    control.matches('select, textarea, input:not([type="checkbox"], [type="radio"])'),
  );
  return fields.find((field) => field.matches('[data-autofocus]')) ?? fields[0];
}
