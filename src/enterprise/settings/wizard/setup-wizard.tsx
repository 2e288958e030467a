/*
 * Leads through the layout, the storage and a closing step, one at a time. `SetupWizard` holds the
 * step and what was chosen, since each step is unmounted when the next one is drawn. The storage
 * step can go back to the layout, but the closing step has no way back. The chosen layout reaches
 * the configuration only in `finish`, which also marks the application as configured and then
 * calls `onDone`.
 */
import { CircleCheck } from 'lucide-react';
import { useState } from 'react';
import type { LayoutMode } from '../../../state/app-config';
import { configStore } from '../../../state/config-store';
import type { SettingsTab } from '../../../state/overlay-store';
import { layoutModes } from '../../../state/terms';
import { ToolButton } from '../../../ui/controls/tool-button';
import { LayoutCards } from '../layout-cards';
import { LayoutSketch } from '../layout-sketch';
import { StorageStep, useStorageChoice } from './storage-step';
import { WizardPage, type WizardStep } from './wizard-page';

interface SetupWizardProps {
  /** Hears at which tab the settings are to be opened, if at any. */
  onDone: (settingsTab: SettingsTab | null) => void;
}

/** The first start: a layout and a place for projects are chosen. The only way out is to finish. */
export function SetupWizard({ onDone }: SetupWizardProps) {
  const [step, setStep] = useState<WizardStep>('mode');
  // The store is read once, on the first render; later picks stay in this state until the end.
  const [mode, setMode] = useState(() => configStore.getState().config.mode);
  // A hook has to run on every render, so it is called before the switch, whichever step is shown.
  const storage = useStorageChoice();
  // There is no default: a step added to `stepNames` needs a case here too.
  switch (step) {
    case 'mode':
      return <ModeStep mode={mode} onChoose={setMode} onNext={() => setStep('storage')} />;
    case 'storage':
      return <StorageStep choice={storage} onBack={() => setStep('mode')} onNext={() => setStep('done')} />;
    case 'done':
      return <DoneStep mode={mode} onDone={onDone} />;
  }
}

interface ModeStepProps {
  mode: LayoutMode;
  onChoose: (mode: LayoutMode) => void;
  onNext: () => void;
}

/**
 * A card reports its layout at once, and "Next" only moves on. It is never disabled, because
 * `mode` has a value from the start.
 */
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
          Pick the layout that feels familiar. The engine and your data are the same in all three, and you can switch
          any time in Settings.
        </p>
      </hgroup>
      <LayoutCards chosen={mode} onChoose={onChoose} withPoints />
    </WizardPage>
  );
}

function DoneStep({ mode, onDone }: SetupWizardProps & { mode: LayoutMode }) {
  // Read from the store and not passed down, because the storage step may have changed the
  // connection just before.
  const { label, caps } = configStore.useValue(({ backend }) => backend);
  // All buttons of this step end here: 'p6' and 'email' name the settings tab to open, null opens
  // none.
  const finish = (settingsTab: SettingsTab | null) => {
    // Written before `onDone`, so that whoever hears of the end finds the layout already stored.
    configStore.getState().update({ configured: true, mode });
    onDone(settingsTab);
  };
  // What the backend can do decides the extra buttons: with `caps.email` but no `caps.p6` there
  // are "Set up email…" and "Start".
  const buttons = (
    <>
      {caps.p6 && <ToolButton label="Connect to P6…" onClick={() => finish('p6')} />}
      {caps.email && <ToolButton label="Set up email…" onClick={() => finish('email')} />}
      <button type="button" className="tb primary" data-default data-autofocus onClick={() => finish(null)}>
        Start
      </button>
    </>
  );
  return (
    <WizardPage step="done" buttons={buttons}>
      <div className="wizard-ready">
        <LayoutSketch mode={mode} />
        <h2>
          <CircleCheck className="good" size={24} aria-hidden />
          Ready
        </h2>
        <p>
          {layoutModes[mode].title} · {label}
        </p>
        <p className="muted">
          {caps.p6
            ? 'You can connect to Primavera P6 (EPPM or a P6 Professional database) and set up email for scheduled reports now, or later from Settings.'
            : 'P6 connections and emailed reports need the desktop app or a Vantrel Server. Everything else works here.'}
        </p>
      </div>
    </WizardPage>
  );
}
