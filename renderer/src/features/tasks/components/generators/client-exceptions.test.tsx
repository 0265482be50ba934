import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientExceptions } from './client-exceptions';

signedIn();

it('lists what holds for every generator too, and calls no snooze running that is over', async () => {
  const items = [
    { id: 'general', override_type: 'disabled' },
    { id: 'over', generator_id: 'g', override_type: 'snoozed', snooze_until: '2020-12-05T00:00Z' },
    {
      id: 'running',
      generator_id: 'g',
      override_type: 'snoozed',
      snooze_until: '2999-12-05T00:00Z',
    },
    { id: 'of another', generator_id: 'other', override_type: 'disabled' },
  ];
  const getPageAdvanced = async () => ok({ items, total: items.length });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  await showLanguage('en');
  render(<ClientExceptions generatorId="g" />, withCache());
  await screen.findByText('Excluded · all generators');
  screen.getByText(/^Snooze ended on/);
  screen.getByText(/^Snoozed until/);
  expect(screen.getAllByRole('listitem')).toHaveLength(3);
});
