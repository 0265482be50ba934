import { Refusal, type RefusalDetails } from '../http/refusal';

/** The caller edited a version that is no longer the current one. */
export const versionConflict = (what: string, details?: RefusalDetails) =>
  new Refusal(409, 'VERSION_CONFLICT', `${what} has changed in the meantime`, details);
