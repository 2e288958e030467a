import { CircleCheck } from 'lucide-react';
import { useState } from 'react';
import type { LayoutMode } from '../../../state/app-config';
import { configStore } from '../../../state/config-store';
import { layoutModes } from '../../../state/terms';
import { LayoutCards } from '../layout-cards';
import { LayoutSketch } from '../layout-sketch';
import { StorageStep, useStorageChoice } from './storage-step';
import { WizardPage, type WizardStep } from './wizard-page';

/** The first start: a layout and a place for projects are chosen. The only way out is to finish. */
export function SetupWizard() {
  const [step, setStep] = useState<WizardStep>('mode');
  const [mode, setMode] = useState(() => configStore.getState().config.mode);
  const storage = useStorageChoice();
  switch (step) {
    case 'mode':
      return <ModeStep mode={mode} onChoose={setMode} onNext={() => setStep('storage')} />;
    case 'storage':
      return <StorageStep choice={storage} onBack={() => setStep('mode')} onNext={() => setStep('done')} />;
    case 'done':
      return <DoneStep mode={mode} />;
  }
}

interface ModeStepProps {
  mode: LayoutMode;
  onChoose: (mode: LayoutMode) => void;
  onNext: () => void;
}

function ModeStep({ mode, onChoose, onNext }: ModeStepProps) {
  const next = (
    <button type="button" className="tb primary" data-default onClick={onNext}>
      Next
    </button>
  );
  return (
    <WizardPage step="mode" buttons={next}>
      <hgroup>
        <h2>How do you like to work?</h2>
        <p className="muted">
          Pick the layout that feels familiar. The engine and your data are the same in all of them, and you can switch
          any time in Settings.
        </p>
      </hgroup>
      <LayoutCards chosen={mode} onChoose={onChoose} withPoints />
    </WizardPage>
  );
}

function DoneStep({ mode }: { mode: LayoutMode }) {
  const place = configStore.useValue(({ backend }) => backend.label);
  const finish = () => configStore.getState().update({ configured: true, mode });
  const start = (
    <button type="button" className="tb primary" data-default onClick={finish}>
      Start
    </button>
  );
  return (
    <WizardPage step="done" buttons={start}>
      <div className="wizard-ready">
        <LayoutSketch mode={mode} />
        <h2>
          <CircleCheck className="good" size={24} aria-hidden />
          Ready
        </h2>
        <p>
          {layoutModes[mode].title} · {place}
        </p>
        <p className="muted">You can change both later from Settings.</p>
      </div>
    </WizardPage>
  );
}
