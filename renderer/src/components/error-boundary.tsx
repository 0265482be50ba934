/*
 * Catches an error thrown while the children render and draws a replacement until a retry clears
 * the flag, which renders the children anew. React takes the new state from the static method
 * first and calls componentDidCatch after the replacement is committed, so that one is left to
 * log.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ErrorState } from '@/components/ui/error-state';
import { i18n } from '@/i18n';

interface ErrorBoundaryProps {
  children: ReactNode;
  fallback?: ReactNode;
}

interface ErrorBoundaryState {
  readonly hasError: boolean;
  readonly error?: Error | undefined;
}

/** Keeps a failure to draw something from taking the window with it. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state: ErrorBoundaryState = { hasError: false };

  static getDerivedStateFromError(error: Error): ErrorBoundaryState {
    return { hasError: true, error };
  }

  override componentDidCatch(error: Error, info: ErrorInfo): void {
    console.error('[ErrorBoundary]', error, info);
  }

  /**
   * An arrow field, so `this` still holds when it is passed as a bare callback. If the children
   * throw again, the boundary is simply back in its failed state.
   */
  readonly handleReset = (): void => this.setState({ hasError: false, error: undefined });

  override render(): ReactNode {
    if (!this.state.hasError) return this.props.children;
    // A fallback of null or undefined gives way to the standard page. Any other fallback is drawn
    // as it is and isn't given handleReset.
    return (
      this.props.fallback ?? (
        <div className="grid h-full place-items-center">
          <ErrorState title={i18n.t('boot.brokenPage')} onRetry={this.handleReset} />
        </div>
      )
    );
  }
}
