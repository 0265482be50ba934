/** What the chat's handlers share. An entry's label is its text for an error without a message. */

import { messageOr } from '@shared/core/failure-text';
import { failedResponse, type IpcFailure } from '@shared/core/ipc-response';
import { z } from 'zod';
import { logger } from '../../../logger';
import { accountContextChanged } from '../../sdk/contracts-api-error';
import { mainSdkService } from '../../sdk/main-sdk-service';

/** The chat screens know the base class's two account errors by these texts. */
const CHAT_WORDING: ReadonlyMap<string, string> = new Map([
  ['Not authenticated', 'User not authenticated'],
  [accountContextChanged().message, 'Identity changed'],
]);

/** With the server's `code` and `status`, for failures that the window must tell apart. */
export function chatFailure(error: unknown, label: string): IpcFailure {
  logger.error(`[ChatDataIPC] ${label}:`, error);
  const message = messageOr(error, label);
  const reworded = CHAT_WORDING.get(message);
  return reworded ? { success: false, error: reworded } : failedResponse(error, message);
}

export const plainFailure = (error: unknown, label: string): IpcFailure => ({
  success: false,
  error: chatFailure(error, label).error,
});

/** For an open entry: a list is empty, not a failure, while nobody is signed in. */
export function listForUser<List>(read: (userId: string) => List): List | [] {
  const userId = mainSdkService.getUserId();
  return userId ? read(userId) : [];
}

/** An id that can't be a path segment would fail like a lost connection, and be queued. */
export const id = z.string().refine((text) => !['', '.', '..'].includes(text), 'Invalid id');

/** Pages pass null as well as nothing. */
export const optional = <T extends z.ZodType>(schema: T) =>
  z.preprocess((value) => value ?? undefined, schema.optional()).optional();

export const thenTrue = (work: Promise<unknown>): Promise<true> => work.then(() => true);
