/*
 * Shows one notification rule as a card, with its trigger and action as an if-then line and a
 * footnote on its use. It keeps no state: the switch and the delete button call the store with the
 * rule's id, and the rule itself comes in as a prop.
 */
import { useTranslation } from 'react-i18next';
import { RemoveButton } from '@/components/ui/remove-button';
import { Switch } from '@/components/ui/switch';
import { UIcon } from '@/components/ui/uicon';
import { formatDate } from '@/lib/format';
import {
  caveatOf,
  isSupportedNotificationRule,
  type NotificationRule,
  useNotificationRulesStore,
} from '../lib/rules-store';

export function RuleCard({ rule }: { rule: NotificationRule }) {
  const { t } = useTranslation();
  // Fetches the actions without subscribing, so a change in the store doesn't by itself render
  // each card again.
  const { toggleRule, deleteRule } = useNotificationRulesStore.getState();
  const { id, name, description, enabled, trigger, action, triggerCount, lastTriggered } = rule;
  // An unsupported rule shows as off and can't be switched, even when `enabled` is true, but it
  // can still be deleted.
  const isSupported = isSupportedNotificationRule(rule);
  const caveat = caveatOf(rule);
  // React renders false and undefined as nothing, so a footnote without parts has no child nodes
  // and `empty:hidden` removes its margin too.
  return (
    <article aria-label={name} className="rounded-card border border-hairline px-4 py-3">
      <header className="flex items-center gap-3">
        <h2 title={name} className="flex-1 truncate font-medium">
          {name}
        </h2>
        <Switch
          aria-label={name}
          checked={enabled && isSupported}
          disabled={!isSupported}
          onCheckedChange={() => toggleRule(id)}
        />
        <RemoveButton
          icon="trash"
          label={t('settings.notificationRules.deleteRuleAria')}
          onClick={() => deleteRule(id)}
        />
      </header>
      {description && <p className="wrap-anywhere text-foreground-muted">{description}</p>}
      <p className="mt-2 flex flex-wrap items-center gap-x-2">
        <span className="text-foreground-muted">{t('settings.ruleBuilder.if')}</span>
        <span>{t(`settings.ruleBuilder.trigger.${trigger.type}`)}</span>
        <UIcon name="arrow-right" size={14} className="text-foreground-muted" />
        <span className="text-foreground-muted">{t('settings.ruleBuilder.then')}</span>
        <span>{t(`settings.ruleBuilder.action.${action.type}`)}</span>
      </p>
      <p className="mt-1 text-2xs text-foreground-muted empty:hidden">
        {caveat && t(caveat)}
        {triggerCount > 0 &&
          t('settings.notificationRules.triggeredCount', { count: triggerCount })}
        {lastTriggered !== undefined &&
          ` · ${t('settings.notificationRules.lastTriggered', { date: formatDate(new Date(lastTriggered)) })}`}
      </p>
    </article>
  );
}
