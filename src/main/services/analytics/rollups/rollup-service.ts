/*
 * Computes a portfolio rollup by picking the function for the requested kind from a table. The
 * service first resolves the contracts, the reference time and the lower bound into one scope,
 * which the function reads from. The reads and the final check share one ReadScope, so a result is
 * handed out only if its premises still hold at the end. Client lists derived from the contracts
 * are remembered per contract array.
 */
import type {
  PortfolioRollupKind,
  PortfolioRollupRequest,
  PortfolioRollupResult,
} from '@shared/analytics/portfolio-rollup';
import { DAY_MS } from '@shared/days/civil-day';
import { type MirrorReader, mirrorReader } from '../../persistence/reader/mirror-reader';
import { type Contract, companyContracts, contractsWhere } from '../portfolio/portfolio-clients';
import { type ReadPremises, ReadScope, sessionPremises } from '../read-scope';
import { SlicedReader } from '../sliced-reader';
import { cohort } from './cohort';
import { communication } from './communication';
import { correlations } from './correlations';
import { engagementCounts } from './engagement-counts';
import type { RollupScope } from './rollup-scope';
import { muscleBalance, muscleLoad, personalRecords, trainingVolume } from './training';

/**
 * The mapped type demands an entry for each kind, and each function must return the result of its
 * own kind. A new kind doesn't compile until it is added here.
 */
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
export const PORTFOLIO_ROLLUP_KINDS = Object.keys(ROLLUPS) as readonly PortfolioRollupKind[];

type Clients = Pick<RollupScope, 'clientOfContract' | 'clientIds'>;

/**
 * A hit needs the very same array, not an equal one, and an entry can be collected together with
 * its array. The arrays must not be changed in place, or the lists kept here would no longer match
 * them.
 */
const known = new WeakMap<readonly Contract[], Clients>();

/** A report makes several rollups, all over the same thousands of contracts. */
function clientsOf(contracts: readonly Contract[]): Clients {
  const before = known.get(contracts);
  if (before) return before;
  const clientOfContract = new Map<string, string>();
  // Contracts without a client are skipped. The Set below names a client with several contracts
  // once, at the place of the first one.
  for (const { id, client_id } of contracts) if (client_id) clientOfContract.set(id, client_id);
  const clients = { clientOfContract, clientIds: [...new Set(clientOfContract.values())] };
  known.set(contracts, clients);
  return clients;
}

/** Figures over the contracts of a company. Keeps nothing between requests. */
export class PortfolioRollupService {
  constructor(
    private readonly reader: MirrorReader,
    private readonly premises: ReadPremises,
  ) {}

  async compute(request: PortfolioRollupRequest): Promise<PortfolioRollupResult> {
    const scope = new ReadScope(this.premises);
    const { companyId, clientContractId, clientUserId, rangeDays } = request;
    const isNarrowed = clientContractId || clientUserId;
    const contracts = isNarrowed
      ? contractsWhere(this.reader, {
          company_id: companyId,
          ...(clientContractId && { id: clientContractId }),
          ...(clientUserId && { client_id: clientUserId }),
        })
      : companyContracts(this.reader, companyId);
    // A range in days counts back from the time up to which the data is known, not from the clock:
    // if that was ten days ago, a range of 7 starts 17 days ago. If both are given, rangeDays wins
    // over `since`.
    const now = this.reader.knownUntil();
    const since = rangeDays === undefined ? Date.parse(request.since) : now - rangeDays * DAY_MS;
    // The bound can't fall before 1970. A huge range would otherwise make toISOString throw or
    // give a year that compares wrongly as text.
    const result = await ROLLUPS[request.kind]({
      request,
      now,
      since: new Date(Math.max(0, since)).toISOString(),
      contracts,
      ...clientsOf(contracts),
      read: new SlicedReader(this.reader, scope),
    });
    // Has to follow the await, since the premises may change while the rollup is still reading.
    scope.assertCurrent();
    return result;
  }
}

export const portfolioRollupService = new PortfolioRollupService(mirrorReader, sessionPremises);
