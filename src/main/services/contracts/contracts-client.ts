/** The server's contract routes. Writes return the raw response, which may echo committed rows. */

import { type AlertRuleChange, alertRuleSchema } from '@shared/analytics/alert-rule';
import type { CustomFieldFilter } from '@shared/bridge/members/contracts';
import { isClosed } from '@shared/contracts/contract-changes';
import {
  contractResponses as responses,
  type V2ApplyContractTemplateRequest,
  type V2AttachContractGoalRequest,
  type V2ContractEngagementChainEntry,
  type V2CreateContractRequest,
  type V2CreateContractTemplateRequest,
  type V2RenewContractRequest,
  type V2UpdateContractTemplateRequest,
} from '@shared/contracts/contract-types';
import { serverList } from '@shared/core/lenient';
import { z } from 'zod';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { callEndpoint, deleteRecord, type Endpoint, type EndpointCall } from '../sdk/call-endpoint';
import { hasValues, sendOnce } from '../sdk/send-once';
import { throughCuts } from '../sdk/through-cuts';
import { arrivalIn } from '../sync/server-commands';

/**
 * Sends a write that gives a client a new contract, which the server lists at once. It may be the one
 * that was being prepared.
 */
function newContract(
  client_id: string,
  start_date: string | null | undefined,
  endpoint: Endpoint,
  call: EndpointCall,
): Promise<unknown> {
  // Read before anything is sent, because it has to show the client's contracts as they were
  // before this write.
  const known = mirrorReader.columns('client_contracts', ['id', 'status'], {
    where: { client_id },
  });
  // New is a contract that the mirror didn't know, or one that was pending there and no longer is.
  // A contract known as active is not new, and neither is a pending one that is still pending.
  const isNew = ({ contract_id, status }: V2ContractEngagementChainEntry) => {
    const before = known.find(({ id }) => id === contract_id);
    return !before || (before.status === 'pending' && status !== 'pending');
  };
  // The endpoint and the whole call form the key, so another body or another contract id makes a
  // different write.
  return sendOnce(
    [endpoint, call],
    () => callEndpoint(endpoint, call),
    async () => {
      // Asks the server instead of the mirror, which need not hold the new contract yet.
      const { chain } = await getEngagementChain(client_id);
      // A closed contract can't be the one just made. The start date narrows the search only if
      // the request gave one.
      const made = chain.find(
        (entry) =>
          isNew(entry) && !isClosed(entry) && (!start_date || entry.start_date === start_date),
      );
      // Chain entries name their contract `contract_id`. The added `id` and `client_user_id` let
      // callers read the entry like the response of a write. Without a match the result is
      // undefined.
      return made && { ...made, id: made.contract_id, client_user_id: client_id };
    },
  );
}

/**
 * The client and the start date are passed separately as well, since the search for the new
 * contract needs them whatever the form of the body.
 */
export const createContract = (body: V2CreateContractRequest) =>
  newContract(body.client_id, body.start_date, 'POST /api/v2/staff/contracts', { body });

/**
 * The path names only the contract being renewed, so its client is taken from the mirror's copy.
 * The renewal is a contract of its own with another id, which is why it is searched for like a
 * created one.
 */
export function renewContract(id: string, body: V2RenewContractRequest) {
  const client = mirrorReader.get('client_contracts', id)?.client_id ?? '';
  return newContract(client, body.start_date, 'POST /api/v2/staff/contracts/:id/renew', {
    params: { id },
    body,
  });
}

/**
 * The goal's arrival is looked for in `client_goals` by contract and title, so these two fields
 * are what identifies it there.
 */
export const attachContractGoal = (id: string, body: V2AttachContractGoalRequest) =>
  sendOnce(
    ['goal', id, body],
    () => callEndpoint('POST /api/v2/staff/contracts/:id/goals', { params: { id }, body }),
    arrivalIn('client_goals', { contract_id: id, title: body.title }, { mayRecur: true }),
  );

export const detachContractGoal = (id: string, goalId: string) =>
  deleteRecord('DELETE /api/v2/staff/contracts/:id/goals/:goalId', { id, goalId });

