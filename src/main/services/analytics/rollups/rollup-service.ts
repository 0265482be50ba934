import type {
  PortfolioRollupKind,
  PortfolioRollupRequest,
  PortfolioRollupResult,
} from '@shared/analytics/portfolio-rollup';
import { type MirrorReader, mirrorReader } from '../../persistence/reader/mirror-reader';
import { companyContracts, contractsWhere } from '../portfolio/portfolio-clients';
import { type ReadPremises, ReadScope, sessionPremises } from '../read-scope';
import { SlicedReader } from '../sliced-reader';
import { cohort } from './cohort';
import { communication } from './communication';
import { correlations } from './correlations';
import { engagementCounts } from './engagement-counts';
import type { RollupScope } from './rollup-scope';
import { muscleBalance, muscleLoad, personalRecords, trainingVolume } from './training';

const ROLLUPS: {
  readonly [Kind in PortfolioRollupKind]: (
    scope: RollupScope,
  ) => PortfolioRollupResult<Kind> | Promise<PortfolioRollupResult<Kind>>;
} = {
  'muscle-load': muscleLoad,
  'personal-records': personalRecords,
  'engagement-counts': engagementCounts,
  'training-volume': trainingVolume,
  'muscle-balance': muscleBalance,
  correlations,
  communication,
  cohort,
};

/** Figures over the contracts of a company. Keeps nothing between requests. */
export class PortfolioRollupService {
  constructor(
    private readonly reader: MirrorReader,
    private readonly premises: ReadPremises,
  ) {}

  async compute(request: PortfolioRollupRequest): Promise<PortfolioRollupResult> {
    const scope = new ReadScope(this.premises);
    const { companyId, clientContractId, clientUserId } = request;
    const isNarrowed = clientContractId || clientUserId;
    const contracts = isNarrowed
      ? contractsWhere(this.reader, {
          company_id: companyId,
          ...(clientContractId && { id: clientContractId }),
          ...(clientUserId && { client_id: clientUserId }),
        })
      : companyContracts(this.reader, companyId);
    const clientOfContract = new Map(
      contracts.flatMap(({ id, client_id }) => (client_id ? [[id, client_id] as const] : [])),
    );
    const result = await ROLLUPS[request.kind]({
      request,
      since: new Date(request.since).toISOString(),
      contracts,
      clientOfContract,
      clientIds: [...new Set(clientOfContract.values())],
      read: new SlicedReader(this.reader, scope),
    });
    scope.assertCurrent();
    return result;
  }
}

export const portfolioRollupService = new PortfolioRollupService(mirrorReader, sessionPremises);
