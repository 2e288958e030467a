import { X } from 'lucide-react';
import type { ComponentProps } from 'react';
import { classNames } from '../../ui/class-names';
import { IconButton } from '../../ui/controls/icon-button';
import { Dialog } from '../../ui/dialogs/dialog';
import './layout-dialog.css';

interface LayoutDialogProps extends Omit<ComponentProps<typeof Dialog>, 'sparesFields' | 'backdropClassName'> {
  /** Called by the title bar's button, Escape and the backdrop. */
  onClose: () => void;
}

/** A dialog with a title bar. It opens in the middle and grows downwards. */
export function LayoutDialog({ title, onClose, className, children, ...dialog }: LayoutDialogProps) {
  return (
    <Dialog
      {...dialog}
      title={title}
      onClose={onClose}
      className={classNames('layout-dlg', className)}
      backdropClassName="layout-dlg-back"
    >
      <header ref={holdTopEdge} className="layout-dlg-title">
        <h2>{title}</h2>
        <IconButton icon={X} title="Close" onClick={onClose} />
      </header>
      {children}
    </Dialog>
  );
}

/** When the dialog grows, nothing moves away from the pointer. */
function holdTopEdge(title: HTMLElement | null): void {
  const box = title?.closest<HTMLElement>('.layout-dlg');
  if (!box) return;
  const space = Math.round((window.innerHeight - box.offsetHeight) / 2);
  box.parentElement?.style.setProperty('--space-above', `${space}px`);
}
