import type { PortfolioRollupRequest } from '@shared/analytics/portfolio-rollup';
import type { Contract } from '../portfolio/portfolio-clients';
import type { SlicedReader } from '../sliced-reader';

/** What every kind of rollup starts from. */
export interface RollupScope {
  readonly request: PortfolioRollupRequest;
  readonly now: number;
  /** The request's lower bound as an ISO instant in UTC, which compares with stored ones. */
  readonly since: string;
  /** The latest start first. */
  readonly contracts: readonly Contract[];
  readonly clientOfContract: ReadonlyMap<string, string>;
  readonly clientIds: readonly string[];
  readonly read: SlicedReader;
}
