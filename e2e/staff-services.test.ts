/*
 * Calls the application's bridge straight from the page instead of clicking through it, and checks
 * the answers together with what the server has recorded. Both tests are about doing something
 * once: a submission can't be adopted again, and overlapping calls lead to a single request.
 */
import { expect, it } from 'vitest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it('creates an intake link with its QR code, and adopts a submission once', async () => {
  trainer.server.hints.muted = true;
  const seen = await trainer.page.evaluate(async () => {
    const api = window.desktopApi;
    const inbox = await api?.intakeListSubmissions({ status: 'new' });
    const submission = inbox?.success ? inbox.data?.items[0] : undefined;
    // Fails with a clear message when the test data has no new submission.
    if (!api || !submission) throw new Error('The inbox is empty');

    const link = await api.intakeCreateLink({ survey_id: submission.survey_id, label: 'Flyer' });
    const qr = await api.intakeLinkQr((link.success && link.data?.id) || '', 256);
    const image = new Image();
    image.src = (qr.success && qr.data?.dataUrl) || '';
    // Rejects when the data is no readable image, so the width below belongs to a QR code that can
    // really be shown.
    await image.decode();

    const adopt = () =>
      api.intakeAdoptSubmission(submission.id, {
        mode: 'new',
        assign_trainer_ids: submission.link_assign_trainer_ids,
        send_invitation: true,
        copy_phone: true,
      });
    // Its success shows in the roster: the client is there, belongs to this trainer through the
    // link's assignment, and has the copied phone number. The same call afterwards has to end in a
    // conflict.
    await adopt();
    const roster = await api.getClientRoster({ search: submission.email });
    return { qrWidth: image.naturalWidth, roster, again: await adopt() };
  });
  expect(seen).toMatchObject({
    qrWidth: 256,
    roster: {
      data: { items: [{ firstName: 'Marlene', isMine: true, phone: expect.any(String) }] },
    },
    again: { status: 409, code: 'INTAKE_ADOPT_CONFLICT', details: { reason: 'already_adopted' } },
  });
});

it('prepares a client with one request when two calls overlap', async () => {
  const company_id = String(trainer.server.database.find('companies')[0]?.id);
  // Both calls start before either is awaited. Promise.all keeps their order, so the first
  // succeeds and the second is turned away, and the journal shows that it never reached the
  // server.
  const responses = await trainer.page.evaluate(
    (input) => Promise.all([1, 2].map(() => window.desktopApi?.prepareClient(input))),
    { company_id, email: 'neu@mail.example' },
  );
  expect(responses).toMatchObject([{ success: true }, { code: 'CLIENT_PREPARATION_PENDING' }]);
  expect(trainer.server.journal.of('POST /api/v1/clients/pre-create')).toHaveLength(1);
});
