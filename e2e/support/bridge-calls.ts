import type { ArgsOf, DataOf, RequestName, ResponseOf } from '@main/testing/request-signature';
import { asRecord } from '@shared/core/guards';
import type { Page } from 'playwright-core';

/** Calls the bridge from inside a page, as a screen would. */
export const ask = <Name extends RequestName>(
  page: Page,
  name: Name,
  ...args: ArgsOf<Name>
): Promise<ResponseOf<Name>> => page.evaluate(`desktopApi.${name}(...${JSON.stringify(args)})`);

/**
 * Like `ask`, but returns the data and throws a failure. Figures whose rows changed while they were
 * computed are asked for again, as the screens do.
 */
export async function dataOf<Name extends RequestName>(
  page: Page,
  name: Name,
  ...args: ArgsOf<Name>
): Promise<DataOf<Name>> {
  const response = asRecord(await ask(page, name, ...args));
  if (asRecord(response.details).reason === 'inputs') return dataOf(page, name, ...args);
  if (response.success && response.data !== undefined) return response.data as DataOf<Name>;
  throw new Error(`${name} returned ${JSON.stringify(response)}`);
}
