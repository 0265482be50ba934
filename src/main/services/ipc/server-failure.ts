import { failedResponse, type IpcFailure } from '@shared/core/ipc-response';
import { logger } from '../../logger';
import {
  ContractsApiError,
  isAccountContextChange,
  serverMessageOf,
} from '../sdk/contracts-api-error';
import { unlabelled } from './failure';

type Failure = (error: unknown, label: string) => IpcFailure;

/** Gives an account-change error the module's own message; its code and status stay. */
export const namingAccountChange =
  (failure: Failure, sentence = 'Identity changed'): Failure =>
  (error, label) =>
    failure(
      isAccountContextChange(error)
        ? new ContractsApiError(sentence, error.status, error.code)
        : error,
      label,
    );

/** For pages that show the server's message. A body that isn't one is left out: "API 502". */
export const messageFirst =
  (logLine: string): Failure =>
  (error, label) => {
    const response = unlabelled(logLine)(error, label);
    return { ...response, error: response.error?.replace(/^(API \d+): .*/s, '$1') };
  };

/** How a channel phrases the server's error. */
export type RefusalWording = (refusal: ContractsApiError) => string;

export const statusOnly: RefusalWording = ({ status }) => `Server returned ${status}`;

/** The server's message, or else the prefix and the status. */
export const messageElse =
  (prefix: string): RefusalWording =>
  (refusal) =>
    serverMessageOf(refusal) ?? `${prefix} ${refusal.status}`;

/** The `failure` of a request that is relayed to the server. It carries no label. */
export const relayFailure =
  (channel: string, word: RefusalWording = ({ message }) => message): Failure =>
  (error) => {
    logger.warn(`[IPC] ${channel} failed:`, error);
    if (isAccountContextChange(error)) return failedResponse(error, 'Error: Identity changed');
    if (error instanceof ContractsApiError) return failedResponse(error, word(error));
    const isSignedOut = error instanceof Error && error.message === 'Not authenticated';
    return failedResponse(error, isSignedOut ? error.message : String(error));
  };
