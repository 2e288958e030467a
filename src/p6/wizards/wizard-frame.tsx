import type { ReactNode } from 'react';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton } from '../../panes/dialog/side-buttons';
import { classNames } from '../../ui/class-names';
import { useWizardPage } from '../../ui/dialogs/use-wizard-page';
import './wizard.css';

interface WizardFrameProps {
  title: string;
  pages: readonly (readonly [title: string, content: ReactNode])[];
  /** Called from any page, as what the planner does not look at has its proposal. */
  onFinish: () => void;
  canFinish?: boolean;
  /** Whether its lists have a column more than usual. */
  wide?: boolean;
}

/** A dialog that asks for one thing after the other. Its pages can be visited in any order. */
export function WizardFrame({ title, pages, onFinish, canFinish = true, wide = false }: WizardFrameProps) {
  const { place, page, turnTo } = useWizardPage();
  const [pageTitle, content] = pages[place];
  const isLast = place === pages.length - 1;
  const finish = { label: 'Finish', kind: 'ok', disabled: !canFinish, onClick: onFinish } as const;
  const next = { label: 'Next >', onClick: () => turnTo(place + 1) };
  const others = (
    <>
      <SideButton label="< Back" disabled={place === 0} onClick={() => turnTo(place - 1)} />
      {!isLast && <SideButton {...finish} />}
    </>
  );
  return (
    <P6DialogFrame
      title={title}
      width={wide ? 840 : 700}
      help="wizards"
      foot={<SideAnswers {...(isLast ? finish : next)} others={others} />}
    >
      <ol className="wizard-steps painted">
        {pages.map(([step], index) => (
          <li key={step} className={classNames(index < place && 'done')}>
            <button type="button" aria-current={index === place ? 'step' : undefined} onClick={() => turnTo(index)}>
              <span>{index < place ? '✓' : index + 1}</span> {step}
            </button>
          </li>
        ))}
      </ol>
      <section ref={page} className="wizard-page">
        <h3>{pageTitle}</h3>
        {content}
      </section>
    </P6DialogFrame>
  );
}
