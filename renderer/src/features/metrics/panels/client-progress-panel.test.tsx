/*
 * Drives the progress panel through its log form while the stubbed IPC reports a weight entry, and
 * expects saving to be refused with a reason. The labels it searches for are the German ones.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ipc } from '@/lib/ipc';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientProgressPanel } from './client-progress-panel';

signedIn();

it('takes no weight for body fat once a scale sends the weight, and says why', async () => {
  stubBridge();
  // The index becomes `display_order`: weight gets 0, body fat 1.
  const metrics = ['body_weight', 'body_fat_pct'].map((key, display_order) => ({
    ...{ id: key, metric_key: key, name: key, display_order },
  }));
  const create = vi.fn();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      create,
      getPageAdvanced: async () =>
        ok(name === 'progressMetrics' ? { items: metrics, total: 2 } : { items: [], total: 0 }),
    }),
  });
  const fromScale = { id: 'scale', metric_key: 'body_weight', value_number: 83 };
  // Matches by suffix, so a key with a prefix before `body_weight` gets the reading too, while a
  // query for body fat alone gets none.
  vi.spyOn(ipc.clientActivity, 'metricEntries').mockImplementation(async ({ metricKeys }) =>
    ok(
      metricKeys.some((key) => key.endsWith('body_weight'))
        ? { items: [fromScale], total: 1 }
        : { items: [], total: 0 },
    ),
  );
  render(<ClientProgressPanel clientId="client" />, withCache());

  const log = await screen.findByRole('button', { name: 'Wert eintragen' });
  // The button may appear while still disabled, when a click would do nothing.
  await expect.poll(() => log.hasAttribute('disabled')).toBe(false);
  fireEvent.click(log);
  fireEvent.change(await screen.findByLabelText('Wert'), { target: { value: '16' } });
  fireEvent.click(screen.getByRole('button', { name: 'Speichern' }));
  expect((await screen.findByText(/kommt von einem Gerät/)).className).toContain('danger');
  expect(create).not.toHaveBeenCalled();
});
