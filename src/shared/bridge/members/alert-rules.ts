import type { AlertRule, AlertRuleChange } from '../../analytics/alert-rule';
import { request } from '../member';

/** The rules that flag a client for attention. */
export const alertRuleMembers = {
  listAlertRules: request<[], { readonly rules: readonly AlertRule[] }>('alert-rules:list'),
  updateAlertRule: request<[ruleKind: string, body: AlertRuleChange], AlertRule>(
    'alert-rules:update',
  ),
};
