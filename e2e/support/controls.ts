import type { Locator, Page } from 'playwright-core';

/** A page, or a part of one. */
export type Within = Pick<Locator, 'getByRole'>;

export const button = (within: Within, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true });

export const press = (within: Within, name: string | RegExp) => button(within, name).click();

/** Presses a button that closes its window, often before the press is acknowledged. */
export async function pressToClose(window: Page, name: string | RegExp): Promise<void> {
  const pressed = press(window, name).catch(() => undefined);
  await Promise.all([window.waitForEvent('close'), pressed]);
}

export const combobox = (within: Within, name: string): Locator =>
  within.getByRole('combobox', { name, exact: true });

/** The content of the active tab. */
export const shownTab = (page: Page): Locator =>
  page.locator('[role="tabpanel"][aria-labelledby^="tab:"]:visible');

/** A panel of the client's workspace that is on screen, with its content in view. */
export async function expandPanel(
  workspace: Pick<Locator, 'locator'>,
  id: string,
): Promise<Locator> {
  const panel = workspace.locator(`[data-client-panel="${id}"]`);
  const toggle = panel.getByRole('button').first();
  if ((await toggle.getAttribute('aria-expanded')) === 'false') await toggle.click();
  await panel.evaluate((element) => element.scrollIntoView());
  return panel;
}

/** Opens a select and picks an option, whose list is outside it. */
export async function choose(select: Locator, option: string | RegExp): Promise<void> {
  await select.click();
  await select.page().getByRole('option', { name: option }).first().click();
}

/**
 * Drags a library's template onto a folder that may just have been made. `dragTo` presses before it
 * waits for its target, and no drag starts while the library is saving or once the card has moved.
 */
export async function dragIntoFolder(template: Locator, folder: Locator): Promise<void> {
  const page = template.page();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await folder.waitFor();
  await template.and(page.locator('[draggable="true"], [draggable="true"] *')).dragTo(folder);
}

/**
 * Acts, and returns once its failure is reported by a toast, of which there may be only one. It
 * lasts four seconds, which a busy machine can spend on the action alone.
 */
export async function expectErrorToast(
  page: Page,
  act: () => Promise<unknown>,
  hasText: string | RegExp = '',
): Promise<void> {
  const toast = page.locator('[data-sonner-toast][data-type="error"]').filter({ hasText });
  await Promise.all([toast.waitFor(), act()]);
}
