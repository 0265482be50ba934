import type { IpcResponse } from '@shared/core/ipc-response';
import { showSuccessToast } from '@/lib/feedback';
import { IpcError, unwrap } from '@/lib/ipc';
import { hasStatus } from '@/lib/ipc/ipc-error';
import type { QueryKey } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { type UseMutationOptions, useMutation } from '@/lib/query/view-query';

export interface IpcMutationOptions<Result, Variables, Prepared = unknown>
  extends Omit<UseMutationOptions<Result, Error, Variables, Prepared>, 'mutationFn'> {
  /** Queries that show what was written. */
  readonly invalidate?: readonly QueryKey[];
  /** Queries of what is gone. */
  readonly remove?: readonly QueryKey[];
  readonly successMessage?: string | ((result: Result, variables: Variables) => string);
}

/** The request may have worked, or was refused for what somebody else has done meanwhile. */
const isOutdated = (error: Error): boolean =>
  hasStatus(error, 404, 409) || (error instanceof IpcError && error.code === 'OUTCOME_UNKNOWN');

/**
 * Writes through one method of `ipc`. The write has ended when the screens show it; a failure is
 * shown by itself unless `meta.silent` is set.
 */
export const useIpcMutation = <Result, Variables = void, Prepared = unknown>(
  call: (variables: Variables) => Promise<IpcResponse<Result>>,
  {
    invalidate = [],
    remove = [],
    successMessage,
    onSuccess,
    onError,
    ...options
  }: IpcMutationOptions<Result, Variables, Prepared> = {},
) =>
  useMutation<Result, Error, Variables, Prepared>({
    ...options,
    mutationFn: async (variables) => unwrap(await call(variables)),
    onSuccess: async (result, variables, prepared, context) => {
      await refreshReads(context.client, invalidate);
      for (const queryKey of remove) context.client.removeQueries({ queryKey });
      if (successMessage) {
        showSuccessToast(
          typeof successMessage === 'string' ? successMessage : successMessage(result, variables),
        );
      }
      await onSuccess?.(result, variables, prepared, context);
    },
    onError: (error, variables, prepared, context) => {
      // The user reads the reason and looks at what is there now.
      if (isOutdated(error)) void refreshReads(context.client, invalidate);
      return onError?.(error, variables, prepared, context);
    },
  });
