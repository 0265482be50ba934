/**
 * The messages between the bridge script and the main process, encoded by the bridge codec. The
 * bridge script lives in a JavaScript world of its own; these are the names it finds there.
 */
export type BridgeToMain =
  | {
      readonly kind: 'invoke';
      readonly id: number;
      readonly channel: string;
      readonly args: readonly unknown[];
    }
  | { readonly kind: 'send'; readonly channel: string; readonly args: readonly unknown[] };

export type MainToBridge =
  | { readonly kind: 'result'; readonly id: number; readonly value: unknown }
  | { readonly kind: 'refusal'; readonly id: number; readonly message: string }
  | { readonly kind: 'event'; readonly event: string; readonly payload: unknown };

export interface BridgeStart {
  readonly startArguments: readonly string[];
  readonly platform: string;
}

declare global {
  /** Reaches the main process; given to the bridge's world alone. */
  var quorvandelSend: (parcel: string) => void;
  /** Set by the bridge script; the main process calls it. A packed parcel is compressed Base64. */
  var quorvandelReceive: (parcel: string, isPacked?: boolean) => void;
  var quorvandelStart: BridgeStart;
}
