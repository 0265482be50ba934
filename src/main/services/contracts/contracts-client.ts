/** The server's contract routes. Writes return the raw response, which may echo committed rows. */

import { type AlertRuleChange, alertRuleSchema } from '@shared/analytics/alert-rule';
import type { CustomFieldFilter } from '@shared/bridge/members/contracts';
import {
  contractResponses as responses,
  type V2ApplyContractTemplateRequest,
  type V2AttachContractGoalRequest,
  type V2CreateContractRequest,
  type V2CreateContractTemplateRequest,
  type V2RenewContractRequest,
  type V2UpdateContractTemplateRequest,
} from '@shared/contracts/contract-types';
import { z } from 'zod';
import { authedFetchV1, authedFetchV2 } from '../sdk/authed-fetch';
import { resolveEndpoint } from '../server-address';

const at = (path: string, params: Readonly<Record<string, string>>) =>
  resolveEndpoint({ path }, params);

const send = (method: 'POST' | 'PUT' | 'DELETE', path: string, body?: object) =>
  authedFetchV2(path, { method, body: body && JSON.stringify(body) });

export const createContract = (body: V2CreateContractRequest) =>
  send('POST', '/staff/contracts', body);

export const renewContract = (id: string, body: V2RenewContractRequest) =>
  send('POST', at('/staff/contracts/:id/renew', { id }), body);

export const attachContractGoal = (id: string, body: V2AttachContractGoalRequest) =>
  send('POST', at('/staff/contracts/:id/goals', { id }), body);

export const detachContractGoal = (id: string, goalId: string) =>
  send('DELETE', at('/staff/contracts/:id/goals/:goalId', { id, goalId }));

export const applyContractTemplate = (id: string, body: V2ApplyContractTemplateRequest) =>
  send('POST', at('/staff/contract-templates/:id/apply', { id }), body);

export const getContractGoalCompletion = (id: string) =>
  authedFetchV2(at('/staff/contracts/:id/goal-completion', { id })).then(
    responses.goalCompletion.parse,
  );

export function getContractRenewals({
  from,
  to,
}: {
  readonly from?: string;
  readonly to?: string;
} = {}) {
  const query = new URLSearchParams({ ...(from && { from }), ...(to && { to }) });
  const path = `/analytics/staff/contracts/renewals${query.size ? `?${query}` : ''}`;
  return authedFetchV1(path).then(responses.renewals.parse);
}

export const getEngagementChain = (id: string) =>
  authedFetchV1(at('/analytics/staff/clients/:id/engagement-chain', { id })).then(
    responses.engagementChain.parse,
  );

export function filterClientsByCustomField({ fieldDefinitionId, op, value }: CustomFieldFilter) {
  const query = new URLSearchParams({ field_definition_id: fieldDefinitionId, op, value });
  return authedFetchV2(`/staff/clients/by-custom-field?${query}`).then(
    responses.fieldMatches.parse,
  );
}

export const updateClientMetricSetting = (id: string, metricId: string, body: object) =>
  send('PUT', at('/staff/contracts/:id/metrics/:metricId', { id, metricId }), body);

export const listContractTemplates = () =>
  authedFetchV2('/staff/contract-templates').then(responses.templates.parse);

export const createContractTemplate = (body: V2CreateContractTemplateRequest) =>
  send('POST', '/staff/contract-templates', body).then(responses.template.parse);

export const updateContractTemplate = (id: string, body: V2UpdateContractTemplateRequest) =>
  send('PUT', at('/staff/contract-templates/:id', { id }), body).then(responses.template.parse);

export async function deleteContractTemplate(id: string): Promise<void> {
  await send('DELETE', at('/staff/contract-templates/:id', { id }));
}

export const listAlertRules = () =>
  authedFetchV2('/staff/alert-rules').then(z.object({ rules: z.array(alertRuleSchema) }).parse);

export const updateAlertRule = (kind: string, body: AlertRuleChange) =>
  send('PUT', at('/staff/alert-rules/:kind', { kind }), body).then(alertRuleSchema.parse);
