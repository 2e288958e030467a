/*
 * Lets the learner put shuffled items in order with the mouse, a finger or the arrow keys, and
 * judges the result once. The order is held in the outer component; the movable list only reports
 * a move from one place to another, and the new order comes back to it as a prop. Submitting swaps
 * that list for a fixed one and adds the outcome, both worked out from the same order and items.
 * There is no way back from there short of mounting the component anew.
 */
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { movedBy } from '../../src/basics/lists';
import { classNames } from '../../src/ui/class-names';
import { useDrag } from '../../src/ui/drag';
import { edgePull, scrollingMeanwhile } from '../../src/ui/edge-scroll';
import { showOnArrival } from '../pieces/focus';
import { Markup, plainText } from '../pieces/markup';
import { shuffled } from '../pieces/shuffled';
import { Verdict } from '../pieces/verdict';
import { say } from '../state/course';
import { countInPlace } from './sequence-results';
import './sequence.css';

interface SequenceBuilderProps {
  /** In their right order; all differ. */
  items: string[];
  onSubmit: (isPerfect: boolean) => void;
}

/** Items in disorder, to be put in order and then judged once. */
export function SequenceBuilder({ items, onSubmit }: SequenceBuilderProps) {
  // Given as a function, so the shuffle runs on mounting and not again at later renders.
  const [order, setOrder] = useState(() => shuffled(items));
  const [isSubmitted, setIsSubmitted] = useState(false);
  return (
    <>
      {isSubmitted ? (
        <JudgedList order={order} items={items} />
      ) : (
        <MovableList order={order} onMove={(from, to) => setOrder(movedBy(order, from, to - from))} />
      )}
      <button
        type="button"
        className="btn"
        disabled={isSubmitted}
        onClick={() => {
          setIsSubmitted(true);
          // Perfect means that the count in place reaches the full length: four items with the
          // first two swapped give 2, so false is reported.
          onSubmit(countInPlace(order, items) === items.length);
        }}
      >
        Submit order
      </button>
      {isSubmitted && <Outcome order={order} items={items} />}
    </>
  );
}

/**
 * Places are indexes from 0. A native drag is kept in dragged, one by finger in touched, and both
 * mark the place they would drop on in target.
 */
