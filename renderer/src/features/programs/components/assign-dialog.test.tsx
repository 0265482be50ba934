/*
 * Renders the assign dialog against a stubbed page bridge and checks it through its accessible
 * roles, labels and descriptions. One case covers how a contract is preselected and named, the
 * other the hint on an old start date and the link between reference values and a recipient. Each
 * case must stub the bridge before it opens the dialog, because the dialog reads through it as
 * soon as it renders.
 */
import { sampleSource } from '@shared/programs/testing/sample-source';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AssignDialog } from './assign-dialog';

signedIn();

/**
 * Opens with a company scope and the recipient's client already set, but no contract, so the
 * dialog has to find the contract itself.
 */
function openDialog(): void {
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
}

it('chooses the current contract, and calls one without a title so', async () => {
  const of = { client_id: 'anna', company_id: ACCOUNT.companyId };
  const contracts = [
    { ...of, id: 'old', title: 'Old', status: 'completed', start_date: '2020-01-01' },
    { ...of, id: 'current', title: null, status: 'active', start_date: '2026-01-01' },
  ];
  stubBridge({
    getClientContracts: async () => ok(contracts),
    // Here the untitled contract is titled by its id, "current", so the test fails if the dialog
    // shows that instead of the translated fallback.
    programTargets: async () =>
      ok(contracts.map((contract) => ({ ...contract, title: contract.title ?? contract.id }))),
    programStudioInstances: async () => ok({ instances: [] }),
    programStudioPending: async () => ok([]),
  });
  openDialog();
  const untitled = i18n.t('clients.contract.titleFallback');
  const contract = screen.getByRole('combobox', { name: i18n.t('programStudio.contract') });
  // The reads are asynchronous, so the choice appears only after some renders.
  await waitFor(() => expect(contract).toHaveTextContent(untitled));
  expect(screen.getByRole('button', { name: i18n.t('programStudio.assign') })).toBeEnabled();
});

it('asks about a day long past, and takes no values for nobody', async () => {
  stubBridge({
    programTargets: async () => ok([]),
    programStudioPending: async () => ok([]),
  });
  openDialog();
  const max = screen.getByLabelText('1RM (kg)');
  const start = screen.getByLabelText(i18n.t('programs.start_date'));
  fireEvent.change(start, { target: { value: '2020-01-04' } });
  expect(start).toHaveAccessibleDescription(i18n.t('clients.planList.longPast'));
  // The value has to arrive before the recipient is cleared, to show that the field was usable
  // until then.
  fireEvent.change(max, { target: { value: '140' } });
  expect(max).toHaveValue(140);
  fireEvent.blur(max);
  // Without a client, a company's dialog passes on no references, so the field itself disappears.
  fireEvent.click(screen.getByRole('button', { name: i18n.t('common.clear') }));
  expect(screen.queryByLabelText('1RM (kg)')).toBeNull();
});
