import type { EntityAccessor, EntityRow } from './entity-access';

/** First argument of an event listener: a plain record, never an object of the desktop. */
export interface BridgeEvent {
  readonly channel: string;
}

export type BridgeListener = (event: BridgeEvent, payload: unknown) => void;

/** `api` of a page: rows by entity name, and main-process events by name. */
export interface BridgeApi {
  /** `Row` is the server's row of that entity; nothing checks it on the way. */
  entity<Row = EntityRow>(name: string): EntityAccessor<Row>;
  on(channel: string, listener: BridgeListener): () => void;
  once(channel: string, listener: BridgeListener): void;
}

/** Prefixes of the event names that a page may subscribe to; others need a named member. */
export const ALLOWED_CHANNEL_PREFIXES: readonly string[] = [
  'auth:',
  'sync:',
  'chat:',
  'notification:',
  'theme:',
  'language-',
  'file-storage:',
  'analytics:',
  'window-maximized',
  'window-unmaximized',
  'realtime:',
  'screen-time:',
];