function MovableList({ order, onMove }: { order: string[]; onMove: (from: number, to: number) => void }) {
  const [dragged, setDragged] = useState<number | null>(null);
  const [touched, setTouched] = useState<number | null>(null);
  const [target, setTarget] = useState<number | null>(null);
  const startDrag = useDrag();

  /** Few browsers drag anything by touch, so there the grip does. Elsewhere on an item, a finger scrolls the page. */
  const moveByTouch = (press: PointerEvent<HTMLLIElement>, from: number) => {
    // A mouse is left to the native drag events below. The press may land on something inside the
    // grip, hence closest.
    if (press.pointerType === 'mouse' || !(press.target as Element).closest('.gr')) return;
    // Taken during the press, since currentTarget is gone by the time the callbacks run. The
    // collection is live and its elements stay, as they are keyed by place.
    const { children } = press.currentTarget.parentElement!;
    // The list is longer than the screen of a phone. At the top of that lies the bar with the progress.
    const inSight = new DOMRect(0, 110, innerWidth, innerHeight - 150);
    const handlers = scrollingMeanwhile(document.documentElement, {
      cursor: 'grabbing',
      onFrame: ({ y }) => {
        // Only the vertical pull is used, so x is fixed at 0. In a window 800 high, the part in
        // sight runs from 110 to 760.
        window.scrollBy(0, edgePull({ x: 0, y }, inSight).y);
        // Measured after the scroll, because the list moves under a finger that holds still.
        setTarget(placeAt(children, y));
      },
      onEnd: () => {
        setTouched(null);
        setTarget(null);
      },
      // The place is worked out from the height again: target, as seen from here, still has its
      // value from the render in which the press began.
      onDrop: ({ y }) => onMove(from, placeAt(children, y)),
    });
    // This also turns draggable off, so that no native drag starts beside the one by finger.
    setTouched(from);
    startDrag(press, handlers);
  };

  const moveByKey = (event: KeyboardEvent<HTMLLIElement>, from: number) => {
    // Any other key gives a step of 0 and is left to the browser by the next line.
    const to = from + (event.key === 'ArrowUp' ? -1 : event.key === 'ArrowDown' ? 1 : 0);
    // Up from place 0 gives -1, and down from the last of five gives 5; neither moves anything.
    if (to === from || to < 0 || to === order.length) return;
    // Keeps the arrow key from scrolling the page as well.
    event.preventDefault();
    onMove(from, to);
    // The elements stay where they are and only their texts change, so focus has to go to the
    // element at the new place to follow the moved text.
    (event.currentTarget.parentElement!.children[to] as HTMLElement).focus();
    say(`Moved to position ${to + 1}`);
  };

  return (
    <ul className="seq" aria-label="Reorderable list. Use arrow up or arrow down while an item is focused to move it.">
      {order.map((text, place) => (
        <li
          // biome-ignore lint/suspicious/noArrayIndexKey: the places stay, and the texts change between them
          key={place}
          className={classNames(place === (touched ?? dragged) && 'drag', place === target && 'over')}
          aria-label={`Position ${place + 1}: ${plainText(text)}. Arrow keys to move.`}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard moves it
          tabIndex={0}
          onKeyDown={(event) => moveByKey(event, place)}
          onPointerDown={(press) => moveByTouch(press, place)}
          draggable={touched === null}
          onDragStart={({ dataTransfer }) => {
            dataTransfer.effectAllowed = 'move';
            // Some browsers drag nothing that carries no data.
            dataTransfer.setData('text/plain', String(place));
            // The drop reads the place from this state, not from the data of the transfer.
            setDragged(place);
          }}
          onDragOver={(event) => {
            // Without this the browser does not accept a drop here, and onDrop would not run.
            event.preventDefault();
            setTarget(place);
          }}
          onDragLeave={() => setTarget(null)}
          onDrop={(event) => {
            event.preventDefault();
            setTarget(null);
            setDragged(null);
            // Null when something from outside the list is dropped. The value is that of the last
            // render, so clearing the state just above does not affect it.
            if (dragged !== null && dragged !== place) onMove(dragged, place);
          }}
          onDragEnd={() => setDragged(null)}
        >
          <span className="ord">{place + 1}</span>
          <span>
            <Markup text={text} />
          </span>
          <span className="gr" aria-hidden>
            ⣿
          </span>
        </li>
      ))}
    </ul>
  );
}

/** The place of the item at a height in the window; above and below them all, that of the nearest. */
function placeAt(items: HTMLCollection, y: number): number {
  // The first item whose bottom edge lies below the height. With bottoms at 140, 180 and 220, a
  // height of 150 gives 1 and 50 gives 0; 230 finds none, which becomes the last place, 2.
  const place = [...items].findIndex((item) => y < item.getBoundingClientRect().bottom);
  return place < 0 ? items.length - 1 : place;
}

function JudgedList({ order, items }: { order: string[]; items: string[] }) {
  return (
    <ul className="seq">
      {order.map((text, place) => {
        // The same comparison as in countInPlace, so the marks agree with the number in the
        // outcome.
        const isRight = text === items[place];
        return (
          <li key={text} className={isRight ? 'right' : 'wrongp'}>
            <span className="ord">{place + 1}</span>
            <span>
              <Markup text={text} />
              <span className="sr"> ({isRight ? 'right' : 'wrong'} position)</span>
            </span>
          </li>
        );
      })}
    </ul>
  );
}

function Outcome({ order, items }: { order: string[]; items: string[] }) {
  const right = countInPlace(order, items);
  const isPerfect = right === items.length;
  return (
    <div ref={showOnArrival} tabIndex={-1}>
      <Verdict kind={isPerfect ? 'ok' : 'no'} lead={`${right} of ${items.length} in the correct position.`}>
        {!isPerfect && (
          <>
            The correct order is:
            <ol>
              {items.map((text) => (
                <li key={text}>
                  <Markup text={text} />
                </li>
              ))}
            </ol>
          </>
        )}
      </Verdict>
    </div>
  );
}
