/*
 * Runs the templates page against a stubbed bridge and checks that neither a chosen date nor stale
 * terms slip into a contract. Each test stubs the bridge and the global `api` before it renders,
 * since the page begins to read at once. Some tests then change what the stub returns, as if a
 * colleague had edited the template, and wait for the page to catch up. The others edit fields and
 * look at what is saved, or that nothing is.
 */
import { todayLocalKey } from '@shared/text/format-date';
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ContractTemplatesPage } from './contract-templates-page';

signedIn();

it('begins anew with the contract that another template is for', async () => {
  // The names serve as ids too, so `Race` below is both the parameter and the text to wait for.
  const templates = ['Base', 'Race'].map((name) => ({ id: name, name, goal_seeds: [] }));
  stubBridge({
    listContractTemplates: async () => ok({ templates }),
    getClientContracts: async () => ok([]),
  });
  // An empty page answers whatever entity is asked for, so these reads settle without rows.
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const { rerender } = render(
    <ContractTemplatesPage params={{ templateId: 'Base' }} />,
    withCache(),
  );
  // Looked up afresh each time: another template gives the panel another key, and React then
  // replaces the field by a new element.
  const start = () => screen.findByLabelText(i18n.t('common.start'));
  fireEvent.change(await start(), { target: { value: '2031-01-20' } });
  expect(await start()).toHaveValue('2031-01-20');
  // `getByText` throws when nothing matches, so the line after this one is itself the check that a
  // start in the past brings up the hint.
  fireEvent.change(await start(), { target: { value: '2020-01-20' } });
  screen.getByText(i18n.t('contracts.detail.coversPast'));
  rerender(<ContractTemplatesPage params={{ templateId: 'Race' }} />);
  await screen.findByDisplayValue('Race');
  // Read only after `Race` is on display; before that, the field could still be the one of `Base`.
  expect(await start()).toHaveValue(todayLocalKey());
});

it('gives the next client a contract from today, not from the day chosen for the one before', async () => {
  const items = [{ id: 'ann' }];
  stubBridge({
    listContractTemplates: async () =>
      ok({ templates: [{ id: 'Base', name: 'Base', goal_seeds: [] }] }),
    getClientContracts: async () => ok([]),
    getClientRoster: async () => ok({ items, total: 1 }),
    applyContractTemplate: async () => ok({ contract_id: 'new' }),
  });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<ContractTemplatesPage params={{ templateId: 'Base' }} />, withCache());
  const start = await screen.findByLabelText(i18n.t('common.start'));
  // Fired before a client is picked, so that the far date is in place when the contract is made.
  fireEvent.change(start, { target: { value: '2031-01-20' } });
  const client = screen.getByRole('combobox', { name: i18n.t('clientPicker.search') });
  await userEvent.click(client);
  await screen.findByRole('option');
  // The arrow key marks the one client in the list, and Tab takes it and moves on to the start
  // date.
  await userEvent.keyboard('{ArrowDown}{Tab}');
  expect(start).toHaveFocus();
  fireEvent.click(
    screen.getByRole('button', { name: i18n.t('contracts.templates.applyToClient') }),
  );
  // The template is applied asynchronously, so the emptied picker is polled for; it is the sign
  // that the panel has reset itself.
  await expect.poll(() => client).toHaveValue('');
  // `start` is still the element found at the beginning, so the date must have been reset in that
  // very field.
  expect(start).toHaveValue(todayLocalKey());
});

it('shows what a colleague has changed since, or a contract would begin with other terms', async () => {
  // The stub reads `name` when it is called, so every fetch returns the value of that moment.
  let name = 'Twelve weeks';
  stubBridge({
    listContractTemplates: async () => ok({ templates: [{ id: 'Base', name, goal_seeds: [] }] }),
    getClientContracts: async () => ok([]),
  });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<ContractTemplatesPage params={{}} />, withCache());
  const listed = await screen.findByRole('button', { name: 'Twelve weeks' });
  // Changed after the list was loaded: only a new fetch on opening the template can bring this
  // name into the editor.
  name = 'Ten weeks';
  fireEvent.click(listed);
  await screen.findByDisplayValue('Ten weeks');
  name = 'Eight weeks';
  // TanStack Query listens for this event and refetches when the window is visible again. `void`
  // drops the boolean that `dispatchEvent` returns, so `act` gets a callback without a result.
  act(() => void dispatchEvent(new Event('visibilitychange')));
  await screen.findByDisplayValue('Eight weeks');
});

it('keeps the goals that a colleague has added since', async () => {
  // The metric key repeats the title given here, so the goal keeps the key `Weight` when its title
  // is edited below.
  const seed = (title: string) => ({ metric_key: title, title, target_value: 70 });
  const template = { id: 'Base', name: 'Base', goal_seeds: [seed('Weight')] };
  const update = vi.fn(async () => ok(template));
  stubBridge({
    listContractTemplates: async () => ok({ templates: [template] }),
    getClientContracts: async () => ok([]),
    updateContractTemplate: update,
  });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<ContractTemplatesPage params={{ templateId: 'Base' }} />, withCache());
  const title = await screen.findByDisplayValue('Weight');
  fireEvent.change(title, { target: { value: 'Body weight' } });
  // The colleague's goal arrives while the editor holds an unsaved title. Saving has to send both:
  // the edit to the first goal and the second goal that the editor had not shown at first.
  template.goal_seeds = [seed('Weight'), seed('Waist')];
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  // `lastCall` is undefined until the save gets through, hence the poll. `toMatchObject` ignores
  // further fields, but an array must have the same length, so exactly two goals are sent.
  await expect
    .poll(() => update.mock.lastCall)
    .toMatchObject(['Base', { goal_seeds: [{ title: 'Body weight' }, { title: 'Waist' }] }]);
});

it('asks for the target of a goal, which a client would otherwise pursue without one', async () => {
  // Only the target is missing; metric and title are filled in, so the message can have no other
  // cause.
  const goal_seeds = [{ metric_key: 'body_weight', title: 'Weight', target_value: null }];
  const update = vi.fn();
  stubBridge({
    listContractTemplates: async () =>
      ok({ templates: [{ id: 'Base', name: 'Base', goal_seeds }] }),
    getClientContracts: async () => ok([]),
    updateContractTemplate: update,
  });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<ContractTemplatesPage params={{ templateId: 'Base' }} />, withCache());
  // The edit makes the template differ from the stored one, so that there is something to save.
  fireEvent.change(await screen.findByDisplayValue('Weight'), { target: { value: 'Body weight' } });
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.save') }));
  // Waiting for the message comes first: straight after the click, the check below would pass even
  // if a save were about to start.
  await screen.findByText(i18n.t('contracts.templates.goalIncomplete'));
  expect(update).not.toHaveBeenCalled();
});
