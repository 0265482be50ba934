/*
 * Accepting and dismissing a suggestion differ only in the word passed to reviewSuggestion; the
 * argument check and the failure handler are shared.
 */
import { failureText } from '@shared/core/failure-text';
import type { IpcFailure } from '@shared/core/ipc-response';
import { z } from 'zod';
import { ProgressionApiError, reviewSuggestion } from '../../contracts/progression-review';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const args = z.tuple([z.string().min(1)]);

/** Only the server's own status passes: the 409 of a changed account would read as "outdated". */
const failure = (error: unknown): IpcFailure => ({
  success: false,
  error: failureText(error),
  ...(error instanceof ProgressionApiError && { status: error.status }),
});

export class ProgressionIpcHandler extends BaseIpcHandler {
  /**
   * For errors other than ProgressionApiError, failure spreads false, which adds no key. Such a
   * response has no status at all, and callers have to expect that.
   */
  readonly requests: RequestTable = {
    acceptProgression: {
      label: 'Accept suggestion',
      args,
      run: ([id]) => reviewSuggestion(id, 'accept'),
      failure,
    },
    dismissProgression: {
      label: 'Dismiss suggestion',
      args,
      run: ([id]) => reviewSuggestion(id, 'dismiss'),
      failure,
    },
  };
}
