import { Component, type ReactNode } from 'react';

interface Props {
  children: ReactNode;
}

/** Keeps a fault in one pane from taking the whole window with it. */
export class ErrorBoundary extends Component<Props, { error: Error | null }> {
  override state = { error: null as Error | null };

  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  override render() {
    const { error } = this.state;
    if (!error) return this.props.children;
    return (
      <section className="failed-pane" role="alert">
        <h3>This part of the window could not be drawn.</h3>
        <p className="muted">Your project is still open: save it as a file before you go on. ({error.message})</p>
        <button type="button" className="tb framed" onClick={() => this.setState({ error: null })}>
          Try again
        </button>
      </section>
    );
  }
}
