/*
 * Contract requests are checked against schemas and then take one of three ways: straight to the
 * contracts client, through contractWrite for changes to contracts, or through
 * contractTemplateWrite for changes to templates, which also broadcasts. Where a contract write
 * returns something, a response schema parses it first. The renewals page and the CSV export share
 * exportCsv, which sends pending contract edits ahead when the export is about renewals.
 */
import { alertRuleChangeSchema } from '@shared/analytics/alert-rule';
import {
  CSV_EXPORT_KINDS,
  type CsvExportFilters,
  type CsvExportKind,
} from '@shared/bridge/members/contracts';
import {
  contractRequests as bodies,
  contractResponses as responses,
} from '@shared/contracts/contract-types';
import { RENEWAL_COLUMNS } from '@shared/contracts/renewal-rows';
import { failedResponse } from '@shared/core/ipc-response';
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import { CONTRACTS_STILL_SYNCING, contractWrite } from '../../contracts/contract-writes';
import * as server from '../../contracts/contracts-client';
import { fetchCsvExport } from '../../contracts/csv-export';
import { writeFocusRank } from '../../contracts/focus-rank';
import { readRenewalsPage } from '../../contracts/renewals-page';
import { spreadsheetCsv } from '../../contracts/spreadsheet-csv';
import { flushFirst } from '../../sync/server-commands';
import { writeAndAnnounce } from '../announce';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestContext, RequestTable } from '../request-table';

/**
 * Refuses the empty string before the client is called.
 */
const id = z.string().min(1);
/**
 * A missing key, undefined, null and the empty string all pass, so what follows must take each of
 * them as a possible filter value.
 */
const filter = z.string().nullish();

const csvFilters = z.object({
  all_time: z.boolean().optional(),
  from: filter,
  to: filter,
  category: filter,
  manager_id: filter,
  trainer_id: filter,
  client_id: filter,
});

/**
 * Both dates are required here, unlike in getContractRenewals. The lowest page is 0, a column
 * outside RENEWAL_COLUMNS is refused before an export is fetched, and exportId may be left out but
 * not empty.
 */
const renewalsRequest = z.object({
  from: z.string(),
  to: z.string(),
  sort: z.object({ columnId: z.enum(RENEWAL_COLUMNS), direction: z.enum(['asc', 'desc']) }),
  pageIndex: z.number().int().min(0),
  exportId: id.optional(),
});

async function exportCsv(kind: CsvExportKind, filters?: CsvExportFilters) {
  // The renewals page takes its rows from this export, so it must show the user's own edits.
  if (kind === 'contract-renewals') await flushFirst(['client_contracts'], CONTRACTS_STILL_SYNCING);
  // If the flush rejects, this line isn't reached and no export is fetched. The other kinds come
  // here directly.
  return fetchCsvExport(kind, filters);
}

/** Templates aren't mirrored, so the windows are told to refetch them. */
const contractTemplateWrite = <T>(context: RequestContext, write: () => Promise<T>): Promise<T> =>
  writeAndAnnounce(context, write, ({ actor, companyId: company }) =>
    broadcast('onTemplateFoldersChanged', { actor, company, kind: 'contract' }),
  );

/** For screens that tell the server's refusals apart by status and code. */
const serverRefusal = (error: unknown) => failedResponse(error);

