import { asRecord } from '../core/guards';

/** Details of a failed broadcast that cannot have reached anybody. */
export const NOT_SENT = { notSent: true } as const;

export const wasNotSent = (failure: unknown): boolean =>
  asRecord(asRecord(failure).details).notSent === true;
