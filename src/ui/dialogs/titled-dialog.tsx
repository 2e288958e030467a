import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { classNames } from '../class-names';
import { IconButton } from '../controls/icon-button';
import { Dialog } from './dialog';

interface TitledDialogProps {
  title: string;
  /** A few muted words beside the heading. */
  subtitle?: string;
  width: number;
  onClose: () => void;
  sparesFields?: boolean;
  className?: string;
  children: ReactNode;
}

/** The look of dialogs that belong to no layout: a heading and a button that closes them. */
export function TitledDialog({ title, subtitle, className, children, ...dialog }: TitledDialogProps) {
  return (
    <Dialog title={title} className={classNames('titled-dialog', className)} {...dialog}>
      <header>
        <h2>{title}</h2>
        <span className="muted" title={subtitle}>
          {subtitle}
        </span>
        <IconButton icon={X} title="Close" onClick={dialog.onClose} />
      </header>
      {children}
    </Dialog>
  );
}
