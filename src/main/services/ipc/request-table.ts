import type { BridgeMember, RequestMember } from '@shared/bridge/member';
import type { MemberName, Members } from '@shared/bridge/member-names';
import type { IpcFailure } from '@shared/core/ipc-response';
import type { ZodType } from 'zod';
import type { CapturedIdentity } from '../sdk/identity-guard';
import type { OwnPage } from './trusted-sender';

export interface RequestContext extends OwnPage {
  /**
   * Who was signed in when the request arrived; in an open entry it throws if nobody was. Call
   * `account.assertSame()` between a wait and a write: the base checks only at the end.
   */
  readonly account: CapturedIdentity & { readonly userId: string };
}

export interface Entry<Args, Data, Failure> {
  /** Starts the text of a failure: "Load video feedback: Not authenticated". */
  readonly label: string;
  /** Skips the account checks and admits the sign-in page. */
  readonly open?: true;
  /**
   * A zod tuple, or a function that repairs sloppy input and throws for the rest. Prefer
   * `z.strictObject` for records: `z.object` silently drops a field that the schema forgot.
   */
  readonly args?: ZodType<Args> | ((raw: readonly unknown[]) => Args);
  /** Returns the member's data. To fail, throw, or call `refuse`. */
  readonly run: (args: Args, context: RequestContext) => Data | Promise<Data>;
  /** Logs an error and builds the response to it, in place of `labelled`. */
  readonly failure?: (error: unknown, label: string) => Failure;
}

/** Only a member without parameters may leave `args` out. */
type CheckedEntry<Args, Data, Failure> = Entry<Args, Data, Failure> &
  (Args extends readonly [] ? unknown : { readonly args: unknown });

type ItemOf<Data> = Data extends readonly (infer Item)[] ? Item : Data;

type EntryOf<Member> =
  Member extends RequestMember<infer Args, infer Data, infer Bare>
    ? unknown extends ItemOf<Data>
      ? 'Give this member a result type in src/shared/bridge/members before serving it'
      : CheckedEntry<Args, Data, Bare extends true ? Data : IpcFailure>
    : Member extends BridgeMember<'message', (...args: infer Args) => void>
      ? CheckedEntry<Args, void, void>
      : never;

/** What a handler serves, by member name. One-way messages are listed like requests. */
export type RequestTable = {
  readonly [Name in MemberName<'request' | 'message'>]?: EntryOf<Members[Name]>;
};
