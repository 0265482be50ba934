/*
 * Opens the insights of four clients in one signed-in trainer session and reads what each tab
 * says: one with full records, one without a daily pulse, one without a watch and one viewed
 * offline. A test goes from tab to tab with `show` and narrows to a region with `card`. Most
 * checks are plain waits, so a text that never appears fails the test by running into the time
 * limit.
 */
import type { Locator } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/**
 * Without `exact`, Playwright matches names as case-insensitive substrings, so "Load" would also
 * fit a longer name that contains it.
 */
const card = (pack: Locator, name: string) => pack.getByRole('region', { name, exact: true });
const show = (pack: Locator, name: string) => pack.getByRole('tab', { name, exact: true }).click();

it('shows every tab of a client with a watch, over the chosen period', async () => {
  const pack = await trainer.openClientPanel('Felix', 'insightsPack');
  await card(pack, 'Fitness age')
    .getByText(/actual \d+/)
    .waitFor();
  await pack.getByText('3 months').click();
  // Exactly two digits fit between the spaces: "from 84 days" passes, "from 7 days" does not.
  await card(pack, 'Session density')
    .getByText(/from \d\d days/)
    .waitFor();
  await trainer.pictures('insights-training');

  for (const [tab, text] of [
    ['Nutrition', /\d\d readings/],
    ['Dose timing', /\d+ of \d{3,} doses/],
    ['Patterns', 'Median sleep'],
    ['Load', 'Daily strain today'],
    ['Consistency', 'days with a session of planned days'],
    ['Recovery', /Nights with readings: \d\d /],
    ['Behaviour', /days with “Trained”, recovery/],
    ['Digest', /On days with more HRV/],
  ] as const) {
    await show(pack, tab);
    // A pattern may match several elements in the panel, and waiting on more than one is an error,
    // hence `first()`.
    await pack.getByRole('tabpanel').getByText(text).first().waitFor();
  }
});

it('falls back on the load of the sessions without a daily pulse', async () => {
  const pack = await trainer.openClientPanel('Aylin', 'insightsPack');
  await show(pack, 'Load');
  await card(pack, 'Load and recovery')
    .getByText(/^Median/)
    .waitFor();
  await trainer.pictures('insights-load');

  const why = pack.getByRole('button', { name: /^Why\?/ }).first();
  await why.click();
  await trainer.page.getByRole('dialog', { name: 'What load means' }).waitFor();
  await trainer.page.keyboard.press('Escape');
  // Closing the dialog must hand the focus back to the button that opened it.
  await expect.poll(() => why.evaluate((button) => button === document.activeElement)).toBe(true);
});

it('says why a card has no figures for a client without a watch', async () => {
  const pack = await trainer.openClientPanel('Ole Pfeiffer', 'insightsPack');
  for (const [tab, text] of [
    ['Training', 'Trends need 3 more sessions'],
    ['Patterns', 'No sleep was recorded'],
    ['Recovery', 'Connect a watch'],
    ['Digest', 'No records in this period'],
  ] as const) {
    await show(pack, tab);
    await pack.getByRole('tabpanel').getByText(text).waitFor();
  }
});

it('shows load and consistency offline, and says that recovery is missing', async () => {
  // The client is opened once while the server can still be reached, before the connection is cut.
  await trainer.openClient('Theresa von der Heide');
  await trainer.server.goOffline();
  onTestFinished(() => trainer.server.goOnline());
  const pack = await trainer.openClientPanel('Theresa von der Heide', 'insightsPack');
  await pack.getByText('Recovery and daily strain could not be loaded').waitFor();
  await show(pack, 'Consistency');
  await card(pack, 'The four axes').waitFor();
  await show(pack, 'Load');
  await card(pack, 'Training load from sessions').getByText('No sessions logged yet').waitFor();
  // `count()` does not wait, so it comes last, when the earlier waits have proved that the cards
  // are drawn.
  expect(await pack.getByText('Sync the watch').count()).toBe(0);
});
