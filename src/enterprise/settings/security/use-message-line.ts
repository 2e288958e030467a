import { useState } from 'react';
import { messageOf } from '../../../basics/errors';
import type { Action, ActionState, Running } from '../../../ui/use-action';

/** One line for works that run side by side. It shows what was said last; a failure is one whatever its words. */
export interface MessageLine extends Pick<ActionState, 'message' | 'failed'> {
  show: (message: string, failed?: boolean) => void;
}

export function useMessageLine(): MessageLine {
  const [line, setLine] = useState({ message: '', failed: false });
  return { ...line, show: (message, failed = false) => setLine({ message, failed }) };
}

/** An action that speaks in a line which it shares with others. While it has nothing to say, the line stays as it is. */
export function speakingIn(line: MessageLine, action: Action): Pick<Action, 'busy' | 'run'> {
  const heard = async (work: (running: Running) => Promise<unknown>, { isLatest }: Running) => {
    const say = (message: string, failed?: boolean) => isLatest() && line.show(message, failed);
    try {
      const answer = await work({ isLatest, say });
      if (typeof answer === 'string') say(answer);
    } catch (error) {
      say(messageOf(error), true);
    }
  };
  return { busy: action.busy, run: (work) => action.run((running) => heard(work, running)) };
}
