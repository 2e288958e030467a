import { type FormEvent, useLayoutEffect, useRef, useState } from 'react';
import { ToolButton } from '../controls/tool-button';
import { createStore } from '../create-store';
import { useLayer } from '../layers';
import { Answers } from './answers';

/** A question that waits for the user. The answer of a confirmation is its text or null, like that of a prompt. */
interface Question {
  number: number;
  text: string;
  /** The proposed answer; without one there is nothing to type. */
  proposal?: string;
  canCancel: boolean;
  /** With these, it is the no that is proposed. */
  choices?: Choices;
  /** With this, changes would be lost: what saves them, beside the buttons that drop them or leave all as it is. */
  save?: string;
  answer: (text: string | null) => void;
}

/** The names of two buttons. */
export interface Choices {
  no: string;
  yes: string;
}

const questionStore = createStore(() => ({ waiting: [] as readonly Question[] }));
let asked = 0;

function ask(details: Omit<Question, 'number' | 'answer'>): Promise<string | null> {
  return new Promise((resolve) => {
    const question: Question = {
      ...details,
      number: ++asked,
      answer: (text) => {
        questionStore.setState(({ waiting }) => ({ waiting: waiting.filter((other) => other !== question) }));
        resolve(text);
      },
    };
    questionStore.setState(({ waiting }) => ({ waiting: [...waiting, question] }));
  });
}

/** Asks for a text; null when the user cancels. */
export function askForText(text: string, proposal = ''): Promise<string | null> {
  return ask({ text, proposal, canCancel: true });
}

/** Asks for a yes or no. */
export async function askToConfirm(text: string): Promise<boolean> {
  return (await ask({ text, canCancel: true })) !== null;
}

/** Asks for a yes that destroys what no undo brings back. Both Enter and Escape say no. */
export async function askBeforeLoss(text: string, choices: Choices = { no: 'Cancel', yes: 'OK' }): Promise<boolean> {
  return (await ask({ text, canCancel: true, choices })) !== null;
}

const dropped = 'drop';

/** Asks what becomes of changes that would be lost, given the name of what saves them. Null when all is to stay as it is. */
export async function askToSave(text: string, save = 'Save'): Promise<'save' | 'drop' | null> {
  const answer = await ask({ text, canCancel: true, save });
  if (answer === null) return null;
  return answer === dropped ? 'drop' : 'save';
}

/** Shows a message until the user has seen it. */
export async function showMessage(text: string): Promise<void> {
  await ask({ text, canCancel: false });
}

/** Draws the questions, one at a time. Every window holds it once. */
export function Questions() {
  const question = questionStore.useValue(({ waiting }) => waiting.at(0));
  return question ? <QuestionDialog key={question.number} question={question} /> : null;
}

function QuestionDialog({ question }: { question: Question }) {
  const { text, proposal, canCancel, choices, save, answer } = question;
  const dialog = useRef<HTMLDialogElement>(null);
  const [typed, setTyped] = useState(proposal ?? '');
  // All else is inert under an open question, so it is closed before the focus is given back.
  useLayoutEffect(() => () => dialog.current?.close(), []);
  useLayer(dialog, showModally);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    answer(typed);
  };
  return (
    <dialog
      ref={dialog}
      className="question"
      aria-label={text.split('\n')[0]}
      // The page's own keys wait.
      onKeyDown={(event) => event.stopPropagation()}
      onCancel={(event) => {
        event.preventDefault();
        answer(null);
      }}
    >
      <form onSubmit={submit}>
        <p>{text}</p>
        {proposal !== undefined && (
          <input aria-label="Answer" value={typed} onChange={(event) => setTyped(event.target.value)} />
        )}
        <footer>
          <Answers
            ok={
              <button type="submit" className={choices ? 'tb framed' : 'tb primary'}>
                {choices?.yes ?? save ?? 'OK'}
              </button>
            }
            others={save && <ToolButton label="Don't Save" onClick={() => answer(dropped)} />}
            cancel={
              canCancel && (
                <button type="button" className={choices ? 'tb primary' : 'tb framed'} onClick={() => answer(null)}>
                  {choices?.no ?? 'Cancel'}
                </button>
              )
            }
          />
        </footer>
      </form>
    </dialog>
  );
}

/** Shows a question over all else; the result is what gets the focus. */
function showModally(dialog: HTMLElement): HTMLElement | null {
  (dialog as HTMLDialogElement).showModal();
  dialog.querySelector('input')?.select();
  return dialog.querySelector('input, .primary');
}
