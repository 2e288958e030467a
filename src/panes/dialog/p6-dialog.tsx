import type { ReactNode } from 'react';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { LayoutDialog } from './layout-dialog';
import './p6-dialog.css';
import { HelpSideButton, SideButton, SideButtonColumn, SideGap } from './side-buttons';

interface P6DialogProps {
  title: string;
  /** The side buttons, from the top. */
  side: ReactNode;
  /** Called by the title bar's button, Escape and the backdrop. Absent: the dialog closes. */
  onClose?: () => void;
  width: number;
  children: ReactNode;
}

/** A dialog of the P6 layout: a title bar, a body that scrolls, and a column of buttons at its side. */
export function P6Dialog({ title, side, onClose = closeP6Dialog, width, children }: P6DialogProps) {
  return (
    <LayoutDialog title={title} width={width} onClose={onClose} className="p6-dlg p6-dlg2">
      <div className="p6-dlg2-body">
        <div className="p6-dlg2-main p6-dlg-body" data-dialog-body>
          {children}
        </div>
        <SideButtonColumn>{side}</SideButtonColumn>
      </div>
    </LayoutDialog>
  );
}

interface P6DialogFrameProps extends Omit<P6DialogProps, 'side' | 'width'> {
  /** The side buttons above Help. Absent: Close. */
  foot?: ReactNode;
  /** The help topic, where it is not the title. */
  help?: string;
  wide?: boolean;
  /** Another width than the two usual ones. */
  width?: number;
}

/** The usual dialog, in one of two widths, whose last button is Help. */
export function P6DialogFrame({ foot, help, wide, width = wide ? 900 : 620, ...dialog }: P6DialogFrameProps) {
  const side = (
    <>
      {foot ?? <SideButton label="Close" primary onClick={dialog.onClose ?? closeP6Dialog} />}
      <SideGap />
      <HelpSideButton topic={help ?? dialog.title} />
    </>
  );
  return <P6Dialog {...dialog} width={width} side={side} />;
}
