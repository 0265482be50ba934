/*
 * Tests the intake requests as an owner, through the main process and a test server: publishing a
 * link, reading the inbox and adopting a submission. The tests share one session, and each writes
 * the survey it needs.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { staffSession } from '@main/testing/staff-session';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { asArray, asRecord } from '@shared/core/guards';
import { expect, it } from 'vitest';

const staff = staffSession('owner');

it('publishes a link once the privacy policy is set, and saves its QR code', async () => {
  const { desktop } = staff.app;
  const survey = staff.write('surveys', { name: 'Start', is_active: true });
  const input = { survey_id: survey.id, label: 'Plakat', access_code: 'ELBE' };
  // Without a privacy address the server refuses the link. The same input succeeds once the
  // setting is saved.
  expect(await staff.ask('intake:links:create', input)).toMatchObject({
    status: 422,
    code: 'INTAKE_LINK_INVALID',
    details: { reason: 'privacy_url_missing' },
  });
  await staff.data('intake:settings:update', { privacy_url: 'https://a.example' });
  const link = await staff.data('intake:links:create', input);
  expect(link).toMatchObject({ label: 'Plakat', has_access_code: true });

  // No path is queued for the dialog, which therefore ends without a choice. That counts as
  // success with `false`.
  expect(await staff.ask('intake:links:saveQr', link.id, 'a/b')).toEqual({
    success: true,
    data: false,
  });
  const path = join(temporaryFolder(), 'qr.png');
  desktop.dialogs.saved.push(path);
  // No size is given, so the width of 1024 read below is the default. The slash in the proposed
  // name does no harm.
  expect(await staff.ask('intake:links:saveQr', link.id, 'a/b')).toEqual({
    success: true,
    data: true,
  });
  // A PNG's width is at byte 16.
  expect(readFileSync(path).readUInt32BE(16)).toBe(1024);
});

// The page of a proxy is reduced to its status, and a 200 without `items` is a failure too.
it.each([
  ["a proxy's error page", { status: 502, body: '<html>' }, { error: 'API 502', status: 502 }],
  ['a record without a list', { status: 200, body: {} }, { error: 'Unexpected server response' }],
])('never takes %s for an empty inbox', async (_reply, answer, failure) => {
  staff.app.server.faults.next('GET /api/v2/staff/intake-submissions', { answer });
  expect(await staff.ask('intake:submissions:list')).toEqual({ success: false, ...failure });
});

it('takes back a former client with the height known already, which is no news to the trainer', async () => {
  const { server } = staff.app;
  const survey = staff.write('surveys', { name: 'Start', is_active: true });
  await staff.data('intake:settings:update', { privacy_url: 'https://a.example' });
  const link = await staff.data('intake:links:create', { survey_id: survey.id, label: 'Plakat' });
  const person = { first_name: 'Nora', last_name: 'Feldkamp', email: 'nora@post.example' };
  // The former profile has the same name and address as the person who submits the form below.
  const former = staff.write('profiles', { ...person, height_cm: 168 });
  // Sent straight to the public endpoint, as a prospect would, without the staff session.
  const { status } = await fetch(`${server.url}/api/v2/public/intake/${link.id}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...person, answers: {} }),
  });
  expect(status).toBe(201);
  const { items } = await staff.data('intake:submissions:list');
  const [submission] = asArray(items).map(asRecord);
  await staff.data('intake:submissions:adopt', submission?.id, { mode: 'new' });
  // One change event arrives, and its `news` is empty: the known height must not be announced as
  // new.
  expect(await staff.events('sync:changes:survey_responses')).toMatchObject([{ news: [] }]);
  expect(server.database.get('profiles', former.id)).toMatchObject({ height_cm: 168 });
});
