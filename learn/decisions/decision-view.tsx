/*
 * Shows a decision scenario and, once an option has been chosen, its assessment and the outcomes
 * of the others. The choice lives in the saved course state and not in the component: a click
 * saves it through `recordChoice`, and the value read back from the save locks the buttons and
 * opens the result. A scenario decided earlier therefore opens with its result in place.
 */
import { useState } from 'react';
import { classNames } from '../../src/ui/class-names';
import type { DecisionScenario, Grade } from '../content/decisions';
import { Callout } from '../pieces/callout';
import { showOnArrival } from '../pieces/focus';
import { Markup } from '../pieces/markup';
import { letter, OptionButton } from '../pieces/option-button';
import { Verdict } from '../pieces/verdict';
import { go, save, say, useSave } from '../state/course';
import { recordChoice } from './decision-choice';
import './decisions.css';

/** A situation with four ways to act, of which the learner chooses one for good. */
export function DecisionView({ scenario }: { scenario: DecisionScenario }) {
  const { lvl, title, opts } = scenario;
  const choice = useSave<number | undefined>(({ decisions }) => decisions[scenario.id]);
  // Keeps the value of the first render, because `useState` ignores its argument afterwards.
  // Comparing with it tells a choice made just now from one made on an earlier visit, and only the
  // former gets the `showOnArrival` ref.
  const [choiceAtOpening] = useState(choice);
  // Compared with undefined because the first option has place 0, which a plain truth test would
  // take for no choice.
  const isChosen = choice !== undefined;
  return (
    <>
      <header className="card">
        <span className={`pill l${lvl}`}>Decision Scenario</span>
        <h1>{title}</h1>
        <Callout kind="say" title="The situation">
          <p>
            <Markup text={scenario.scenario} />
          </p>
        </Callout>
        <p className="muted sm">
          More than one option can be defended. Your choice is judged by the quality of its reasoning, not against one
          right answer.
        </p>
      </header>
      <div className="card choices">
        {opts.map(({ t, v }, place) => (
          <OptionButton
            key={t}
            mark={letter(place)}
            text={t}
            isPicked={isChosen ? place === choice : undefined}
            disabled={isChosen}
            onClick={() => {
              // Works on the state handed in by `save`, and `recordChoice` returns that state
              // unchanged if a choice is already there.
              save((S) => recordChoice(S, scenario, place));
              say(`Assessed as ${v}.`);
            }}
          >
            {isChosen && <span className={classNames('pill', v === 'strong' && 'done')}>{v}</span>}
          </OptionButton>
        ))}
        {isChosen && (
          <>
            <div className="consequence" ref={choiceAtOpening === undefined ? showOnArrival : undefined} tabIndex={-1}>
              <Verdict
                kind={verdicts[opts[choice].v]}
                lead={`You chose ${letter(choice)} — assessed as ${opts[choice].v}.`}
              >
                <p>
                  <Markup text={opts[choice].o} />
                </p>
              </Verdict>
            </div>
            <Callout kind="def" title="What the other options would have produced">
              {opts.map(
                ({ t, v, o }, place) =>
                  place !== choice && (
                    <p key={t}>
                      <b>
                        {letter(place)} ({v})
                      </b>{' '}
                      — <Markup text={o} />
                    </p>
                  ),
              )}
            </Callout>
          </>
        )}
      </div>
      <div className="card">
        <button type="button" className="btn gh" onClick={() => go('home')}>
          Back to the skill tree
        </button>
      </div>
    </>
  );
}

/**
 * Typed by `Grade`, so a new grade does not compile until it has a verdict here.
 */
const verdicts: Record<Grade, 'ok' | 'hint' | 'no'> = { strong: 'ok', defensible: 'hint', weak: 'no' };
