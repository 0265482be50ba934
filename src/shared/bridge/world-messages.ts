/**
 * The bridge script and the page run in two JavaScript worlds that share no object but DOM nodes.
 * They talk over one event target that only they hold; its events are delivered synchronously, and
 * what they carry is copied on the way.
 */
export const HELLO_EVENT = 'quorvandel-line';

/** A value as the other world can rebuild it. */
export type Shape =
  | { readonly kind: 'data'; readonly data: unknown }
  | { readonly kind: 'function'; readonly id: number }
  | { readonly kind: 'promise'; readonly id: number }
  | { readonly kind: 'record'; readonly entries: readonly (readonly [string, Shape])[] };

export interface Failure {
  readonly name: string;
  readonly message: string;
}

/** From the page to the bridge's world. */
export interface ToBridge {
  /** `callbacks` are the functions among the arguments: their place and the page's id. */
  call: {
    readonly id: number;
    readonly args: readonly unknown[];
    readonly callbacks: readonly (readonly [number, number])[];
  };
  /** The page no longer holds this function. */
  'drop-function': number;
}

/** From the bridge's world to the page. */
export interface ToPage {
  publish: { readonly name: string; readonly value: Shape };
  /** Delivered while `call` is still being dispatched. */
  return: { readonly value: Shape } | { readonly failure: Failure };
  /** `json` is the text of a record that holds the value under `value`. */
  settle: { readonly id: number } & (
    | { readonly value: unknown }
    | { readonly json: string }
    | { readonly failure: Failure }
  );
  callback: { readonly id: number; readonly args: readonly unknown[] };
  'drop-callback': number;
}
