import type { ReactNode } from 'react';
import { ToolButton } from '../controls/tool-button';

interface AnswersProps {
  /** Carries out what was asked for. */
  ok?: ReactNode;
  /** Further ways to answer. */
  others?: ReactNode;
  /** Leaves all as it was. */
  cancel?: ReactNode;
  /** Carries it out and lets the dialog stay. */
  apply?: ReactNode;
}

/** The one order of the buttons that answer a dialog, a form or a question, in all layouts. */
export function Answers({ ok, others, cancel, apply }: AnswersProps) {
  return (
    <>
      {ok}
      {others}
      {cancel}
      {apply}
    </>
  );
}

interface AnswerButtonsProps {
  /** What the button is called that carries it out. */
  ok: string;
  /** Absent where the buttons stand in a form, which is submitted. */
  onOk?: () => void;
  isBusy?: boolean;
  onCancel: () => void;
  /** Further ways to answer. */
  children?: ReactNode;
}

/** The usual buttons below a dialog or a form. */
export function AnswerButtons({ ok, onOk, isBusy, onCancel, children }: AnswerButtonsProps) {
  return (
    <Answers
      ok={
        <button
          type={onOk ? 'button' : 'submit'}
          className="tb primary"
          data-default={onOk && true}
          aria-disabled={isBusy}
          onClick={onOk}
        >
          {ok}
        </button>
      }
      others={children}
      cancel={<ToolButton label="Cancel" onClick={onCancel} />}
    />
  );
}
