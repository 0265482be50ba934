/*
 * Tests the template picker from choosing a template to the notes about who is left out or
 * affected. The bridge and the `api` global are stubbed, and the lookup of current templates and
 * the write are mocked, while the rest of the assignment module stays real. The first test follows
 * a run that is still going on; the second only chooses a template and reads the notes, without
 * assigning anything.
 */
import type { QueryClient } from '@tanstack/react-query';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { TemplatePicker } from './template-picker';

signedIn();
beforeAll(() => showLanguage('en'));

/**
 * Set as the last step of the mocked write, so the first test can wait until the caches have been
 * refreshed.
 */
let assigned = false;
/**
 * vi.mock is moved above the imports, so what its factory uses is created with vi.hoisted to exist
 * by then. Maps a client id to the ids of the templates that client holds.
 */
const current = vi.hoisted(() => new Map<string, string[]>());

vi.mock('../../lib/current-templates', () => ({
  CURRENT_TEMPLATES: {
    // Returns a copy for each read. Handing out the same Map would let a later `set` change data
    // that is already cached.
    workout: async () => new Map(current),
    supplement: async () => new Map(),
  },
}));
// Replaces only the write; the picker also imports its entity tables from this module and needs
// the real ones.
vi.mock('../../lib/assign-template', async (original) => ({
  ...(await original<object>()),
  // Aylin's write succeeds and Felix's never settles, so the run stays busy while the test looks
  // at the dialog.
  async assignTemplate(cache: QueryClient, template: { id: string }, clientId: string) {
    // The second is still being written.
    if (clientId === 'felix') return new Promise(() => {});
    // Lets a timer turn pass, so that the write does not finish in the same tick as the click.
    await new Promise((resolve) => setTimeout(resolve));
    // The new holder has to be recorded before the queries are invalidated, or the refetch would
    // still read the old state.
    current.set(clientId, [template.id]);
    await cache.invalidateQueries();
    assigned = true;
  },
}));

/**
 * Active with a start date, which is enough for a client not to be listed as uncontracted.
 */
const CONTRACT = { id: 'contract', status: 'active', start_date: '2026-01-01' };

it('calls nobody left out who was given the template a moment ago', async () => {
  const items = [{ id: 'strength', name: 'Strength' }];
  const library = {
    getPageAdvanced: async () => ok({ items, total: 1 }),
    get: async () => ok(items[0]),
  };
  stubBridge({ getPageItem: async () => ok(null), getClientContracts: async () => ok([CONTRACT]) });
  vi.stubGlobal('api', { entity: () => library });
  const clients = [
    { id: 'aylin', name: 'Aylin' },
    { id: 'felix', name: 'Felix' },
  ];
  render(<TemplatePicker items={clients} onClose={vi.fn()} />, withCache());
  await userEvent.click(await screen.findByRole('combobox', { name: 'Choose a template' }));
  await userEvent.click(await screen.findByRole('option', { name: 'Strength' }));
  await userEvent.click(screen.getByRole('button', { name: 'Assign' }));
  await vi.waitFor(() => expect(assigned).toBe(true));
  // Aylin now holds the template and the queries have been refetched, yet she must not be named
  // among those left out while Felix is still being written.
  expect(screen.queryByText(/^Left out/)).toBeNull();
});

it('says of each what a single client’s panels would: no contract, a doubled dose, a feature that is off', async () => {
  // Spread into both the template's item and the item of Mia's plan, so name and rhythm agree and
  // the dose counts as doubled.
  const magnesium = { name: 'Magnesium', rrule_string: 'FREQ=DAILY' };
  // Rows by entity name; an entity not listed here answers with an empty page.
  const rows: Record<string, object[]> = {
    supplementTemplates: [{ id: 'sleep', name: 'Sleep' }],
    supplementTemplateItems: [{ id: 'a', template_id: 'sleep', ...magnesium }],
    supplementPlans: [{ id: 'plan', user_id: 'mia', status: 'active', start_date: '2026-01-01' }],
    supplementPlanItems: [{ id: 'b', plan_id: 'plan', user_id: 'mia', ...magnesium }],
  };
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      // Ignores every filter and returns all rows of the entity, so the rows carry matching ids
      // themselves.
      getPageAdvanced: async () => ok({ items: rows[name] ?? [], total: rows[name]?.length ?? 0 }),
      get: async () => ok(rows[name]?.[0]),
    }),
  });
  stubBridge({
    getPageItem: async () => ok(null),
    getTemplateLibraryMetadata: async () => ok({ itemCounts: {} }),
    // One client per note: Ben has no contract, Kim has supplements switched off, and Mia has the
    // contract and the feature but already takes magnesium.
    getClientContracts: async (id: string) => ok(id === 'ben' ? [] : [CONTRACT]),
    getClientFeatureSettings: async (id: string) => ok({ supplements: id !== 'kim' }),
  });
  // The ids are the names in lower case, which is what the stubs above compare with.
  const clients = ['Ben', 'Mia', 'Kim'].map((name) => ({ id: name.toLowerCase(), name }));
  render(<TemplatePicker items={clients} onClose={vi.fn()} />, withCache());
  await userEvent.click(await screen.findByRole('radio', { name: 'Supplements' }));
  await userEvent.click(await screen.findByRole('combobox', { name: 'Choose a template' }));
  await userEvent.click(await screen.findByRole('option', { name: 'Sleep' }));
  // The number in brackets and the end anchor make sure that each note names this one client and
  // nobody else.
  await screen.findByText(/^Left out, no active or pending contract \(1\): Ben$/);
  await screen.findByText(/taken twice \(1\): Mia$/);
  await screen.findByText(/switched off in their app \(1\): Kim$/);
});
