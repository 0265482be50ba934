/*
 * Serves one request that computes a rollup for a single company. The raw argument first passes a
 * check of the user's role and company, then the schema, and only the parsed data reaches the
 * rollup service. Either check can end the request by refusing it.
 */
import { asRecord } from '@shared/core/guards';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { z } from 'zod';
import {
  PORTFOLIO_ROLLUP_KINDS,
  portfolioRollupService,
} from '../../analytics/rollups/rollup-service';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestTable } from '../request-table';
import { changedPremiseFailure } from './changed-premise-failure';

const INVALID = 'Invalid rollup request';
const option = z.number('Invalid rollup option').optional();
/**
 * Null and undefined pass, but '' is refused, so an empty id can't be taken for an omitted one.
 */
const narrowing = z.string('Invalid client scope').min(1, 'Invalid client scope').nullish();

const requestSchema = z.object({
  companyId: z.string(),
  kind: z.enum(PORTFOLIO_ROLLUP_KINDS, INVALID),
  since: z.string(INVALID).refine((text) => Number.isFinite(Date.parse(text)), INVALID),
  rangeDays: option,
  minCoefficient: option,
  clientContractId: narrowing,
  clientUserId: narrowing,
});

/**
 * Even staff may read only the company now in effect. `Boolean(companyId)` keeps a missing id from
 * matching a tenant id that is missing too.
 */
function mayRead(companyId: unknown): boolean {
  const roles = mainSdkService.getUserRoles();
  const isStaff = hasStaffRole(roles) || roles.includes('quorvandel_admin');
  return isStaff && Boolean(companyId) && companyId === mainSdkService.getEffectiveTenantId();
}

export class PortfolioRollupIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    portfolioRollup: {
      label: 'Compute rollup',
      args: ([raw]) => {
        // Decided before the schema runs, so a caller without access gets this answer however
        // malformed the other fields are.
        if (!mayRead(asRecord(raw).companyId)) refuse({ success: false, error: 'Access denied' });
        const { success, data, error } = requestSchema.safeParse(raw);
        return success ? [data] : refuse({ success: false, error: error.issues[0]?.message });
      },
      run: ([request]) => portfolioRollupService.compute(request),
      failure: changedPremiseFailure('[PortfolioRollup] Read failed:'),
    },
  };
}
