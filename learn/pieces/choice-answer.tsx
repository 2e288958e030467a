import { useState } from 'react';
import { letter, OptionButton } from './option-button';

interface ChoiceAnswerProps {
  opts: string[];
  /** The place of the right option. */
  a: number;
  /** Nothing more can be chosen, and the right option is shown. */
  isOver: boolean;
  onAnswer: (isRight: boolean) => void;
}

/** Options of which one is right. A wrong one is marked when it is chosen, and cannot be chosen again. */
export function ChoiceAnswer({ opts, a, isOver, onAnswer }: ChoiceAnswerProps) {
  const [missed, setMissed] = useState<number[]>([]);
  return opts.map((text, place) => (
    <OptionButton
      key={text}
      mark={letter(place)}
      text={text}
      judged={missed.includes(place) ? 'wrong' : isOver && place === a ? 'right' : undefined}
      disabled={isOver}
      onClick={() => {
        if (missed.includes(place)) return;
        if (place !== a) setMissed([...missed, place]);
        onAnswer(place === a);
      }}
    />
  ));
}
