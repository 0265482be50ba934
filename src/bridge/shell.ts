/**
 * What the desktop hands to the bridge script. The script runs before the page's own first
 * script and is the only one that ever holds this object.
 */
export interface BridgeShell {
  invoke(channel: string, args: readonly unknown[]): Promise<unknown>;
  send(channel: string, args: readonly unknown[]): void;
  /** Main-process events by exact name; the listener gets the payload alone. */
  on(event: string, listener: (payload: unknown) => void): () => void;
  readonly startArguments: readonly string[];
  readonly platform: string;
  heap(): { readonly usedBytes: number; readonly totalBytes: number } | null;
  /** Puts a deeply frozen value into the page's global scope under this name. */
  publish(name: string, value: unknown): void;
  onFailure(
    listener: (error: Error, kind: 'uncaughtException' | 'unhandledRejection') => void,
  ): void;
}
