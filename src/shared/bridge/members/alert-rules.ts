import { request } from '../member';

/** The rules that flag a client for attention. */
export const alertRuleMembers = {
  listAlertRules: request<[], unknown>('alert-rules:list'),
  updateAlertRule: request<[ruleKind: string, body: unknown], unknown>('alert-rules:update'),
};
