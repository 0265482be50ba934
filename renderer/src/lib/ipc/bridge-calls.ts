import type { DesktopApi } from '@shared/bridge/bridge-members';
import { isMissingHandler } from '@shared/bridge/missing-handler';
import { isRecord } from '@shared/core/guards';
import type { IpcFailure, IpcSuccess } from '@shared/core/ipc-response';
import { IpcError } from './ipc-error';

type NamesOf<Call> = {
  [Name in keyof DesktopApi]: DesktopApi[Name] extends Call ? Name : never;
}[keyof DesktopApi];

type RequestName = NamesOf<(...args: never[]) => Promise<unknown>>;
type EventName = NamesOf<(...args: never[]) => () => void>;
type MessageName = Exclude<NamesOf<(...args: never[]) => void>, RequestName | EventName>;
type ResponseOf<Name extends RequestName> = Awaited<ReturnType<DesktopApi[Name]>>;

type Call = (...args: unknown[]) => unknown;

export const notAvailable: IpcFailure = { success: false, error: 'Not available' };

/** A neutral result, for calls where an empty value can't be mistaken for real data. */
export const nothing: IpcSuccess<never> = { success: true };
export const empty = <T>(data: T): IpcSuccess<T> => ({ success: true, data });

/** The member as this page's bridge has it; one of another build may lack any of them. */
function findMember(name: keyof DesktopApi): Call | undefined {
  const bridge: Partial<Record<string, unknown>> | undefined = window.desktopApi;
  if (!bridge) {
    throw new IpcError(
      'The bridge object desktopApi is not available. Does this page run inside the desktop application?',
    );
  }
  const member = bridge[name];
  return typeof member === 'function' ? (member as Call) : undefined;
}

/**
 * A method that calls the main process and returns its response unchanged. `missing` is used when
 * the bridge lacks the member. A member that nobody serves always fails: an empty success would
 * pass for data.
 */
export function request<Name extends RequestName>(
  name: Name,
  ...[missing]: IpcFailure extends ResponseOf<Name>
    ? [missing?: ResponseOf<Name>]
    : [missing: ResponseOf<Name>]
): DesktopApi[Name] {
  const responseTo = async (call: unknown) => {
    try {
      return await call;
    } catch (error) {
      // A bare request has no envelope to fail in.
      const isBare = missing !== undefined && !(isRecord(missing) && 'success' in missing);
      if (isBare || !isMissingHandler(error)) throw error;
      return notAvailable;
    }
  };
  const method: Call = (...args) =>
    responseTo(findMember(name)?.(...args) ?? missing ?? notAvailable);
  return method as DesktopApi[Name];
}

/** A method that subscribes to an event and returns the unsubscribe function. */
export function event<Name extends EventName>(name: Name): DesktopApi[Name] {
  const method: Call = (...args) => findMember(name)?.(...args) ?? (() => undefined);
  return method as DesktopApi[Name];
}

/** A method that sends the main process a one-way message. */
export function oneWay<Name extends MessageName>(name: Name): DesktopApi[Name] {
  const method: Call = (...args) => void findMember(name)?.(...args);
  return method as DesktopApi[Name];
}
