import { CircleAlert } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { messageOf } from '../basics/errors';
import type { AsyncSteps, Steps } from '../basics/steps';
import { withProgress } from '../basics/texts';
import { takingTurns } from '../basics/turns';
import { runInSteps } from './timing';

/** What a screen shows of the work that it has started. */
export interface ActionState {
  busy: boolean;
  message: string;
  /** The message is that of a failure, whatever its words. */
  failed: boolean;
}

/** What work can do while it runs. */
export interface Running {
  /** Shows how far it is. */
  say: (message: string) => void;
  /** False once later work has been started or the screen has gone; its answers then count no more. */
  isLatest: () => boolean;
}

export interface Action extends ActionState {
  /** Does some work. A text that it returns becomes the message, as does the sentence of its failure. */
  run: (work: (running: Running) => Promise<unknown>) => Promise<void>;
  /** Clears the message; work that is under way is heard no more. */
  forget: () => void;
}

/** Runs the work of one screen and keeps its message. Of several at once, only the latest is heard. */
export function useAction(): Action {
  const [state, setState] = useState<ActionState>({ busy: false, message: '', failed: false });
  const latest = useRef(0);
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const run: Action['run'] = async (work) => {
    const number = ++latest.current;
    const isLatest = () => isShown.current && latest.current === number;
    const show = (next: ActionState) => isLatest() && setState(next);
    const say = (message: string) => show({ busy: true, message, failed: false });
    say('');
    try {
      const result = await work({ say, isLatest });
      show({ busy: false, message: typeof result === 'string' ? result : '', failed: false });
    } catch (error) {
      show({ busy: false, message: messageOf(error), failed: true });
    }
  };
  return { ...state, run, forget: () => void run(async () => {}) };
}

/** The same for commands that change what is stored: each begins when the one before has ended. */
export function useActionInTurn(): Action {
  const action = useAction();
  const [inTurn] = useState(() => takingTurns());
  return { ...action, run: (work) => inTurn(() => action.run(work)) };
}

/** Does long work in steps, and says how far it is. */
export function showing<Result>(
  say: Running['say'],
  text: string,
  steps: Steps<Result> | AsyncSteps<Result>,
): Promise<Result> {
  return runInSteps(steps, (share) => say(withProgress(text, share)));
}

/** The line for an action's message, while it has one. */
export function ActionMessage({ action: { message, failed } }: { action: Pick<ActionState, 'message' | 'failed'> }) {
  const line = useRef<HTMLParagraphElement>(null);
  // At the end of a long form, a failure would pass unseen.
  useEffect(() => {
    if (failed) line.current?.scrollIntoView({ block: 'nearest' });
  }, [failed]);
  if (!message) return null;
  return (
    <p ref={line} className={`action-message ${failed ? 'bad' : 'muted'}`} role={failed ? 'alert' : 'status'}>
      {failed && <CircleAlert size={15} aria-hidden />}
      {message}
    </p>
  );
}
