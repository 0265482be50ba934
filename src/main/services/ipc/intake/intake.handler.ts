/*
 * Serves the staff's requests about public intake links, submissions and company settings.
 * Arguments are checked by a schema before `run` sees them, and `run` then calls an endpoint
 * directly or hands over to an intake service. The table itself keeps no state, and a failure
 * passes through the handler that `fail` builds for the action.
 */
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import { adoptSubmission, rejectSubmission } from '../../intake/adopt-submission';
import { createPublicLink } from '../../intake/create-public-link';
import * as input from '../../intake/intake-input';
import { readIntakeSettings, updateIntakeSettings } from '../../intake/intake-settings';
import { linkQrDataUrl, saveLinkQr } from '../../intake/link-qr';
import { deleteRecord, fetchList, fetchRecord } from '../../sdk/call-endpoint';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { messageFirst, namingAccountChange } from '../server-failure';

/**
 * Paths without a method: a request puts its own in front, as in `PATCH ${LINKS}/:id`, and
 * `params` fills in the `:id`.
 */
const LINKS = '/api/v2/staff/survey-public-links';
const SUBMISSIONS = '/api/v2/staff/intake-submissions';

/**
 * Puts the action into the failure's prefix: `fail('qr')` gives `[IntakeIPC] qr failed:`.
 */
const fail = (action: string) => namingAccountChange(messageFirst(`[IntakeIPC] ${action} failed:`));

/** Public intake links and what prospects send through them. None of it is mirrored. */
export class IntakeIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    intakeListLinks: {
      label: 'Failed to load public links',
      args: z.tuple([z.guid().optional()]),
      run: ([survey_id]) => fetchList(`GET ${LINKS}`, { query: { survey_id } }),
      failure: fail('list links'),
    },
    intakeCreateLink: {
      label: 'Failed to create the public link',
      args: z.tuple([input.createLinkInput]),
      run: ([body]) => createPublicLink(body),
      failure: fail('create link'),
    },
    intakeUpdateLink: {
      label: 'Failed to save the public link',
      args: z.tuple([z.guid(), input.updateLinkInput]),
      run: ([id, body]) => fetchRecord(`PATCH ${LINKS}/:id`, { params: { id }, body }),
      failure: fail('update link'),
    },
    intakeDeleteLink: {
      label: 'Failed to delete the public link',
      args: z.tuple([z.guid()]),
      run: ([id]) => deleteRecord(`DELETE ${LINKS}/:id`, { id }),
      failure: fail('delete link'),
    },
    intakeLinkQr: {
      label: 'Failed to render the QR code',
      args: z.tuple([z.guid(), input.qrSize]),
      run: async ([id, size]) => ({ dataUrl: await linkQrDataUrl(id, size) }),
      failure: fail('qr'),
    },
    intakeSaveLinkQr: {
      label: 'Failed to save the QR code',
      args: z.tuple([z.guid(), input.qrName, input.qrSize]),
      // The window is passed on for the save dialog. Closing that without a choice is an answer of
      // `false`, not a failure.
      run: ([id, name, size], { window }) => saveLinkQr(window, id, name, size),
      failure: fail('save qr'),
    },
    intakeListSubmissions: {
      label: 'Failed to load the intake inbox',
      // A function instead of a tuple, because the page may leave the query out. `listQuery` then
      // parses `undefined`.
      args: ([query]) => [input.listQuery.parse(query)],
      // The reply must have `items`. A record without them is reported as a failure, since the
      // page would otherwise show an empty inbox.
      run: ([query]) =>
        fetchRecord(ApiEndpoints.staffListIntakeSubmissions, { query: { ...query } }, ['items']),
      failure: fail('list submissions'),
    },
    intakeGetSubmission: {
      label: 'Failed to load the submission',
      args: z.tuple([z.guid()]),
      // A submission without its `id` or `consent` is refused in the same way.
      run: ([id]) => fetchRecord(`GET ${SUBMISSIONS}/:id`, { params: { id } }, ['id', 'consent']),
      failure: fail('get submission'),
    },
    intakeAdoptSubmission: {
      label: 'Failed to adopt the submission',
      args: z.tuple([z.guid(), input.adoptInput]),
      // Adopting also gets the account that asked, while rejecting needs nothing but the id.
      run: ([id, adoption], { account }) => adoptSubmission(account, id, adoption),
      failure: fail('adopt'),
    },
    intakeRejectSubmission: {
      label: 'Failed to reject the submission',
      args: z.tuple([z.guid()]),
      run: ([id]) => rejectSubmission(id),
      failure: fail('reject'),
    },
    intakeUnreadCount: {
      label: 'Failed to read the intake unread count',
      run: () => fetchRecord(`GET ${SUBMISSIONS}/unread-count`),
      failure: fail('unread count'),
    },
    intakeGetSettings: {
      label: 'Failed to load the company intake settings',
      run: readIntakeSettings,
      failure: fail('company intake settings read'),
    },
    intakeUpdateSettings: {
      label: 'Failed to save the company intake settings',
      args: z.tuple([input.settingsPatch]),
      // A patch, so the page can send a single setting such as `privacy_url`.
      run: ([patch]) => updateIntakeSettings(patch),
      failure: fail('company intake settings write'),
    },
  };
}
