import type { CapturedIdentity } from '../sdk/identity-guard';

/** In whose name an operation runs. It writes and queues nothing once that account has gone. */
export type Account = CapturedIdentity & { readonly userId: string };
