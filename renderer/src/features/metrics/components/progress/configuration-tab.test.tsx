/*
 * Checks the switches that set what a client may see and log of a metric, against a stubbed entity
 * API. One test compares the rows created by two independent first settings; the other covers a
 * metric without a key.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ConfigurationTab } from './configuration-tab';

signedIn();

it('makes the same row as a colleague who sets the metric for the first time, too', async () => {
  stubBridge();
  const create = vi.fn(async (row: { readonly id?: string }) => ok(row));
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ create, getPageAdvanced }) });
  const definition = { id: 'steps', metric_key: 'steps', name: 'Steps' };
  const metrics = [{ definition, key: 'health.steps', name: 'Steps', setting: undefined }];
  // Each pass plays one person, with a cache of its own and no setting yet. Unmounting in between
  // leaves a single tree for the next lookup.
  for (const [index, name] of ['Ansehen', 'Eintragen'].entries()) {
    render(<ConfigurationTab clientId="client" metrics={metrics} />, withCache());
    fireEvent.click(await screen.findByRole('switch', { name }));
    // The row is created asynchronously after the click.
    await expect.poll(() => create.mock.calls.length).toBe(index + 1);
    cleanup();
  }
  const [own, theirs] = create.mock.calls.map(([row]) => row);
  const id = expect.stringMatching(/^[\da-f-]{36}$/);
  expect(own).toMatchObject({ id, client_can_view: true });
  // Equal ids from separate caches mean that the id does not depend on who comes first; a random
  // one would differ.
  expect(theirs).toMatchObject({ id: own?.id, client_can_log: true });
});

it('shows what a client sees of a metric that is only a name, and only lets it be switched off', async () => {
  stubBridge();
  const definition = { id: 'mood', metric_key: null, name: 'Laune' };
  const setting = { id: 'setting', metric_id: 'mood', client_can_view: true };
  const metrics = [{ definition, key: '', name: 'Laune', setting }];
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<ConfigurationTab clientId="client" metrics={metrics} />, withCache());
  const view = screen.getByRole('switch', { name: 'Ansehen', checked: true });
  const log = screen.getByRole('switch', { name: 'Eintragen', checked: false });
  // Viewing is on and can be switched off; logging is off and stays locked, as this metric has no
  // key.
  expect([view, log].map((each) => each.hasAttribute('disabled'))).toEqual([false, true]);
});
