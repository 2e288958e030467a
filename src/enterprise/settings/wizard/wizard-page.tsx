import type { ReactNode } from 'react';
import { Logo } from '../../../panes/brand';
import { Dialog } from '../../../ui/dialogs/dialog';
import './wizard.css';

const stepNames = { mode: 'Layout', storage: 'Storage', done: 'Start' };

export type WizardStep = keyof typeof stepNames;

interface WizardPageProps {
  step: WizardStep;
  buttons: ReactNode;
  children: ReactNode;
}

/** One step. Each is a dialog of its own, so it starts with the focus and a double click on "Next" skips none. */
export function WizardPage({ step, buttons, children }: WizardPageProps) {
  return (
    <Dialog title="Set up Vantrel" width={900} className="wizard" backdropClassName="wizard-backdrop">
      <header>
        <Logo name="vantrel-lockup" alt="Vantrel 4D by Nemarin Labs" width={175} height={42} />
        <ol className="painted" aria-label="Steps">
          {Object.entries(stepNames).map(([id, name]) => (
            <li key={id} aria-current={id === step ? 'step' : undefined}>
              <span>{name}</span>
            </li>
          ))}
        </ol>
      </header>
      <div className="wizard-body">{children}</div>
      <footer>{buttons}</footer>
    </Dialog>
  );
}
