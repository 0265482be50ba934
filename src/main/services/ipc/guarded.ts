import type { IpcFailure, IpcResponse } from '@shared/bridge/ipc-response';
import { failureText } from '@shared/core/failure-text';
import { logger } from '../../logger';
import { failedResponse } from './failure';

type FailureAnswer = (error: unknown) => IpcFailure;

/** Takes the page's arguments as texts and turns whatever is thrown into a failed envelope. */
export const guarded =
  <T>(
    answerFailure: FailureAnswer,
    work: (...args: string[]) => IpcResponse<T> | Promise<IpcResponse<T>>,
  ) =>
  async (_sender: unknown, ...args: unknown[]): Promise<IpcResponse<T>> => {
    try {
      return await work(...args.map((value) => (typeof value === 'string' ? value : '')));
    } catch (error) {
      return answerFailure(error);
    }
  };

/** "Label: what happened". */
export const labelled =
  (label: string): FailureAnswer =>
  (error) => ({ success: false, error: `${label}: ${failureText(error)}` });

/** Logged in full; the page gets the failure's own words, or a fixed sentence without any. */
export const logged =
  (line: string, fallback: string): FailureAnswer =>
  (error) => {
    logger.error(line, error);
    return failedResponse(error, failureText(error) || fallback);
  };
