/*
 * Registers a lease for the user while the calling component is mounted, and writes the state of
 * the realtime connection to the chat store. Three subscriptions drive the store from then on; the
 * response to the registration only supplies the starting state. Cleanup and `pagehide` both give
 * the lease back.
 */
import type { RealtimeConnection } from '@shared/bridge/members/chat';
import type { Release } from '@shared/core/release';
import type { ParseKeys } from 'i18next';
import { useEffect } from 'react';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { useChatStore } from '@/stores/chat-store';

/**
 * A reason that isn't listed yields no key, and the store then gets undefined instead of a text.
 */
const REASON_KEYS = new Map<unknown, ParseKeys>([
  ['max_attempts', 'chat.connection.maxAttempts'],
  ['network_offline', 'chat.connection.networkOffline'],
  ['auth_required', 'chat.connection.authRequired'],
]);

function holdLease(userId: string): Release {
  const store = useChatStore.getState();
  const lease = crypto.randomUUID();
  // Turns false on release, so that a late answer to the registration or to the query for online
  // users no longer reaches the store.
  let isActive = true;
  let eventsSeen = 0;

  async function connected(): Promise<void> {
    store.setConnectionConnected();
    // Presence events only report changes from here on.
    const online = await ipc.chat.getOnlineUsers().catch(() => undefined);
    if (isActive && online?.success && online.data) store.setOnlineUsers(online.data);
  }

  function disconnected(reason?: string): void {
    const key = REASON_KEYS.get(reason);
    store.setConnectionDisconnected(key && i18n.t(key));
  }

  function applyRegistration(state: RealtimeConnection | undefined): void {
    if (state?.status === 'connected') void connected();
    // A banner would flash at every start.
    else if (state?.status === 'starting') store.setConnectionConnected();
    else if (state?.status === 'reconnecting') {
      store.setConnectionReconnecting(state.attempt ?? 0, state.maxAttempts ?? 0);
    } else disconnected(state?.reason === 'auth_required' ? state.reason : undefined);
  }

  // A single event is enough to make the registration's response outdated, so the count goes up
  // before the event is applied.
  const counted =
    <Payload>(apply: (payload: Payload) => unknown) =>
    (payload: Payload) => {
      eventsSeen += 1;
      apply(payload);
    };
  const unregister = () => void ipc.chat.unregisterRuntime(lease).catch(() => {});

  // Not `beforeunload`: an unsaved draft can still cancel that.
  window.addEventListener('pagehide', unregister);
  // Subscribed first, so that a late response never overwrites a newer event.
  const releases = [
    ipc.chat.onRealtimeConnected(counted(connected)),
    ipc.chat.onRealtimeDisconnected(counted(({ reason }) => disconnected(reason))),
    ipc.chat.onRealtimeReconnecting(
      counted(({ attempt, maxAttempts }) => store.setConnectionReconnecting(attempt, maxAttempts)),
    ),
  ];
  // `catch` stands before `then`: a failed registration arrives there as undefined and, if no
  // event came first, shows as disconnected without a reason.
  void ipc.chat
    .registerRuntime(lease, userId)
    .catch((error: unknown) => console.debug('[ChatRuntime] Registration unavailable:', error))
    .then((response) => {
      if (isActive && eventsSeen === 0)
        applyRegistration(response?.success ? response.data : undefined);
    });

  return () => {
    isActive = false;
    window.removeEventListener('pagehide', unregister);
    unregister();
    for (const release of releases) release();
  };
}

/** Holds the window's lease, which keeps the user present, and mirrors the connection state. */
export function useRealtimeConnection(userId: string): void {
  useEffect(() => holdLease(userId), [userId]);
}
