/*
 * Turns the page's entity calls and event subscriptions into shell calls. A verb becomes an
 * `invoke` on `name:verb` once `refusal` has nothing against it; a channel reaches the shell only
 * with an allowed prefix, and `once` goes through `on` for that check.
 */
import {
  ALLOWED_CHANNEL_PREFIXES,
  type BridgeApi,
  type BridgeListener,
} from '@shared/bridge/bridge-api';
import { entityVerbs, refusal } from '@shared/bridge/entity-access';
import type { BridgeShell } from './shell';

const isAllowedEvent = (channel: unknown): channel is string =>
  typeof channel === 'string' &&
  ALLOWED_CHANNEL_PREFIXES.some((prefix) => channel.startsWith(prefix));

/** Rows by entity name and events by name, both behind their lists. */
export function createEntityApi(shell: BridgeShell) {
  const entity = (name: string) =>
    Object.fromEntries(
      Object.entries(entityVerbs).map(([verb, access]) => [
        verb,
        async (...args: unknown[]) => {
          const refused = refusal(name, access);
          // Thrown inside the async function, so the caller gets a rejected promise and nothing is
          // invoked.
          if (refused) throw new Error(refused);
          return shell.invoke(`${name}:${verb}`, args);
        },
      ]),
    );

  const on = (channel: string, listener: BridgeListener) => {
    if (!isAllowedEvent(channel)) {
      console.warn('[Bridge] Refused a subscription to the event:', channel);
      // A refused caller can still call what it gets back, to no effect.
      return () => undefined;
    }
    const event = Object.freeze({ channel });
    return shell.on(channel, (payload) => listener(event, payload));
  };

  const once = (channel: string, listener: BridgeListener) => {
    const stop = on(channel, (event, payload) => {
      // Stops first, so a listener that throws is not called again by the next event.
      stop();
      listener(event, payload);
    });
  };

  return { entity, on, once } satisfies Record<keyof BridgeApi, unknown>;
}
