/*
 * Tests the legal centre through its rendered buttons and texts, with the bridge to the main
 * process replaced by stubs. The cases cover accepting a document, withdrawing a permission, and
 * what happens when an answer is lost, wrong or delayed. Most of them follow the request ids or
 * the status that the stub reports next, since the screen is redrawn from that status after a
 * decision.
 */
import type { LegalAcceptanceRequest } from '@shared/legal/legal';
import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { LegalCenter } from './legal-center';

signedIn();
// The queries below look for English labels, so the language has to be set before the first
// render.
beforeAll(() => i18n.changeLanguage('en'));

/**
 * Serves as the requirement's own fields and as the document nested in it. It has no company, so
 * the form asks for one tick and no name.
 */
const document = {
  id: 'doc',
  sha256: 'hash',
  kind: 'terms',
  scope: 'general',
  company_id: null,
  title: 'Terms',
  text: 'The text',
  annexes: [],
  declaration: 'I agree',
};
/**
 * Waits for the button to appear, because the status arrives asynchronously.
 */
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

/**
 * Renders the centre with a single requirement, pending unless overridden. The overrides change
 * the requirement and not its nested document, and the bridge argument comes last so that it can
 * replace a default stub. The returned mock has no answer of its own; a test that accepts must
 * give it one.
 */
function show(requirement: object, status: object = {}, bridge: object = {}) {
  const legalAccept = vi.fn<(request: LegalAcceptanceRequest) => Promise<object>>();
  const requirements = [
    { ...document, status: 'pending', document, acceptance: null, ...requirement },
  ];
  const legalStatus = async () => ({
    success: true,
    data: { requirements, local_withdrawals: [], ...status },
  });
  stubBridge({ legalStatus, legalAccept, ...bridge });
  render(<LegalCenter />, withCache());
  return legalAccept;
}

/**
 * Answers with a receipt that echoes the id of the request, so it matches by default. The changes
 * are spread last, which lets a case break exactly one field.
 */
const receipt =
  (changes: object) =>
  async ({ id }: LegalAcceptanceRequest) => ({
    success: true,
    data: {
      id,
      actor_id: ACCOUNT.userId,
      document_id: 'doc',
      document_hash: 'hash',
      document,
      ...changes,
    },
  });

// Three of the four answers report success and yet must count as failures, because the receipt
// does not prove this acceptance.
it.each([
  ['a server failure', async () => ({ success: false, error: 'Down', status: 503 })],
  ['a receipt for another request', receipt({ id: 'other' })],
  ['a receipt for another text', receipt({ document: { ...document, sha256: 'other' } })],
  ['a withdrawn receipt', receipt({ withdrawn_at: '2026-01-01' })],
])('keeps the document open after %s, and retries with the same request id', async (_, first) => {
  // The first call gets the faulty answer and later calls get a matching receipt.
  const accept = show({}).mockImplementationOnce(first).mockImplementation(receipt({}));
  await press('Read');
  await userEvent.click(screen.getByLabelText('I agree'));
  await press('Accept');
  await screen.findByRole('alert');
  // Pressed without ticking the declaration again: a failure of this kind leaves the signature as
  // it was.
  await press('Accept');
  await screen.findByRole('button', { name: 'Read' });
  // Compares the whole request, so the document hash and the actor must be unchanged along with
  // the id.
  expect(accept.mock.calls[1]?.[0]).toEqual(accept.mock.calls[0]?.[0]);
});

it('withdraws a permission only after saying that its data is erased', async () => {
  const legalWithdraw = vi.fn(async () => ({ success: true, data: {} }));
  show(
    { kind: 'health_consent', scope: 'sleep', status: 'accepted', acceptance: { id: 'a' } },
    {},
    { legalWithdraw },
  );
  await press('Withdraw');
  // The first press just opens the question; nothing may have been sent yet.
  expect(legalWithdraw).not.toHaveBeenCalled();
  const question = within(screen.getByRole('alertdialog'));
  question.getByText(/erases the data/);
  await userEvent.click(question.getByRole('button', { name: 'Withdraw' }));
  await waitFor(() => expect(legalWithdraw).toHaveBeenCalledOnce());
});

it('consents anew after withdrawing a consent whose answer was lost', async () => {
  const permission = { ...document, kind: 'health_consent', scope: 'sleep' };
  // Stands for the server's memory. The stubs below change it, and the next status read reports
  // it.
  let state: object = { status: 'pending', acceptance: null };
  const requests: string[] = [];
  stubBridge({
    legalStatus: async () => ({
      success: true,
      data: {
        requirements: [{ ...permission, document: permission, ...state }],
        local_withdrawals: [],
      },
    }),
    // Stores the consent but answers with a failure, as when the reply is lost on its way back.
    // The refreshed status then shows "Accepted" all the same.
    async legalAccept({ id }: LegalAcceptanceRequest) {
      requests.push(id);
      state = { status: 'accepted', acceptance: { id } };
      return { success: false, error: 'Timeout' };
    },
    async legalWithdraw(id: string) {
      state = { status: 'withdrawn', acceptance: { id } };
      return { success: true, data: {} };
    },
  });
  render(<LegalCenter />, withCache());
  async function consent() {
    await userEvent.click(await screen.findByLabelText('I agree'));
    await press('Give consent');
    await screen.findByText('Accepted');
  }
  // A pending permission sits in the section that starts closed, so that has to be opened first.
  await press('Permissions not in use');
  await press('Read');
  await consent();
  await press('Withdraw');
  const question = within(screen.getByRole('alertdialog'));
  await userEvent.click(question.getByRole('button', { name: 'Withdraw' }));
  await screen.findByText('Withdrawn');
  await consent();
  // Two consents must carry two ids. Had the id of the unanswered request been kept, the second
  // consent would repeat it and the set would hold one.
  expect(new Set(requests).size).toBe(2);
});

it('shows a withdrawal that waits for the server, and not as a failure', async () => {
  const requirements = [
    { ...document, kind: 'health_consent', scope: 'sleep', status: 'accepted', document },
  ].map((each) => ({ ...each, acceptance: { id: 'receipt' } }));
  // Only the first read succeeds. The refresh after the withdrawal fails, so the text expected
  // below has to come from the status already in the cache.
  const legalStatus = vi
    .fn()
    .mockResolvedValueOnce({ success: true, data: { requirements, local_withdrawals: [] } })
    .mockResolvedValue({ success: false, error: 'Offline' });
  const legalWithdraw = async () => ({
    success: false,
    error: 'Offline',
    details: { is_pending: true },
  });
  stubBridge({ legalStatus, legalWithdraw });
  render(<LegalCenter />, withCache());
  await press('Withdraw');
  const question = within(screen.getByRole('alertdialog'));
  await userEvent.click(question.getByRole('button', { name: 'Withdraw' }));
  await screen.findByText('Withdrawn on this computer; the server has yet to confirm');
  // A withdrawal that is merely waiting raises no alert, and the button is gone so that it cannot
  // be sent twice.
  expect(screen.queryByRole('alert')).toBeNull();
  expect(screen.queryByRole('button', { name: 'Withdraw' })).toBeNull();
});

// The status is "withdrawn", which alone would bring the form back; the running erasure is what
// holds it off. The text itself stays readable.
it('offers no new consent while the erasure of a withdrawn one is running', async () => {
  show(
    { kind: 'health_consent', scope: 'sleep', status: 'withdrawn' },
    { erasures: [{ scope: 'sleep', status: 'deleting_media' }] },
  );
  await press('Read');
  screen.getByText(/The data is being erased/);
  screen.getByText('The text');
  expect(screen.queryByRole('checkbox')).toBeNull();
});
