/** One client, or the whole portfolio when all fields are null. */
export interface AnalyticsScope {
  readonly clientUserId: string | null;
  readonly clientContractId: string | null;
  readonly clientName: string | null;
}

export const PORTFOLIO: AnalyticsScope = {
  clientUserId: null,
  clientContractId: null,
  clientName: null,
};
