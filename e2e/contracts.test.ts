/*
 * Takes the owner through the life of contracts: renewal, expiry, templates with locked goals,
 * payments and work without a server. Contracts are looked up by number in the server's database,
 * which yields the id to open them with and the client's name to find them by on other screens.
 * Tests that check several screens open them one after another in tabs, so `shownTab` stands for
 * whichever is in front at that moment. Some changes last from one test to the next, and `NC-1001`
 * is used by two of them.
 */
import { asRecord } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { expect, it, onTestFinished } from 'vitest';
import { choose, press, shownTab } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * Clicks a section inside the tab that is in front, so the contract has to be showing already.
 */
const showTab = (name: string) => shownTab(owner.page).getByRole('tab', { name }).click();

/**
 * Goes from the number to the contract and on to its client's profile.
 */
function contractNumbered(number: string) {
  const { database } = owner.server;
  const [contract] = database.find('client_contracts', (row) => row.contract_number === number);
  return {
    id: String(contract?.id),
    client: String(database.get('profiles', contract?.client_id)?.full_name),
  };
}

/** As a colleague would, of whose changes the application isn't told. */
function describeTemplate(name: string, description: string): void {
  const { documents, companyId } = owner.server;
  // Each match is written back whole with the new description on top, so its other fields stay as
  // they were. Templates under other names aren't part of the merge.
  const templates = documents.read('contract-templates', companyId);
  for (const [id, template] of Object.entries(templates)) {
    if (asRecord(template).name === name)
      documents.merge('contract-templates', companyId, {
        [id]: { ...asRecord(template), description },
      });
  }
}

it("renews a contract, which then shows in its history, the client's ribbon and the renewals", async () => {
  const { id, client } = contractNumbered('NC-1042');
  const old = await owner.openContract(id);
  await choose(old.getByLabel('Add trainer'), 'Ruben Ostermann');
  await old.getByRole('button', { name: 'Remove Ruben Ostermann' }).waitFor();
  await press(old, 'Renew');
  await owner.pictures('contract-renew');
  await press(old, 'Renew contract');
  // The successor takes the front, so `old` is hidden and `shownTab` now means the new contract.
  // The trainer added before the renewal has to be on it as well.
  await old.waitFor({ state: 'hidden' });
  await shownTab(owner.page).getByRole('button', { name: 'Remove Ruben Ostermann' }).waitFor();
  // Follows the link back, which makes `old` the visible tab again.
  await press(shownTab(owner.page), /^Renewed from/);
  await old.getByRole('button', { name: /^Renewed as/ }).waitFor();
  // Names match by part and without regard to case, so without `exact` the `Renewed as` button
  // would be counted too.
  expect(await old.getByRole('button', { name: 'Renew', exact: true }).count()).toBe(0);
  await showTab('History');
  await old.getByText('Status changed to Archived').waitFor();
  await owner.pictures('contract-history');

  const panel = await owner.openClientPanel(client, 'contract');
  await panel.getByText(/^4 contracts over/).waitFor();
  await panel.getByRole('article').getByText('Upcoming').waitFor();
  await owner.pictures('contract-ribbon');
  await (await owner.openClientPanel(client, 'profileData')).getByLabel('Beruf').waitFor();
  await owner.pictures('client-custom-fields');
  const renewals = await owner.openTab({ type: 'contract-renewals', title: 'Renewals' });
  const ended = renewals.getByRole('row', { name: client });
  // Its renewal is weeks away, and until then it runs.
  await expect.poll(() => ended.count()).toBe(2);
  await owner.pictures('contract-renewals');
  const names = () => renewals.locator('tbody td:first-child').allTextContents();
  // Works out the expected order from the names on screen before the header is clicked. `toSorted`
  // returns a copy, and `names` reads the column afresh at each poll.
  const byName = (await names()).toSorted(new Intl.Collator().compare);
  await renewals.getByRole('columnheader').first().getByRole('button').click();
  await expect.poll(names).toEqual(byName);
});

