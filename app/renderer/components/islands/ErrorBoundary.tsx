import { Component, type ErrorInfo, type ReactNode } from 'react';

interface ErrorBoundaryProps {
  /** What failed, for the log. */
  name: string;
  /** Lets the owner drop what can no longer be shown. */
  onError?: (error: unknown) => void;
  children?: ReactNode;
}

/** One root serves the whole page: without a boundary of its own, one failing piece would empty all others. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
  state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    console.error(`[${this.props.name}] Failed to render`, error, componentStack);
    this.props.onError?.(error);
  }

  render(): ReactNode {
    return this.state.hasFailed ? null : this.props.children;
  }
}
