import type { ReactNode } from 'react';
import { ErrorState } from './ui/error-state';
import { LoadingState } from './ui/loading-state';

/** The state of a query. */
interface Read<Data> {
  readonly data: Data | undefined;
  readonly error: Error | null;
  readonly isFetching: boolean;
  refetch(): unknown;
}

export interface ReadViewProps<Data> {
  read: Read<Data>;
  children: (data: Data) => ReactNode;
}

/**
 * Shows a query: a loading state until its first result, its error with a retry, else its data,
 * which stays during a refetch.
 */
export function ReadView<Data>({ read, children }: ReadViewProps<Data>) {
  if (read.data !== undefined) return children(read.data);
  if (read.error) {
    return (
      <ErrorState
        error={read.error}
        onRetry={() => void read.refetch()}
        retryDisabled={read.isFetching}
        className="py-6"
      />
    );
  }
  return <LoadingState />;
}
