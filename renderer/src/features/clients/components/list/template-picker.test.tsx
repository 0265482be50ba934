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

let assigned = false;
const current = vi.hoisted(() => new Map<string, string[]>());

vi.mock('../../lib/current-templates', () => ({
  CURRENT_TEMPLATES: { workout: async () => new Map(current) },
}));
vi.mock('../../lib/assign-template', async (original) => ({
  ...(await original<object>()),
  async assignTemplate(cache: QueryClient, template: { id: string }, clientId: string) {
    // The second is still being written.
    if (clientId === 'felix') return new Promise(() => {});
    await new Promise((resolve) => setTimeout(resolve));
    current.set(clientId, [template.id]);
    await cache.invalidateQueries();
    assigned = true;
  },
}));

it('calls nobody left out who was given the template a moment ago', async () => {
  const items = [{ id: 'strength', name: 'Strength' }];
  const library = {
    getPageAdvanced: async () => ok({ items, total: 1 }),
    get: async () => ok(items[0]),
  };
  stubBridge({ getPageItem: async () => ok(null) });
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
  expect(screen.queryByText(/^Left out/)).toBeNull();
});
