/*
 * Types the calls that read, create and renew contracts, attach goals to them, find clients by a
 * custom field, export figures as CSV and manage contract templates. A template is created on its
 * own and later applied by its id, with the details in the request's body. The kinds of export are
 * a run-time list from which their type is derived, so the two can't drift apart.
 */
import type {
  V2ApplyContractTemplateRequest,
  V2ApplyContractTemplateResponse,
  V2AttachContractGoalRequest,
  V2AttachContractGoalResponse,
  V2ContractEngagementChain,
  V2ContractGoalCompletion,
  V2ContractRenewalRollup,
  V2ContractTemplate,
  V2ContractTemplateList,
  V2CreateContractRequest,
  V2CreateContractResponse,
  V2CreateContractTemplateRequest,
  V2CustomFieldClientMatches,
  V2RenewContractRequest,
  V2RenewContractResponse,
  V2UpdateContractTemplateRequest,
} from '../../contracts/contract-types';
import type { RenewalsPage, RenewalsRequest } from '../../contracts/renewal-rows';
import type { AdminOverviewCounts } from '../../people/admin-overview';
import type { PackedCompanyCoaching } from '../../people/company-coaching';
import type { TableRow } from '../../sdk/table-row';
import { request } from '../member';

export interface ContractSummary {
  readonly companyId: string;
  readonly totalContracts: number;
  /**
   * The keys are open, so a status that no contract has may be missing; read it with a fallback of
   * 0.
   */
  readonly byStatus: Readonly<Record<string, number>>;
  /** Active contracts that end within 30 days. */
  readonly expiringSoon: number;
  /** Active contracts whose end is in the past. */
  readonly expired: number;
  /**
   * Both dates are absent, not null, when there is none to give, so a check against null alone
   * with `===` would miss that.
   */
  readonly latestStartDate?: string;
  readonly latestEndDate?: string;
}

/**
 * `as const` keeps the entries as literals. Without it the array would be a `string[]`, and
 * `CsvExportKind` would widen to `string` and accept any text.
 */
export const CSV_EXPORT_KINDS = [
  'goals-by-manager',
  'goals-by-trainer',
  'completion-events',
  'contract-renewals',
] as const;
/**
 * Indexing the tuple with `number` gives the union of its entries, so a kind added to the list
 * joins the type by itself.
 */
export type CsvExportKind = (typeof CSV_EXPORT_KINDS)[number];

/**
 * An intersection, because a mapped type can't declare further members beside its own. Each name
 * in the mapped part may be absent, null or a string: `{ all_time: true, category: null }` is
 * accepted, while `{ category: 5 }` isn't.
 */
export type CsvExportFilters = { readonly all_time?: boolean } & {
  readonly [Name in 'from' | 'to' | 'category' | 'manager_id' | 'trainer_id' | 'client_id']?:
    | string
    | null;
};

/**
 * Carries the text itself and a name for it, not the path of a file already written.
 */
export interface CsvExport {
  readonly filename: string;
  readonly csv: string;
}

/**
 * One condition on one field. `filterClientsByCustomField` takes a single filter, so two
 * conditions need two calls.
 */
export interface CustomFieldFilter {
  readonly fieldDefinitionId: string;
  readonly op: 'eq' | 'contains';
  /**
   * A string whatever the field holds, so a caller has to pass the number 5 as `'5'`.
   */
  readonly value: string;
}

/**
 * The company id is passed in two ways: coaching, overview and summary take it as an optional
 * first argument, whereas `getClientContracts` expects it inside `options`, after the client id.
 */
export const contractMembers = {
  getClientContracts: request<
    [clientId: string, options?: { readonly companyId?: string }],
    readonly TableRow<'client_contracts'>[]
  >('contracts:getByClient'),
  getCompanyCoaching: request<[companyId?: string], PackedCompanyCoaching>('contracts:coaching'),
  getAdminOverview: request<[companyId?: string], AdminOverviewCounts>('contracts:overview'),
  getContractSummary: request<[companyId?: string], ContractSummary>('contracts:getSummary'),
  createContract: request<[body: V2CreateContractRequest], V2CreateContractResponse>(
    'contracts:create',
  ),
  renewContract: request<
    [contractId: string, body: V2RenewContractRequest],
    V2RenewContractResponse
  >('contracts:renew'),
  attachContractGoal: request<
    [contractId: string, body: V2AttachContractGoalRequest],
    V2AttachContractGoalResponse
  >('contracts:attach-goal'),
  detachContractGoal: request<[contractId: string, goalId: string]>('contracts:detach-goal'),
  getContractGoalCompletion: request<[contractId: string], V2ContractGoalCompletion>(
    'contracts:goal-completion',
  ),
  getContractRenewals: request<
    [filters?: { readonly from?: string; readonly to?: string }],
    V2ContractRenewalRollup
  >('contracts:renewals'),
  getRenewalsPage: request<[request: RenewalsRequest], RenewalsPage>('contracts:renewals-page'),
  getEngagementChain: request<[clientUserId: string], V2ContractEngagementChain>(
    'contracts:engagement-chain',
  ),
  filterClientsByCustomField: request<[filter: CustomFieldFilter], V2CustomFieldClientMatches>(
    'contracts:filter-by-custom-field',
  ),
  exportAnalyticsCsv: request<[kind: CsvExportKind, filters?: CsvExportFilters], CsvExport>(
    'contracts:csv-export',
  ),

  listContractTemplates: request<[], V2ContractTemplateList>('contracts:templates:list'),
  createContractTemplate: request<[body: V2CreateContractTemplateRequest], V2ContractTemplate>(
    'contracts:templates:create',
  ),
  updateContractTemplate: request<
    [templateId: string, body: V2UpdateContractTemplateRequest],
    V2ContractTemplate
  >('contracts:templates:update'),
  deleteContractTemplate: request<[templateId: string]>('contracts:templates:delete'),
  applyContractTemplate: request<
    [templateId: string, body: V2ApplyContractTemplateRequest],
    V2ApplyContractTemplateResponse
  >('contracts:templates:apply'),
};
