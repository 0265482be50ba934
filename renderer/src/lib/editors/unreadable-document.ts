import { isUnreadable, UNREADABLE_DOCUMENT } from '@shared/core/json-column';
import { IpcError } from '../ipc/ipc-error';

const failure = new IpcError('The stored document is unreadable', { code: UNREADABLE_DOCUMENT });

/** Why an editor must not open a row: it would take a document that it can't read for an empty one. */
export const unreadableDocument = (document: unknown): Error | null =>
  isUnreadable(document) ? failure : null;
