/*
 * Stands in for the desktop in tests. Calls to the shell are kept in public fields, answers are
 * set beforehand in `answers` and `heapReading`, and `emit` and `fail` play the main process and
 * the browser by calling the registered listeners synchronously.
 */
import type { BridgeShell } from '../shell';

type Failure = Parameters<Parameters<BridgeShell['onFailure']>[0]>;

/** A shell in memory: records what reaches it, and lets a test respond and raise events. */
export class StandInShell implements BridgeShell {
  readonly requests: [channel: string, ...args: unknown[]][] = [];
  readonly messages: [channel: string, ...args: unknown[]][] = [];
  readonly published = new Map<string, unknown>();
  answers: Record<string, unknown> = {};
  startArguments: readonly string[] = [];
  platform = 'linux';
  heapReading: ReturnType<BridgeShell['heap']> = null;
  readonly #listeners = new Map<string, Set<(payload: unknown) => void>>();
  #fail: (...failure: Failure) => void = () => undefined;

  async invoke(channel: string, args: readonly unknown[]): Promise<unknown> {
    this.requests.push([channel, ...args]);
    // A channel without an answer resolves with `undefined`; nothing here rejects.
    return this.answers[channel];
  }

  send(channel: string, args: readonly unknown[]): void {
    this.messages.push([channel, ...args]);
  }

  on(event: string, listener: (payload: unknown) => void): () => void {
    const listeners = this.#listeners.get(event) ?? new Set();
    // `add` returns the set itself. The same function added twice for one event is held once, so
    // either stop function removes it.
    this.#listeners.set(event, listeners.add(listener));
    return () => void listeners.delete(listener);
  }

  heap() {
    return this.heapReading;
  }

  publish(name: string, value: unknown): void {
    this.published.set(name, value);
  }

  onFailure(listener: (...failure: Failure) => void): void {
    this.#fail = listener;
  }

  emit(event: string, payload?: unknown): void {
    // A listener that throws ends the loop, and the error reaches the test.
    for (const listener of this.#listeners.get(event) ?? []) listener(payload);
  }

  fail(...failure: Failure): void {
    this.#fail(...failure);
  }

  /** Events that somebody listens to now. */
  get subscriptions(): readonly string[] {
    // A stopped event keeps its empty set in the map, so the size decides.
    return [...this.#listeners].filter(([, heard]) => heard.size > 0).map(([event]) => event);
  }
}
