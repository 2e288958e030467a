import { type ReactNode, useEffect, useId } from 'react';
import { classNames } from '../../src/ui/class-names';
import { swallowSecondClick } from '../../src/ui/second-click';
import { restartOnArrival, showOnArrival } from './focus';
import './arriving-card.css';

interface ArrivingCardProps {
  tone?: 'grn' | 'amb' | undefined;
  /** What a screen reader says when the card appears. */
  lead: ReactNode;
  /** It was there before and only begins anew, while the learner may be reading elsewhere. */
  isRedrawn?: boolean;
  children: ReactNode;
}

/** A question or a result in the place of what the learner used last. The keyboard goes on there. */
export function ArrivingCard({ tone, lead, isRedrawn = false, children }: ArrivingCardProps) {
  const leadId = useId();
  useEffect(swallowSecondClick, []);
  return (
    <section
      className={classNames('card', 'arriving', tone)}
      tabIndex={-1}
      ref={isRedrawn ? restartOnArrival : showOnArrival}
      aria-labelledby={leadId}
    >
      <div id={leadId}>{lead}</div>
      {children}
    </section>
  );
}
