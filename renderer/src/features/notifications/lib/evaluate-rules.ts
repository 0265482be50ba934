/*
 * Turns an event into local notifications by running the enabled rules that have its trigger. Each
 * match adds an entry, is recorded in the rules store and asks for the sound.
 */
import { i18n } from '@/i18n';
import { isQuietNow, playNotificationSound } from './notification-sound';
import { useNotificationStore } from './notification-store';
import {
  isSupportedNotificationRule,
  type TriggerType,
  useNotificationRulesStore,
} from './rules-store';

/** Runs the user's rules for an event. */
export function evaluateRules(trigger: TriggerType): void {
  // In quiet time the rules are skipped entirely: no entry is added and no trigger recorded, nor
  // is either made up for later.
  if (isQuietNow()) return;
  const { rules, recordTrigger } = useNotificationRulesStore.getState();
  for (const rule of rules) {
    if (!rule.enabled || rule.trigger.type !== trigger) continue;
    if (!isSupportedNotificationRule(rule)) continue;
    const { title, body } = rule.action.params;
    // An empty title or body counts as missing, so the rule's own name and description stand in.
    useNotificationStore.getState().addNotification({
      type: 'system',
      title: title || rule.name,
      body: body || rule.description || i18n.t('notifications.automationTriggered'),
    });
    recordTrigger(rule.id);
    playNotificationSound();
  }
}
