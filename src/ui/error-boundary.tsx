import { Component, type ReactNode } from 'react';
import { ToolButton } from './controls/tool-button';

interface Props {
  /** What the content is drawn from. With another, it is tried again. */
  source?: readonly unknown[];
  /** Stands in the place of a small part that could not be drawn. */
  failure?: (error: Error) => ReactNode;
  /** What else can be done, where the content held all other buttons. */
  actions?: ReactNode;
  children: ReactNode;
}

/** Keeps a fault in one pane from taking the whole window with it. */
export class ErrorBoundary extends Component<Props, { error: Error | null }> {
  override state = { error: null as Error | null };

  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  override componentDidUpdate({ source }: Props) {
    const isOther = this.props.source?.some((part, place) => part !== source?.[place]);
    if (this.state.error && isOther) this.setState({ error: null });
  }

  override render() {
    const { error } = this.state;
    const { failure, actions, children } = this.props;
    if (!error) return children;
    if (failure) return failure(error);
    return (
      <section className="failed-pane" role="alert">
        <h3>This part of the window could not be drawn.</h3>
        <p className="muted">
          Your project is still open: save it as a file, then try again or reload the page. ({error.message})
        </p>
        <div className="inline">
          {actions}
          <ToolButton label="Try again" onClick={() => this.setState({ error: null })} />
        </div>
      </section>
    );
  }
}
