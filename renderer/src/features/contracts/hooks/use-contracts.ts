/*
 * Gives the contract screens their reads and writes over the bridge, as hooks around the shared
 * query and mutation helpers. The ids and filters of a read are part of its cache key, so each
 * contract or range has its own entry. Writes name the queries they make out of date, and those
 * are then read again. Applying a template is the exception: it names none.
 */
import type { CustomFieldFilter } from '@shared/bridge/members/contracts';
import type {
  V2ApplyContractTemplateRequest,
  V2AttachContractGoalRequest,
  V2ContractTemplate,
  V2CreateContractTemplateRequest,
  V2RenewContractRequest,
  V2UpdateContractTemplateRequest,
} from '@shared/contracts/contract-types';
import { useTranslation } from 'react-i18next';
import { useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc, unwrap } from '@/lib/ipc';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { contractTab } from '@/lib/tabs/tab-requests';
import { trackUsage } from '@/lib/usage/reporting';
import { openTab } from '@/stores/layout-store';

/**
 * A caller may not know the id yet, for instance while another read is under way. Reads that check
 * it stay disabled until then, so the `?? ''` in their calls is there for the types.
 */
type Id = string | null | undefined;

/**
 * Goal completion, renewals and the engagement chain count as fresh for five minutes, a search by
 * custom field for one.
 */
const FRESH_MS = 5 * 60_000;
const SEARCH_FRESH_MS = 60_000;
const keys = queryKeys.contracts;
/**
 * Attaching and detaching both change which goals a contract has, so they share these keys.
 */
const GOAL_QUERIES = { invalidate: entityInvalidationKeys('clientGoals') };
const TEMPLATE_QUERIES = { invalidate: [queryKeys.contractTemplates.all()] };

export const useContractDetail = (contractId: Id) => useEntityDetail('clientContracts', contractId);

/** Newest first. */
export const useGoalsForContract = (contractId: Id) =>
  useEntityPageAdvanced(
    'clientGoals',
    {
      filters: [whereEquals('contract_id', contractId)],
      orderBy: 'created_at',
      orderDir: 'DESC',
      offset: 0,
      limit: 200,
    },
    { allPages: true, enabled: Boolean(contractId), select: ({ items }) => items },
  );

/** Its tiles show a failure themselves: the rest of the page works offline. */
export const useContractGoalCompletion = (contractId: Id) =>
  useIpcQuery(
    keys.goalCompletion(contractId),
    () => ipc.contracts.getGoalCompletion(contractId ?? ''),
    { enabled: Boolean(contractId), staleTime: FRESH_MS, meta: { background: true } },
  );

/**
 * Either bound may be left out. A missing one is filled in for the cache key only; the request
 * gets the filters as they came.
 */
export const useContractRenewals = (filters?: { readonly from?: string; readonly to?: string }) =>
  useIpcQuery(
    keys.renewals(filters?.from ?? '', filters?.to ?? ''),
    () => ipc.contracts.getRenewals(filters),
    { staleTime: FRESH_MS, meta: { background: true } },
  );

/** A client's contracts, oldest first. */
export const useEngagementChain = (clientUserId: Id) =>
  useIpcQuery(
    keys.engagementChain(clientUserId),
    () => ipc.contracts.getEngagementChain(clientUserId ?? ''),
    {
      enabled: Boolean(clientUserId),
      staleTime: FRESH_MS,
      select: ({ chain }) => chain,
      meta: { background: true },
    },
  );

/**
 * Stands in for a missing filter, since a hook has to call its query at every render. The query is
 * disabled then.
 */
const NO_FILTER: CustomFieldFilter = { fieldDefinitionId: '', op: 'eq', value: '' };

/**
 * `matches` is an empty list until there is an answer, so a caller needs `isLoading` and `error`
 * to tell that nobody matches from not knowing yet.
 */
export function useCustomFieldClientFilter(filter: CustomFieldFilter | null | undefined) {
  const { fieldDefinitionId, op, value } = filter ?? NO_FILTER;
  const { data, isLoading, error } = useIpcQuery(
    keys.customFieldFilter(fieldDefinitionId, op, value),
    () => ipc.contracts.filterClientsByCustomField({ fieldDefinitionId, op, value }),
    { enabled: value !== '', staleTime: SEARCH_FRESH_MS },
  );
  return { matches: data?.matches ?? [], isLoading, error };
}

/**
 * A renewal can bring trainer assignments and custom field values with it, so their queries are
 * invalidated along with those of the contracts and all renewal lists. On success the new contract
 * opens in a tab, under a general title if it has none of its own.
 */
export function useRenewContract(contractId: string) {
  const { t } = useTranslation();
  return useIpcMutation((body: V2RenewContractRequest) => ipc.contracts.renew(contractId, body), {
    invalidate: [
      ...entityInvalidationKeys('clientContracts', [keys.allRenewals()]),
      ...entityInvalidationKeys('clientTrainerAssignments'),
      ...entityInvalidationKeys('customFieldValues'),
    ],
    // Here, since the form is gone by then.
    onSuccess({ id, title }) {
      trackUsage('contract_saved', { kind: 'renew', from_template: 'no' });
      openTab(contractTab(id, title || t('contracts.renewals.renewedTitle')));
    },
  });
}

export const useAttachContractGoal = (contractId: string) =>
  useIpcMutation(
    (body: V2AttachContractGoalRequest) => ipc.contracts.attachGoal(contractId, body),
    GOAL_QUERIES,
  );

export const useDetachContractGoal = (contractId: string) =>
  useIpcMutation((goalId: string) => ipc.contracts.detachGoal(contractId, goalId), GOAL_QUERIES);

export const useCreateContractTemplate = () =>
  useIpcMutation((body: V2CreateContractTemplateRequest) => ipc.contracts.createTemplate(body), {
    ...TEMPLATE_QUERIES,
    // Filing isn't waited for: the mutation is done as soon as the template itself has been
    // created.
    onSuccess: ({ id }) => void fileNewTemplate('contract', id),
  });

interface TemplateUpdate {
  readonly id: string;
  /** Gets the template as the server has it now: a colleague's changes aren't announced. */
  readonly bodyOf: (latest: V2ContractTemplate | undefined) => V2UpdateContractTemplateRequest;
}

/**
 * Reads the templates right before writing, so that the body is built on the current one and not
 * on what the cache held when the user began to edit.
 */
export const useUpdateContractTemplate = () =>
  useIpcMutation(async ({ id, bodyOf }: TemplateUpdate) => {
    const { templates } = unwrap(await ipc.contracts.listTemplates());
    // A template that has been deleted meanwhile isn't found. `bodyOf` then gets undefined and has
    // to cope with it, as the update is sent all the same.
    return ipc.contracts.updateTemplate(id, bodyOf(templates.find((each) => each.id === id)));
  }, TEMPLATE_QUERIES);

export const useDeleteContractTemplate = () =>
  useIpcMutation((id: string) => ipc.contracts.deleteTemplate(id), TEMPLATE_QUERIES);

export const useApplyContractTemplate = () =>
  useIpcMutation(({ id, body }: { id: string; body: V2ApplyContractTemplateRequest }) =>
    ipc.contracts.applyTemplate(id, body),
  );
