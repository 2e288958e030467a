import { Component, type ReactNode } from 'react';
import { forgetFailure } from './late-part';

interface Props {
  /** What the content is drawn from. With another, it is tried again. */
  source?: readonly unknown[];
  /** Stands in the place of what could not be drawn. */
  failure: (error: Error, tryAgain: () => void) => ReactNode;
  children: ReactNode;
}

/** Keeps a fault in one part from taking the whole window with it. */
export class ErrorBoundary extends Component<Props, { error: Error | null }> {
  override state = { error: null as Error | null };

  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  override componentDidCatch(error: Error) {
    forgetFailure(error);
  }

  override componentDidUpdate({ source }: Props) {
    const isOther = this.props.source?.some((part, place) => part !== source?.[place]);
    if (this.state.error && isOther) this.tryAgain();
  }

  tryAgain = () => this.setState({ error: null });

  override render() {
    const { error } = this.state;
    return error ? this.props.failure(error, this.tryAgain) : this.props.children;
  }
}
