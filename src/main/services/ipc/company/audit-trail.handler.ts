/*
 * Serves the audit log from the mirror, as a page of entries or as the changes to one contract. A
 * separate request syncs the log, so newer entries show up in reads made after it.
 */
import { z } from 'zod';
import { readAuditPage, readContractChanges } from '../../company/audit-trail';
import { requireCompanyId } from '../../company/company-scope';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/**
 * Each filter may be left out, so {} is a valid query. offset starts at 0, limit at 1.
 */
const auditQuery = z
  .object({
    since: z.iso.datetime(),
    before: z.iso.datetime(),
    userId: z.string(),
    table: z.string(),
    offset: z.int().nonnegative(),
    limit: z.int().positive(),
  })
  .partial();

export class AuditTrailIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getAuditPage: {
      label: 'Failed to load audit log',
      args: z.tuple([auditQuery]),
      // The query has no field for a company, so undefined is passed here.
      run: ([query]) => readAuditPage(mirrorReader, requireCompanyId(undefined), query),
    },
    getContractChanges: {
      label: 'Failed to load audit log',
      args: z.tuple([z.guid()]),
      run: ([id]) => readContractChanges(mirrorReader, requireCompanyId(undefined), id),
    },
    pullAuditTrail: {
      label: 'Failed to load audit log',
      // Answers with what sync reports as pulled, not with the entries.
      run: async () => (await mainSdkService.getOfflineRepo('audit_log').sync()).pulled,
    },
  };
}
