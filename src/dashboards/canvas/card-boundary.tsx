import { Component, type ReactNode } from 'react';

interface Props {
  /** What the content is drawn from. With another, it is tried again. */
  source: readonly unknown[];
  children: ReactNode;
}

/** Keeps a fault in one card from taking the whole dashboard with it. */
export class CardBoundary extends Component<Props, { error: Error | null }> {
  override state = { error: null as Error | null };

  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  override componentDidUpdate({ source }: Props) {
    const isOther = this.props.source.some((part, place) => part !== source[place]);
    if (this.state.error && isOther) this.setState({ error: null });
  }

  override render() {
    const { error } = this.state;
    if (!error) return this.props.children;
    return (
      <p className="muted" role="alert">
        This card could not be drawn. ({error.message})
      </p>
    );
  }
}