/** What the server does with contracts itself, in one transaction, and the figures it keeps of them. */
export class ContractsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    createContract: {
      label: 'Create contract',
      args: z.tuple([bodies.create]),
      // parse runs once the write has resolved, and it throws on an answer that doesn't fit the
      // schema. Such a failure therefore doesn't mean that no contract was created.
      run: ([body]) =>
        contractWrite(() => server.createContract(body)).then(responses.contract.parse),
      failure: serverRefusal,
    },
    renewContract: {
      label: 'Renew contract',
      args: z.tuple([id, bodies.renew]),
      // The one contract write here that asks for a flush. The server renews the contract as it
      // knows it, so local edits have to arrive first; if they can't, the call fails and no
      // renewal is requested.
      run: (args) =>
        contractWrite(() => server.renewContract(...args), { flush: true }).then(
          responses.contract.parse,
        ),
      failure: unlabelled('[AnalyticsIpcHandler] Error renewing contract:'),
    },
    attachContractGoal: {
      label: 'Attach goal',
      args: z.tuple([id, bodies.attachGoal]),
      // The checked tuple is spread into the client function, so its order has to match that
      // function's parameters. The same holds for the other entries that spread args.
      run: (args) =>
        contractWrite(() => server.attachContractGoal(...args)).then(responses.goal.parse),
      failure: unlabelled('[AnalyticsIpcHandler] Error attaching contract goal:'),
    },
    detachContractGoal: {
      label: 'Detach goal',
      args: z.tuple([id, id]),
      // Awaits without returning, so a success carries no data of the server's.
      run: async (args) => {
        await contractWrite(() => server.detachContractGoal(...args));
      },
      failure: unlabelled('[AnalyticsIpcHandler] Error detaching contract goal:'),
    },
    applyContractTemplate: {
      label: 'Apply contract template',
      args: z.tuple([id, bodies.applyTemplate]),
      // The id is the template's; the client who gets the contract is named in the body.
      run: (args) =>
        contractWrite(() => server.applyContractTemplate(...args)).then(
          responses.appliedTemplate.parse,
        ),
      failure: serverRefusal,
    },
    getContractGoalCompletion: {
      label: 'Load goal completion',
      args: z.tuple([id]),
      run: (args) => server.getContractGoalCompletion(...args),
      failure: unlabelled('[AnalyticsIpcHandler] Error fetching contract goal completion:'),
    },
    getContractRenewals: {
      label: 'Load renewals',
      args: z.tuple([
        z.object({ from: z.string().optional(), to: z.string().optional() }).optional(),
      ]),
      // Either end of the period may be missing, and so may the whole object, in which case
      // undefined is passed on.
      run: ([filters]) => server.getContractRenewals(filters),
      failure: unlabelled('[AnalyticsIpcHandler] Error fetching contract renewals:'),
    },
    getEngagementChain: {
      label: 'Load engagement chain',
      args: z.tuple([id]),
      // This id is the client's, not a contract's: the chain links the contracts of one client.
      run: (args) => server.getEngagementChain(...args),
      failure: serverRefusal,
    },
    filterClientsByCustomField: {
      label: 'Filter clients',
      args: z.tuple([
        z.strictObject({
          fieldDefinitionId: id,
          op: z.enum(['eq', 'contains']),
          value: z.string(),
        }),
      ]),
      // strictObject refuses an unknown key, where z.object would drop it silently. A misspelt key
      // thus ends as a failure and not as a filter that lacks a condition.
      run: (args) => server.filterClientsByCustomField(...args),
      failure: serverRefusal,
    },
    getRenewalsPage: {
      label: 'Load renewals',
      args: z.tuple([renewalsRequest]),
      // The page reader gets the export as a function and picks the filters itself. The kind is
      // fixed, so whenever it fetches, the flush of pending edits comes first.
      run: ([request]) =>
        readRenewalsPage(request, (filters) => exportCsv('contract-renewals', filters)),
      failure: unlabelled('[AnalyticsIpcHandler] Error loading renewals:'),
    },
    exportAnalyticsCsv: {
      label: 'Export',
      args: z.tuple([z.enum(CSV_EXPORT_KINDS), csvFilters.optional()]),
      async run([kind, filters]) {
        const { filename, csv } = await exportCsv(kind, filters);
        // Only the exported file passes through spreadsheetCsv. The renewals page gets the text as
        // exportCsv returns it.
        return { filename, csv: spreadsheetCsv(csv) };
      },
      failure: unlabelled('[AnalyticsIpcHandler] Error exporting CSV:'),
    },
    updateClientMetricSetting: {
      label: 'Update metric setting',
      args: z.tuple([id, id, bodies.metricSetting]),
      // The arguments are the contract, the metric and the new setting. A rank that is already
      // taken comes back as a 409 whose details name the metric holding it, so the failure handler
      // must let status, code and details through.
      run: (args) => writeFocusRank(...args),
      failure: serverRefusal,
    },

    listContractTemplates: {
      label: 'Load contract templates',
      run: server.listContractTemplates,
      failure: serverRefusal,
    },
    createContractTemplate: {
      label: 'Create contract template',
      args: z.tuple([bodies.createTemplate]),
      // The broadcast names the actor, the company and the kind, but not the template, so a window
      // can't patch a single entry from it.
      run: (args, context) =>
        contractTemplateWrite(context, () => server.createContractTemplate(...args)),
      failure: serverRefusal,
    },
    updateContractTemplate: {
      label: 'Update contract template',
      args: z.tuple([id, bodies.updateTemplate]),
      run: (args, context) =>
        contractTemplateWrite(context, () => server.updateContractTemplate(...args)),
      failure: serverRefusal,
    },
    deleteContractTemplate: {
      label: 'Delete contract template',
      args: z.tuple([id]),
      run: (args, context) =>
        contractTemplateWrite(context, () => server.deleteContractTemplate(...args)),
      failure: serverRefusal,
    },

    listAlertRules: {
      label: 'Load alert rules',
      run: server.listAlertRules,
      failure: serverRefusal,
    },
    updateAlertRule: {
      label: 'Save alert rule',
      args: z.tuple([id, alertRuleChangeSchema]),
      // Saving a rule uses neither write wrapper, so no broadcast is made from here.
      run: (args) => server.updateAlertRule(...args),
      failure: serverRefusal,
    },
  };
}
