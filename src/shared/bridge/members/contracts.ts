import { request } from '../member';

export interface ContractSummary {
  readonly companyId: string;
  readonly totalContracts: number;
  readonly byStatus: Readonly<Record<string, number>>;
  /** Active contracts that end within 30 days. */
  readonly expiringSoon: number;
  /** Active contracts whose end lies in the past. */
  readonly expired: number;
  readonly latestStartDate?: string;
  readonly latestEndDate?: string;
}

export type CsvExportKind =
  'goals-by-manager' | 'goals-by-trainer' | 'completion-events' | 'contract-renewals';

export interface CsvExport {
  readonly filename: string;
  readonly csv: string;
}

export interface CustomFieldFilter {
  readonly fieldDefinitionId: string;
  readonly op: 'eq' | 'contains';
  readonly value: string;
}

/** Client contracts, their templates and goals. */
export const contractMembers = {
  getClientContracts: request<
    [clientId: string, options?: { readonly companyId?: string }],
    readonly unknown[]
  >('contracts:getByClient'),
  getContractSummary: request<[companyId?: string], ContractSummary>('contracts:getSummary'),
  createContract: request<[body: unknown], unknown>('contracts:create'),
  renewContract: request<[contractId: string, body: unknown], unknown>('contracts:renew'),
  attachContractGoal: request<[contractId: string, body: unknown], unknown>(
    'contracts:attach-goal',
  ),
  detachContractGoal: request<[contractId: string, goalId: string]>('contracts:detach-goal'),
  getContractGoalCompletion: request<[contractId: string], unknown>('contracts:goal-completion'),
  getContractRenewals: request<
    [filters?: { readonly from?: string; readonly to?: string }],
    unknown
  >('contracts:renewals'),
  getEngagementChain: request<[clientUserId: string], unknown>('contracts:engagement-chain'),
  filterClientsByCustomField: request<[filter: CustomFieldFilter], unknown>(
    'contracts:filter-by-custom-field',
  ),
  exportAnalyticsCsv: request<[kind: CsvExportKind, filters?: unknown], CsvExport>(
    'contracts:csv-export',
  ),

  listContractTemplates: request<[], readonly unknown[]>('contracts:templates:list'),
  createContractTemplate: request<[body: unknown], unknown>('contracts:templates:create'),
  updateContractTemplate: request<[templateId: string, body: unknown], unknown>(
    'contracts:templates:update',
  ),
  deleteContractTemplate: request<[templateId: string]>('contracts:templates:delete'),
  applyContractTemplate: request<[templateId: string, body: unknown], unknown>(
    'contracts:templates:apply',
  ),
};
