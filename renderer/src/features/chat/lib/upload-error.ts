/*
 * Checks each upload response and turns whatever was thrown into a sentence for the user.
 */
import type { IpcResponse } from '@shared/core/ipc-response';
import type { Sentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { unwrap } from '@/lib/ipc';

/** A step of an upload failed without giving a reason. */
export class UploadFailed extends Error {}

export function uploadStep<T>(response: IpcResponse<T>): T {
  // A success without data also counts as failed; an error that has a reason passes on to unwrap.
  if (response.success ? !response.data : !response.error) throw new UploadFailed();
  return unwrap(response);
}

export const uploadErrorText =
  (error: unknown): Sentence =>
  (t) =>
    error instanceof UploadFailed ? t('chat.uploadFailed') : friendlyError(error, t);
