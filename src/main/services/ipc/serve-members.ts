import { type BridgeMembers, bridgeMembers, type DesktopApi } from '@shared/bridge/bridge-members';
import type { BridgeMember } from '@shared/bridge/member';
import type { RequestSender } from '../../platform/desktop';
import { serveRequests } from './serve-requests';

/** Pages are not trusted, so arguments arrive unknown; the answer must be the member's own. */
type MemberHandler<Call> = Call extends (...args: never[]) => Promise<infer Answer>
  ? (sender: RequestSender, ...args: unknown[]) => Answer | Promise<Answer>
  : never;

export type MemberHandlers = {
  readonly [Name in keyof BridgeMembers as BridgeMembers[Name] extends BridgeMember<'request'>
    ? Name
    : never]?: MemberHandler<DesktopApi[Name]>;
};

/**
 * Serves request members of `desktopApi` by name: `serveMembers({ getSession: async () => … })`.
 * They take the place of earlier handlers, so that a family can register again at any time.
 */
export function serveMembers(handlers: MemberHandlers): void {
  serveRequests(
    Object.fromEntries(
      Object.entries(handlers).map(([name, handler]) => [
        bridgeMembers[name as keyof MemberHandlers].channel,
        handler,
      ]),
    ),
  );
}
