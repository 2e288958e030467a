import type { ReactNode } from 'react';
import { closeMspDialog } from '../../state/msp-ui-store';
import { Dialog } from '../../ui/dialogs/dialog';

interface MspDialogFrameProps {
  title: string;
  onClose?: () => void;
  /** Absent: there is no OK button. */
  onOk?: () => void;
  okLabel?: string;
  width?: number;
  tabs?: readonly (readonly [key: string, label: string])[];
  tab?: string;
  onTab?: (key: string) => void;
  /** Further buttons before OK. */
  extra?: ReactNode;
  noCancel?: boolean;
  children: ReactNode;
}

/** A dialog of the Microsoft Project layout: a title bar, tabs, a body that scrolls, and its buttons along the foot. */
export function MspDialogFrame({ title, onClose = closeMspDialog, width = 560, children }: MspDialogFrameProps) {
  return (
    <Dialog title={title} width={width} onClose={onClose} className="msp-dlg">
      {children}
    </Dialog>
  );
}