/**
 * Takes one of two ways, depending on whether the mirror holds a pending contract of this client.
 * With one, the call is marked as repeatable. Without one, applying the template makes a new
 * contract, and a plain repetition could make a second, so it goes through `newContract`.
 */
export function applyContractTemplate(id: string, body: V2ApplyContractTemplateRequest) {
  const { client_user_id: client_id, start_date } = body;
  const endpoint = 'POST /api/v2/staff/contract-templates/:id/apply';
  const call = { params: { id }, body };
  const isPrepared =
    mirrorReader.first('client_contracts', { where: { client_id, status: 'pending' } }) !== null;
  // It completes the prepared contract, which ends the same however often that is done.
  return isPrepared
    ? callEndpoint(endpoint, { ...call, mayRepeat: true })
    : newContract(client_id, start_date, endpoint, call);
}

/**
 * As with the other parsed routes here, a response that doesn't fit the schema rejects the promise
 * instead of reaching the caller.
 */
export const getContractGoalCompletion = (id: string) =>
  callEndpoint('GET /api/v2/staff/contracts/:id/goal-completion', { params: { id } }).then(
    responses.goalCompletion.parse,
  );

export function getContractRenewals({
  from,
  to,
}: {
  readonly from?: string;
  readonly to?: string;
} = {}) {
  // An empty date counts as not given, so a cleared field sets no limit.
  const query = { from: from || undefined, to: to || undefined };
  return callEndpoint('GET /api/v1/analytics/staff/contracts/renewals', { query }).then(
    responses.renewals.parse,
  );
}

/**
 * Takes the id of a client, unlike the contract routes around it. `newContract` relies on this
 * list to find what it has made.
 */
export const getEngagementChain = (id: string) =>
  callEndpoint('GET /api/v1/analytics/staff/clients/:id/engagement-chain', { params: { id } }).then(
    responses.engagementChain.parse,
  );

/**
 * Only the names change on the way: the server expects `field_definition_id`.
 */
export function filterClientsByCustomField({ fieldDefinitionId, op, value }: CustomFieldFilter) {
  const query = { field_definition_id: fieldDefinitionId, op, value };
  return callEndpoint('GET /api/v2/staff/clients/by-custom-field', { query }).then(
    responses.fieldMatches.parse,
  );
}

/** The ranks of two metrics are moved in steps, so none may stay in doubt. */
export const updateClientMetricSetting = (id: string, metricId: string, body: object) =>
  throughCuts(() =>
    callEndpoint('PUT /api/v2/staff/contracts/:id/metrics/:metricId', {
      params: { id, metricId },
      body,
    }),
  );

export const listContractTemplates = () =>
  callEndpoint('GET /api/v2/staff/contract-templates').then(responses.templates.parse);

/**
 * A template is recognised in the list by the values of its body, since its id is known only from
 * the response. Both the response and the listed templates have been through a schema.
 */
export const createContractTemplate = (body: V2CreateContractTemplateRequest) =>
  sendOnce(
    ['contract template', body],
    () =>
      callEndpoint('POST /api/v2/staff/contract-templates', { body }).then(
        responses.template.parse,
      ),
    async () => (await listContractTemplates()).templates.find(hasValues(body)),
  );

/**
 * Needs no `sendOnce`, since it addresses an existing template by its id and so can't add a second
 * one.
 */
export const updateContractTemplate = (id: string, body: V2UpdateContractTemplateRequest) =>
  callEndpoint('PUT /api/v2/staff/contract-templates/:id', { params: { id }, body }).then(
    responses.template.parse,
  );

export const deleteContractTemplate = (id: string) =>
  deleteRecord('DELETE /api/v2/staff/contract-templates/:id', { id });

/**
 * The schema is built anew at each call, around the same rule schema that checks the answer to an
 * update.
 */
export const listAlertRules = () =>
  callEndpoint('GET /api/v2/staff/alert-rules').then(
    z.object({ rules: serverList(alertRuleSchema) }).parse,
  );

/**
 * A rule is addressed by its kind, not by an id.
 */
export const updateAlertRule = (kind: string, body: AlertRuleChange) =>
  callEndpoint('PUT /api/v2/staff/alert-rules/:kind', { params: { kind }, body }).then(
    alertRuleSchema.parse,
  );
