import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import type { CallOf } from '@shared/bridge/member';
import { type MemberName, type Members, memberNamed } from '@shared/bridge/member-names';
import type { Release } from '@shared/core/release';
import { rendererSyncPayload, type SyncChangeSet } from '@shared/sdk/change-set';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import type { DesktopPage } from '../platform/desktop';
import { Emitter } from '../platform/emitter';

type EventName = MemberName<'event' | 'topic'>;

/** The payload that the member's listeners get, preceded by the topic where it has one. */
type EventArgs<Name extends EventName> =
  CallOf<Members[Name]> extends (listener: (payload: infer Payload) => void) => unknown
    ? [undefined] extends [Payload]
      ? [payload?: Payload]
      : [payload: Payload]
    : CallOf<Members[Name]> extends (topic: string, listener: (payload: infer P) => void) => unknown
      ? [topic: string, payload: P]
      : never;

export type SendEvent = <Name extends EventName>(name: Name, ...args: EventArgs<Name>) => void;

/** Builds a typed event sender on top of a raw channel. */
export const eventSender =
  (send: (channel: string, payload: unknown) => void): SendEvent =>
  (name, ...args: unknown[]) => {
    const { kind, channel } = memberNamed(name);
    if (kind === 'topic') send(`${channel}${args[0]}`, args[1]);
    else send(channel, args[0]);
  };

/** Sends an event to one page: `sendEvent(page, 'onThemeChanged', 'dark')`. */
export function sendEvent<Name extends EventName>(
  page: DesktopPage,
  name: Name,
  ...args: EventArgs<Name>
): void {
  eventSender((channel, payload) => page.send(channel, payload))(name, ...args);
}

const deadLetters = new Emitter<{ letter: SyncDeadLetterEvent }>();

/** Every queue reports a change that the server refused for good. */
export const onDeadLetter = (listener: (letter: SyncDeadLetterEvent) => void): Release =>
  deadLetters.on('letter', listener);

/** `SendEvent` has checked what is sent on the channel. */
const isDeadLetter = (channel: string, _payload: unknown): _payload is SyncDeadLetterEvent =>
  channel === memberNamed('onSyncDeadLetter').channel;

const announcements = new Emitter<{ table: string }>();

/** Sends an event to every window: `broadcast('onLanguageChange', 'de')`. */
export const broadcast: SendEvent = eventSender((channel, payload) => {
  for (const { page } of desktop().windows.all()) {
    try {
      page.send(channel, payload);
    } catch (error) {
      logger.error(`[Broadcast] Failed to send ${channel}:`, error);
    }
  }
  const changesOf = memberNamed('onSyncChanges').channel;
  if (channel.startsWith(changesOf)) announcements.emit('table', channel.slice(changesOf.length));
  if (isDeadLetter(channel, payload)) deadLetters.emit('letter', payload);
});

/** For what the main process itself derives from the mirror. */
export const onChangesAnnounced = (listener: (table: string) => void): Release =>
  announcements.on('table', listener);

/** Notifies every window immediately of the changes in a table. */
export function announceChanges(table: string, changes: SyncChangeSet): void {
  broadcast('onSyncChanges', table, rendererSyncPayload(table, changes));
}
