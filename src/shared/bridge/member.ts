import type { IpcResponse } from '../core/ipc-response';
import type { Release } from '../core/release';

/** How a member of `desktopApi` reaches the main process. */
export type MemberKind =
  /** Sends a request and resolves with the main process's response. */
  | 'request'
  /** A one-way message. */
  | 'message'
  /** Subscribes to one event and returns the unsubscribe function. */
  | 'event'
  /** The same, with the end of the event's name as first argument. */
  | 'topic'
  /** Does more than forward: the bridge script holds its code. */
  | 'own';

/** `Call` is the function (or value) that a page sees under the member's name. */
export interface BridgeMember<Kind extends MemberKind = MemberKind, Call = unknown> {
  readonly kind: Kind;
  readonly channel: string;
  /** The response is the plain value, without the result envelope. */
  readonly bare?: boolean;
  /** For the compiler only; no member carries it. */
  readonly call?: Call;
}

export type CallOf<Member> = Member extends BridgeMember<MemberKind, infer Call> ? Call : never;

export interface RequestMember<Args extends readonly unknown[], Data, Bare extends boolean>
  extends BridgeMember<
    'request',
    (...args: Args) => Promise<Bare extends true ? Data : IpcResponse<Data>>
  > {
  readonly bare: Bare;
}

/** Resolves with `Data` inside the result envelope. */
export const request = <Args extends readonly unknown[] = [], Data = void>(
  channel: string,
): RequestMember<Args, Data, false> => ({ kind: 'request', channel, bare: false });

/** Resolves with `Data` itself. */
export const bareRequest = <Args extends readonly unknown[], Data>(
  channel: string,
): RequestMember<Args, Data, true> => ({ kind: 'request', channel, bare: true });

export const message = <Args extends readonly unknown[] = []>(
  channel: string,
): BridgeMember<'message', (...args: Args) => void> => ({ kind: 'message', channel });

export const event = <Payload = void>(
  channel: string,
): BridgeMember<'event', (listener: (payload: Payload) => void) => Release> => ({
  kind: 'event',
  channel,
});

/** `channel` is the prefix that all events of the topic share. */
export const topic = <Payload>(
  channel: string,
): BridgeMember<'topic', (name: string, listener: (payload: Payload) => void) => Release> => ({
  kind: 'topic',
  channel,
});

export const own = <Call>(channel: string): BridgeMember<'own', Call> => ({
  kind: 'own',
  channel,
});

/** A record of members, or of further such records. */
export interface MemberTable {
  readonly [name: string]: BridgeMember | MemberTable;
}

export const isMember = (entry: BridgeMember | MemberTable): entry is BridgeMember =>
  typeof entry.kind === 'string';
