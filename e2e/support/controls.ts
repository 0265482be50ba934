import type { Locator } from 'playwright-core';

export const press = (within: Pick<Locator, 'getByRole'>, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).click();

/** Opens a select and picks an option, whose list lies outside it. */
export async function choose(select: Locator, option: string | RegExp): Promise<void> {
  await select.click();
  await select.page().getByRole('option', { name: option }).first().click();
}
