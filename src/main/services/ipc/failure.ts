import { failureText, messageOr } from '@shared/core/failure-text';
import { failedResponse, type IpcFailure } from '@shared/core/ipc-response';
import { logger } from '../../logger';

/** The default `failure` of an entry: "Label: what happened". */
export const labelled =
  (logLine: string) =>
  (error: unknown, label: string): IpcFailure => {
    logger.warn(logLine, error);
    return failedResponse(error, `${label}: ${failureText(error)}`);
  };

/** A `failure` that sends the error's own message, and the label only when there is none. */
export const unlabelled =
  (logLine: string) =>
  (error: unknown, label: string): IpcFailure => {
    logger.error(logLine, error);
    return failedResponse(error, messageOr(error, label));
  };

export class Refusal extends Error {
  constructor(readonly response: IpcFailure) {
    super(response.error);
  }
}

/** Ends a request with exactly this response. For expected outcomes: no label, no log line. */
export function refuse(response: IpcFailure): never {
  throw new Refusal(response);
}

export const invalidRequest: IpcFailure = Object.freeze({
  success: false,
  code: 'VAL_INVALID_REQUEST',
  status: 400,
  error: 'Invalid request',
});

export const untrustedSender: IpcFailure = Object.freeze({
  success: false,
  code: 'AUTH_FORBIDDEN',
  status: 403,
  error: 'Untrusted sender',
});
