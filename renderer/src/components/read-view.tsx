import type { ReactNode } from 'react';
import { ErrorState } from './ui/error-state';
import { LoadingState } from './ui/loading-state';

/** What a read of the data layer tells about itself. */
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
 * A read on the screen: a sign of it until it first answers, its failure with a way to try again,
 * else its data, which stays while it is read again.
 */
export function ReadView<Data>({ read, children }: ReadViewProps<Data>) {
  if (read.data !== undefined) return children(read.data);
  if (read.error) {
    return (
      <ErrorState
        error={read.error}
        onRetry={() => void read.refetch()}
        retryDisabled={read.isFetching}
      />
    );
  }
  // Most reads answer before anybody could notice that they ran.
  return <LoadingState className="transition-opacity delay-200 starting:opacity-0" />;
}
