/*
 * Checks the first message that the inbox page proposes when a new submission is adopted, with and
 * without a first name. The stubbed bridge serves one submission, the test presses the two German
 * buttons, and the input handed to the adopt call is what gets compared.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { IntakeInboxPage } from './intake-inbox-page';

signedIn();

it.each([
  ['Ida', /^Hallo Ida, danke/],
  ['', /^Hallo, danke/],
])('greets "%s", whom it makes a client', async (first_name, greeting) => {
  const consent = { version: '1', accepted_at: '2026-08-01T08:00:00Z' };
  const submission = {
    ...{ id: 's', status: 'new', first_name, last_name: '', email: 'ida@post.example', lang: 'de' },
    ...{
      link_assign_trainer_ids: [],
      created_at: '2026-08-01T08:00:00Z',
      phone: null,
      match: null,
    },
    ...{ invitation: null, adopted: null, purge_at: null, answers: {} },
    ...{ consent: { privacy: consent, health: consent }, configuration_snapshot: null },
  };
  // The refusal does not matter to the test: the mock has recorded its arguments by then, and the
  // input is the second of them.
  const adopt = vi.fn(async (_id: string, _input: object) => ({
    success: false,
    error: 'Offline',
  }));
  stubBridge({
    intakeListSubmissions: async () => ok({ items: [submission] }),
    intakeGetSubmission: async () => ok(submission),
    intakeAdoptSubmission: adopt,
  });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  // The param selects the submission from the start, so no row has to be clicked before its detail
  // loads.
  render(<IntakeInboxPage params={{ submissionId: 's' }} />, withCache());
  await userEvent.click(await screen.findByRole('button', { name: 'Übernehmen' }));
  await userEvent.click(await screen.findByRole('button', { name: 'Klient aufnehmen' }));
  expect(adopt.mock.calls[0]?.[1]).toMatchObject({
    first_message: expect.stringMatching(greeting),
  });
});
