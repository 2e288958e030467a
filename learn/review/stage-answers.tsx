/*
 * Chooses the controls for a stage by its `type` and turns what the learner enters into a
 * judgement. The controls keep the unfinished answer in their own state and pass it through a
 * judging function when it is submitted. The judgement then comes back from the parent as a prop,
 * and decides what is locked and marked. Kinds that lock on a wrong answer rely on the parent to
 * mount them again, which empties their state.
 */
import { useState } from 'react';
import { NumberInput } from '../../src/ui/controls/fields';
import type { ReviewStage } from '../content/records';
import { ChoiceAnswer } from '../pieces/choice-answer';
import { Markup, plainText } from '../pieces/markup';
import { NumberAnswer } from '../pieces/number-answer';
import { letter, OptionButton } from '../pieces/option-button';
import { SequenceBuilder } from '../sequence/sequence-builder';
import {
  type Judgement,
  judgeChoices,
  judgeNumber,
  judgeNumbers,
  judgeSelection,
  type StageOf,
  toggled,
} from './judging';

/**
 * `StageAnswers` takes a stage of any kind; the components below name the one kind whose fields
 * they use.
 */
interface AnswersProps<Stage = ReviewStage> {
  stage: Stage;
  /** What came of the latest answer. */
  judgement: Judgement | null;
  onAnswer: (judgement: Judgement) => void;
}

/** The controls by which a stage is answered, as its kind has them. */
export function StageAnswers({ stage, judgement, onAnswer }: AnswersProps) {
  // The stage is passed separately, because only within its case is it narrowed to the kind that
  // the component accepts.
  const rest = { judgement, onAnswer };
  switch (stage.type) {
    case 'mcq':
      // Every click is an answer and gives true or false, never a text. Wrong options are
      // remembered inside, so another try needs no new controls.
      return <ChoiceAnswer opts={stage.opts} a={stage.a} isOver={judgement === true} onAnswer={onAnswer} />;
    case 'calc':
      return (
        <NumberAnswer
          label="Answer"
          unit={stage.unit}
          disabled={judgement === true}
          onSubmit={(answer) => onAnswer(judgeNumber(stage, answer))}
        />
      );
    case 'calcs':
      return <Numbers stage={stage} {...rest} />;
    case 'mcqs':
      return <Choices stage={stage} {...rest} />;
    case 'multi':
      return <Selection stage={stage} {...rest} />;
    case 'order':
      // `onAnswer` is handed over directly, with no judging function between, so what the builder
      // submits must already be a judgement.
      return <SequenceBuilder items={stage.items} onSubmit={onAnswer} />;
  }
}

/** Whether the controls of a stage are locked once an answer is judged, so that another try needs new ones. */
export function isLockedByAnswer({ type }: ReviewStage): boolean {
  // Has to agree with `isOver` in `Choices` and `Selection`, which lock on true and false alike.
  // If one of their kinds were left out here, a wrong answer would leave the stage locked with no
  // way on.
  return type === 'multi' || type === 'mcqs' || type === 'order';
}

function Numbers({ stage, judgement, onAnswer }: AnswersProps<StageOf<'calcs'>>) {
  // One entry for each part, in the same order, because the judging compares them by place. Null
  // is an empty box, which differs from an entered 0.
  const [answers, setAnswers] = useState<(number | null)[]>(() => stage.parts.map(() => null));
  // Only a right answer locks the boxes. After a wrong one the numbers stay, to be corrected.
  const isOver = judgement === true;
  return (
    <>
      <div className="numin boxes">
        {stage.parts.map(({ l }, place) => (
          // biome-ignore lint/a11y/noLabelWithoutControl: the number input is one
          <label key={l}>
            <Markup text={l} />
            <NumberInput
              title={plainText(l)}
              step="any"
              value={answers[place]}
              onChange={(answer) => setAnswers(answers.with(place, answer))}
              onClear={() => setAnswers(answers.with(place, null))}
              disabled={isOver}
            />
          </label>
        ))}
      </div>
      <button type="button" className="btn" disabled={isOver} onClick={() => onAnswer(judgeNumbers(stage, answers))}>
        Submit all
      </button>
    </>
  );
}

function Choices({ stage, judgement, onAnswer }: AnswersProps<StageOf<'mcqs'>>) {
  // Holds the place of the chosen option for each part. Null means none yet, since 0 is the first
  // option.
  const [chosen, setChosen] = useState<(number | null)[]>(() => stage.parts.map(() => null));
  // A text only asks for what is missing, so it leaves the options open and unmarked.
  const isOver = typeof judgement === 'boolean';
  return (
    <>
      {stage.parts.map(({ q, opts, a }, part) => (
        <fieldset className="part" key={q}>
          <legend>
            <Markup text={q} />
          </legend>
          {opts.map((text, place) => (
            <OptionButton
              key={text}
              mark={letter(place)}
              text={text}
              isPicked={place === chosen[part]}
              judged={isOver ? markOf(place === a, place === chosen[part]) : undefined}
              disabled={isOver}
              onClick={() => setChosen(chosen.with(part, place))}
            />
          ))}
        </fieldset>
      ))}
      <button type="button" className="btn" disabled={isOver} onClick={() => onAnswer(judgeChoices(stage, chosen))}>
        Submit all
      </button>
    </>
  );
}

function Selection({ stage, judgement, onAnswer }: AnswersProps<StageOf<'multi'>>) {
  const { opts, pick, a } = stage;
  // Places in the order of the clicks. `toggled` keeps them from exceeding `pick`, so the submit
  // button can only meet too few or just enough.
  const [selected, setSelected] = useState<number[]>([]);
  const isOver = typeof judgement === 'boolean';
  return (
    <>
      <p className="muted sm">
        Select exactly {pick}. {selected.length} selected.
      </p>
      <div className="ticked">
        {opts.map((text, place) => {
          const isPicked = selected.includes(place);
          return (
            <OptionButton
              key={text}
              mark={isPicked ? '☑' : '☐'}
              text={text}
              isPicked={isPicked}
              judged={isOver ? markOf(a.includes(place), isPicked) : undefined}
              disabled={isOver}
              onClick={() => setSelected(toggled(stage, selected, place))}
            />
          );
        })}
      </div>
      <button type="button" className="btn" disabled={isOver} onClick={() => onAnswer(judgeSelection(stage, selected))}>
        Submit selection
      </button>
    </>
  );
}

/** Of a judged question, all right options are marked, and the wrong ones that were picked. */
function markOf(isRight: boolean, isPicked: boolean): 'right' | 'wrong' | undefined {
  // Being right is tested first, so a right option that was overlooked is marked too. With 0 and 2
  // right and 0 and 1 picked, 0 and 2 become right, 1 wrong, and 3 stays unmarked.
  return isRight ? 'right' : isPicked ? 'wrong' : undefined;
}
