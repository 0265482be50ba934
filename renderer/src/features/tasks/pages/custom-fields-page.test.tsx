/*
 * Drives the custom fields page from the filter to the saved field, and checks the key made from
 * the name and the target that is sent.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { CustomFieldsPage } from './custom-fields-page';

signedIn();

it.each([
  ['that another kind has', 'Job', 'job_2'],
  ['without a Latin letter', 'Рост', 'field'],
])('makes a field for what the list shows, also with a name %s', async (_, name, key) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // The stored field belongs to tasks only, yet its key `job` is taken for clients as well, hence
  // the expected `job_2`.
  const items = [{ id: '1', key: 'job', name: 'Job', field_type: 'text', applies_to: ['task'] }];
  const create = vi.fn(async (fields: object) => ok({ id: '2', ...fields }));
  stubBridge();
  vi.stubGlobal('api', {
    entity: () => ({ create, getPageAdvanced: async () => ok({ items, total: 1 }) }),
  });
  render(<CustomFieldsPage />, { wrapper: withCache().wrapper });
  await screen.findByText('Job');
  // Filtering by clients makes client the preset target of a new field.
  await userEvent.click(
    screen.getByRole('button', { name: i18n.t('tasks.customFields.filterClients') }),
  );
  // The page may show more than one button with this label; the first will do.
  const [add] = screen.getAllByRole('button', { name: i18n.t('tasks.customFields.create') });
  if (add) await userEvent.click(add);
  const pressTarget = () =>
    userEvent.click(
      screen.getByRole('button', { name: i18n.t('tasks.customFields.targets.client') }),
    );
  // The target is already chosen, so this press takes it away. Enter must then show the message
  // about the missing target, and the second press brings the target back.
  await pressTarget();
  await userEvent.type(screen.getByLabelText(i18n.t('common.name')), `${name}{Enter}`);
  await screen.findByText(i18n.t('tasks.customFields.noTarget'));
  await pressTarget();
  await userEvent.type(screen.getByLabelText(i18n.t('common.name')), '{Enter}');
  // Exactly one call also proves that the attempt without a target saved nothing.
  await waitFor(() => expect(create).toHaveBeenCalledOnce());
  expect(create.mock.lastCall?.[0]).toMatchObject({ name, key, applies_to: ['client'] });
});
