/*
 * Binds the calls for contracts, their goals, renewals, templates and alert rules to bridge
 * members by name. None has a fallback of its own, so on a bridge that lacks the member a page
 * gets a failure, never an empty list.
 */
import { request } from './bridge-calls';

export const contracts = {
  create: request('createContract'),
  renew: request('renewContract'),
  attachGoal: request('attachContractGoal'),
  detachGoal: request('detachContractGoal'),
  getGoalCompletion: request('getContractGoalCompletion'),
  getRenewals: request('getContractRenewals'),
  getRenewalsPage: request('getRenewalsPage'),
  listTemplates: request('listContractTemplates'),
  createTemplate: request('createContractTemplate'),
  updateTemplate: request('updateContractTemplate'),
  deleteTemplate: request('deleteContractTemplate'),
  applyTemplate: request('applyContractTemplate'),
  getEngagementChain: request('getEngagementChain'),
  filterClientsByCustomField: request('filterClientsByCustomField'),
  exportCsv: request('exportAnalyticsCsv'),
  listAlertRules: request('listAlertRules'),
  updateAlertRule: request('updateAlertRule'),
};
