/*
 * Answers requests about contracts, a trainer's clients and a company's coaching. Each entry
 * checks its arguments and then calls one reader. Apart from the trainer's client list, the
 * readers work on the company that requireCompanyId settles from the optional id in the request.
 */
import { z } from 'zod';
import { getClientContracts, getContractSummary } from '../../clients/contract-reads';
import { readAdminOverview, readCompanyCoaching } from '../../company/company-coaching';
import { requireCompanyId } from '../../company/company-scope';
import { getTrainerClients } from '../../sync/composite-reads';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const optionalId = z.string().optional();

/** Contracts as the mirror holds them. */
export class ContractReadsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientContracts: {
      label: 'Failed to fetch client contracts',
      args: z.tuple([z.string(), z.object({ companyId: optionalId }).optional()]),
      // Without options, or without a companyId in them, requireCompanyId is given undefined.
      run: ([clientId, options]) =>
        getClientContracts(clientId, requireCompanyId(options?.companyId)),
    },
    getTrainerClients: {
      label: 'Failed to fetch trainer clients',
      args: z.tuple([optionalId]),
      // With || instead of ??, an empty trainerId falls back to the signed-in account just as a
      // missing one does.
      run: ([trainerId], { account }) => getTrainerClients(trainerId || account.userId),
    },
    getCompanyCoaching: {
      label: 'Failed to load contracts',
      args: z.tuple([optionalId]),
      run: ([companyId]) => readCompanyCoaching(requireCompanyId(companyId)),
    },
    getAdminOverview: {
      label: 'Failed to load contracts',
      args: z.tuple([optionalId]),
      run: ([companyId]) => readAdminOverview(requireCompanyId(companyId)),
    },
    getContractSummary: {
      label: 'Failed to summarize contracts',
      args: z.tuple([optionalId]),
      run: ([companyId]) => getContractSummary(requireCompanyId(companyId)),
    },
  };
}
