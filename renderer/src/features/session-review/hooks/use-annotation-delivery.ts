import { releaseAll } from '@shared/core/release';
import { useEffect } from 'react';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { onServerBack } from '@/stores/sync-store';
import { sendWaitingAnnotations } from '../lib/account-annotations';

/** Sends the waiting annotations of closed clips at the start and whenever the server is back. */
export function useAnnotationDelivery(): void {
  const account = useAuthStore(({ userId }) => userId);
  useEffect(() => {
    if (!account) return;
    const ended = new AbortController();
    let sending = Promise.resolve();
    const send = () => {
      sending = sending.then(() => sendWaitingAnnotations(account, ended.signal));
    };
    send();
    // The broker's connection may outlive an outage of the server.
    const release = releaseAll([ipc.chat.onRealtimeConnected(send), onServerBack(send)]);
    return () => {
      release();
      ended.abort();
    };
  }, [account]);
}
