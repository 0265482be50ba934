/*
 * Shows the user's notification rules as cards and lets them write a new one in an editor above
 * the list. The rules come straight from the rules store, so a rule that is added, changed or
 * removed there appears here without being passed back. The page itself holds nothing but whether
 * the editor is open.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { Button } from '@/components/ui/button';
import { NoticeState } from '@/components/ui/notice-state';
import { UIcon } from '@/components/ui/uicon';
import { RuleCard } from '../components/rule-card';
import { RuleEditor } from '../components/rule-editor';
import { useNotificationRulesStore } from '../lib/rules-store';

export function NotificationRulesPage() {
  const { t } = useTranslation();
  // Selecting the array alone keeps the page from rendering for anything else in the store. It
  // relies on the store replacing the array with each change.
  const rules = useNotificationRulesStore((store) => store.rules);
  // While this is true, the button in the header is disabled, so a second editor can't be asked
  // for, and the notice for an empty list gives way to the editor.
  const [isEditing, setEditing] = useState(false);
  const edit = () => setEditing(true);
  return (
    <PageFrame
      icon="lightning"
      title={t('settings.sidebar.automationRules')}
      subtitle={t('settings.notificationRules.subtitle')}
      actions={
        <Button
          variant="secondary"
          aria-label={t('settings.notificationRules.addAriaLabel')}
          disabled={isEditing}
          onClick={edit}
        >
          <UIcon name="plus" size={14} />
          {t('settings.notificationRules.createRule')}
        </Button>
      }
      className="max-w-172 gap-3"
    >
      {isEditing && <RuleEditor onClose={() => setEditing(false)} />}
      {rules.length === 0 && !isEditing && (
        <NoticeState
          icon="lightning"
          title={t('settings.notificationRules.empty.title')}
          description={t('settings.notificationRules.empty.body')}
          action={
            <Button variant="primary" onClick={edit}>
              {t('settings.notificationRules.empty.cta')}
            </Button>
          }
          className="pt-16"
        />
      )}
      {rules.map((rule) => (
        <RuleCard key={rule.id} rule={rule} />
      ))}
    </PageFrame>
  );
}
