import { sampleSource } from '@shared/programs/testing/sample-source';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AssignDialog } from './assign-dialog';

signedIn();

it('asks about a day long past, and takes no values for nobody', async () => {
  stubBridge({
    programTargets: async () => ok([]),
    programStudioPending: async () => ok([]),
  });
  const close = () => {};
  render(
    <AssignDialog
      scope="company"
      source={sampleSource('program')}
      initial={{ clientId: 'anna' }}
      onAssigned={close}
      onClose={close}
    />,
    withCache(),
  );
  const max = screen.getByLabelText('1RM (kg)');
  const start = screen.getByLabelText(i18n.t('programs.start_date'));
  fireEvent.change(start, { target: { value: '2020-01-04' } });
  expect(start).toHaveAccessibleDescription(i18n.t('clients.planList.longPast'));
  fireEvent.change(max, { target: { value: '140' } });
  expect(max).toHaveValue(140);
  fireEvent.blur(max);
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.clear') }));
  expect(screen.queryByLabelText('1RM (kg)')).toBeNull();
});
