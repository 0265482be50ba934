import type { IpcResponse } from '@shared/bridge/ipc-response';
import type { RequestMember } from '@shared/bridge/member';
import type { MemberName, Members } from '@shared/bridge/member-names';
import type { Page } from 'playwright-core';

type Signature<Name extends MemberName<'request'>> =
  Members[Name] extends RequestMember<infer Args, infer Data, false>
    ? { readonly args: Args; readonly data: Data }
    : never;

/** Calls the bridge from inside a page, as a screen would. */
export const ask = <Name extends MemberName<'request'>>(
  page: Page,
  name: Name,
  ...args: Signature<Name>['args']
): Promise<IpcResponse<Signature<Name>['data']>> =>
  page.evaluate(`desktopApi.${name}(...${JSON.stringify(args)})`);

/** Like `ask`, but returns the data and throws a failure. */
export async function dataOf<Name extends MemberName<'request'>>(
  page: Page,
  name: Name,
  ...args: Signature<Name>['args']
): Promise<Signature<Name>['data']> {
  const response = await ask(page, name, ...args);
  if (response.success && response.data !== undefined) return response.data;
  throw new Error(`${name} returned ${JSON.stringify(response)}`);
}
