import type { CallOf } from '@shared/bridge/member';
import type { MemberName, Members } from '@shared/bridge/member-names';

export type RequestName = MemberName<'request'>;

type Call<Name extends RequestName> = Extract<CallOf<Members[Name]>, (...args: never[]) => unknown>;
type Data<Envelope> = Envelope extends { readonly success: true; readonly data?: infer D }
  ? D
  : never;

/** What a page passes to a member of the bridge, and what it gets. */
export type ArgsOf<Name extends RequestName> = Parameters<Call<Name>>;
export type ResponseOf<Name extends RequestName> = Awaited<ReturnType<Call<Name>>>;
export type DataOf<Name extends RequestName> = Exclude<Data<ResponseOf<Name>>, undefined>;