it('calls a contract that nobody closed at its end expired, on every screen', async () => {
  const { id, client } = contractNumbered('NC-1001');
  const contract = await owner.openContract(id);
  const end = contract.getByLabel('End', { exact: true });
  // Yesterday is the latest end that already lies in the past: on 10 May the field gets 9 May.
  // Leaving the field hands the date over.
  await end.fill(addDays(todayLocalKey(), -1));
  await end.blur();
  // `..` steps up to the element around the heading, so that the status beside the title is found
  // as well.
  const header = contract.getByRole('heading', { level: 1 }).locator('..');
  await header.getByText('Expired').waitFor();
  expect(await contract.getByLabel('Status').textContent()).toBe('Expired');
  const panel = await owner.openClientPanel(client, 'contract');
  await panel.getByRole('article').getByText('Expired').first().waitFor();
  const list = await owner.openTab({ type: 'admin-contracts' });
  await list.getByPlaceholder('Client or title').fill(client);
  await list.getByRole('row', { name: client }).getByText('Expired').first().waitFor();
  const renewals = await owner.openTab({ type: 'contract-renewals', title: 'Renewals' });
  await renewals.getByRole('row', { name: client }).getByText('Expired').first().waitFor();
  await owner.setLanguage('de');
  // Registered right after the switch, so English comes back even if the last wait fails. The
  // tests after this one look for English names.
  onTestFinished(() => owner.setLanguage('en'));
  await renewals.getByRole('row', { name: client }).getByText('Abgelaufen').first().waitFor();
});

it('keeps what is half typed while another tab of the contract is open', async () => {
  const contract = await owner.openContract(contractNumbered('NC-1001').id);
  await contract.getByLabel('End', { exact: true }).fill('2020-01-01');
  await showTab('Goals');
  await press(contract, 'Add goal');
  await contract.getByRole('textbox', { name: 'Goal' }).fill('Marathon');
  await showTab('Overview');
  // Each draft is read after a visit to the other section: the date here, the goal after going
  // back once more.
  expect(await contract.getByLabel('End', { exact: true }).inputValue()).toBe('2020-01-01');
  await showTab('Goals');
  expect(await contract.getByRole('textbox', { name: 'Goal' }).inputValue()).toBe('Marathon');
});

it('names the goal that a template will create locked', async () => {
  const page = await owner.openTab({ type: 'contract-templates', title: 'Templates' });
  await page.getByText('84 days').waitFor();
  await owner.pictures('contract-templates');
  await press(page, 'Abnehmen in 12 Wochen');
  await choose(page.getByRole('combobox', { name: /search/i }), contractNumbered('NC-1008').client);
  await page.getByLabel('Duration in days').fill('90');
  // The colleague's change comes while 90 days are typed but not saved. Saving has to keep both,
  // the new description and the 90, rather than put back the description that was loaded earlier.
  describeTemplate('Abnehmen in 12 Wochen', 'Von einer Kollegin');
  await press(page, 'Save');
  // This hint stands as long as there are unsaved edits, so its going away marks the end of the
  // save, and the fields can be read.
  await page.getByText('Save the template before').waitFor({ state: 'hidden' });
  expect(await page.getByLabel('Description').inputValue()).toBe('Von einer Kollegin');
  expect(await page.getByLabel('Duration in days').inputValue()).toBe('90');
  await page.getByText(/^Locked until.*Wunschgewicht/).waitFor();
  await page.getByText(/^A contract is being prepared/).waitFor();
  await owner.pictures('contract-template');
  await press(page, 'Apply to client');
  await showTab('Goals');
  const goal = shownTab(owner.page).getByRole('listitem').filter({ hasText: 'Wunschgewicht' });
  await goal.getByText('Locked', { exact: true }).waitFor();
  // Checked after `Locked` has appeared, as a list still loading would have no progress bar
  // either.
  expect(await goal.getByRole('progressbar').count()).toBe(0);
  await owner.pictures('contract-goals');
});

