import { decodeValue, encodeValue, fromBase64, plainJsonOf } from '@shared/bridge/codec';
import { gatherTexts, inOrder, textsOf } from '@shared/bridge/parcel';
import type { BridgeToMain, MainToBridge } from '@shared/bridge/wire';
import type { BridgeShell } from './shell';
import { PageExposure } from './transport/page-exposure';
import { shapeableMessage } from './transport/shapeable-text';

interface Pending {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

/** Emptied on release: a retained release function must not keep the listener alive. */
interface Subscription {
  listener: ((payload: unknown) => void) | null;
}

/**
 * Connects the bridge script with the main process. The script runs in a world of its own,
 * beside the page's: nothing that the page does to its built-ins reaches this code.
 */
export function connectBridgeShell(): BridgeShell {
  const { startArguments, platform } = globalThis.quorvandelStart;
  const exposure = new PageExposure();
  const pending = new Map<number, Pending>();
  const subscriptions = new Map<string, Set<Subscription>>();
  let lastId = 0;

  const post = gatherTexts(queueMicrotask, globalThis.quorvandelSend);
  const tell = (message: BridgeToMain) => post(encodeValue(message));

  function settle(id: number, act: (request: Pending) => void): void {
    const request = pending.get(id);
    pending.delete(id);
    if (request) act(request);
  }

  function hear(message: MainToBridge) {
    switch (message.kind) {
      case 'result':
        return settle(message.id, ({ resolve }) => resolve(message.value));
      case 'refusal':
        return settle(message.id, ({ reject }) => reject(new Error(message.message)));
      case 'event':
        for (const subscription of subscriptions.get(message.event) ?? []) {
          // One failing listener must not keep the others from receiving the event.
          queueMicrotask(() => subscription.listener?.(message.payload));
        }
    }
  }

  const open = inOrder((parcel: string) => {
    for (const text of textsOf(parcel).map(shapeableMessage)) {
      // Written by the main process alone.
      const message = decodeValue(text) as MainToBridge;
      const json = plainJsonOf(text);
      if (json && message.kind === 'result') exposure.noteText(message, json);
      hear(message);
    }
  });
  globalThis.quorvandelReceive = (parcel, isPacked) => open(isPacked ? unpack(parcel) : parcel);

  return {
    startArguments,
    platform,
    invoke: (channel, args) =>
      new Promise((resolve, reject) => {
        lastId += 1;
        tell({ kind: 'invoke', id: lastId, channel, args });
        pending.set(lastId, { resolve, reject });
      }),
    send: (channel, args) => tell({ kind: 'send', channel, args }),
    on(event, listener) {
      const subscription: Subscription = { listener };
      const others = subscriptions.get(event) ?? new Set();
      subscriptions.set(event, others.add(subscription));
      return () => {
        subscription.listener = null;
        others.delete(subscription);
      };
    },
    heap: readHeap,
    publish: (name, value) => exposure.publish(name, value),
    onFailure(listener) {
      addEventListener('error', ({ error }) => {
        if (error instanceof Error) listener(error, 'uncaughtException');
      });
      addEventListener('unhandledrejection', ({ reason }) => {
        listener(
          reason instanceof Error ? reason : new Error(String(reason)),
          'unhandledRejection',
        );
      });
    },
  };
}

function unpack(parcel: string): Promise<string> {
  const { readable, writable } = new DecompressionStream('deflate-raw');
  const writer = writable.getWriter();
  // If the data were damaged, reading them would fail as well.
  writer.write(fromBase64(parcel)).catch(() => undefined);
  writer.close().catch(() => undefined);
  return new Response(readable).text();
}

/** Only browsers of the Chromium family report a page's heap, outside the standard. */
function readHeap(): ReturnType<BridgeShell['heap']> {
  const memory: unknown = Reflect.get(performance, 'memory');
  if (typeof memory !== 'object' || memory === null) return null;
  const usedBytes: unknown = Reflect.get(memory, 'usedJSHeapSize');
  const totalBytes: unknown = Reflect.get(memory, 'totalJSHeapSize');
  return typeof usedBytes === 'number' && typeof totalBytes === 'number'
    ? { usedBytes, totalBytes }
    : null;
}