it('shows the stored target of a goal again instead of one that is no number', async () => {
  const page = await owner.openTab({ type: 'contract-templates', title: 'Templates' });
  await press(page, 'Abnehmen in 12 Wochen');
  const target = page.getByLabel('Target').first();
  // End puts the cursor behind the stored 75, so the field then holds `75-80`. A number input
  // reports text that it can't read as an empty value, hence the empty string below.
  await target.press('End');
  await target.pressSequentially('-80');
  expect(await target.inputValue()).toBe('');
  await target.press('Tab');
  expect(await target.inputValue()).toBe('75');
});

it('connects the payment account, publishes an offer and refunds a purchase', async () => {
  const { page } = owner;
  // The link would open the machine's own browser; the test visits it instead.
  await page.evaluate(() => {
    // Keeps the address on the body instead of opening it, where the test can wait for it as an
    // attribute.
    window.open = (url) => {
      document.body.dataset.opened = String(url);
      return null;
    };
  });
  const payments = await owner.openTab({ type: 'admin-payments', title: 'Payments' });
  await press(payments, 'Connect account');
  // `getAttribute` waits for the attribute to appear, so the request isn't sent before the
  // application has asked for the link to be opened.
  await fetch(String(await page.locator('body[data-opened]').getAttribute('data-opened')));

  // Coming back from the browser queries the status at once.
  await page.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));
  await press(payments, 'New offer');
  await payments.getByLabel('Title').fill('Laufplan');
  await payments.getByLabel('Price').fill('49.90');
  await owner.pictures('payments-offer');
  await press(payments, 'Create offer');
  // The price was typed with a point and is shown with a comma.
  const offer = payments.getByRole('listitem').filter({ hasText: '49,90 EUR per month' });
  await press(offer, 'Publish');
  await press(offer, 'Copy link');
  await page.getByText('Link copied').waitFor();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
    /\/coaching\/[\w-]{36}$/,
  );

  const purchase = payments.getByRole('row').nth(1);
  await press(purchase, 'Refund');
  // The same label again, this time in the dialog that asks for confirmation.
  await press(page.getByRole('alertdialog'), 'Refund');
  await purchase.getByText('Refunded').waitFor();
  await payments.getByRole('button', { name: 'Open dashboard' }).waitFor();
  await owner.pictures('payments');
});

it('keeps edits made offline, and the dates of a renewal that fails', async () => {
  const { id } = contractNumbered('NC-1002');
  const { database } = owner.server;
  const page = await owner.openContract(id);
  await owner.server.goOffline();
  await page.getByLabel('Title').fill('Im Zug geändert');
  await page.getByLabel('Title').press('Enter');
  await page.getByRole('heading', { name: 'Im Zug geändert' }).waitFor();
  // Counts 1 only if the title field itself has the focus, so saving with Enter mustn't take the
  // cursor away.
  expect(await page.getByLabel('Title').and(page.locator(':focus')).count()).toBe(1);
  await showTab('Custom fields');
  await page.getByLabel('Empfohlen von').fill('Mara');
  // Unlike the two edits before it, a renewal isn't kept for later: without the server it has to
  // fail with an alert in the form, and the chosen end has to stay.
  await press(page, 'Renew');
  await page.getByLabel('New end').fill('2040-06-30');
  await press(page, 'Renew contract');
  await page.getByRole('form').getByRole('alert').waitFor();
  expect(await page.getByLabel('New end').inputValue()).toBe('2040-06-30');
  await owner.pictures('contract-offline');

  await owner.server.goOnline();
  // Reads both edits together. The length has to be exactly 1, so a value that was sent twice and
  // stored twice would fail.
  const saved = () => [
    database.get('client_contracts', id)?.title,
    database.find('custom_field_values', ({ value }) => value === 'Mara').length,
  ];
  await expect.poll(saved).toEqual(['Im Zug geändert', 1]);
});
