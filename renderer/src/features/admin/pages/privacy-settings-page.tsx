/*
 * Lets the company's client contact setting be switched and saved, with the legal centre below it.
 * Moving the switch only records a choice; the page's primary action sends it, and success clears
 * it so that the switch follows the stored setting again. As long as a choice is held, the unsent
 * guard is told of it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { ErrorState, Switch } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { LegalCenter } from '@/features/legal/components/legal-center';
import { useCompanyId } from '@/hooks/use-company-id';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { AdminPageShell } from '../components/admin-kit';
import { SaveNotice } from '../components/save-notice';
import { usePrivacySettings, useUpdatePrivacy } from '../hooks/use-company';

export function PrivacySettingsPage() {
  const companyId = useCompanyId();
  // The key remounts the settings when the company changes, so a choice made for one company
  // cannot be saved to another.
  return <PrivacySettings key={companyId} companyId={companyId} />;
}

function PrivacySettings({ companyId }: { companyId: string | undefined }) {
  const { t } = useTranslation();
  const { data: settings, error, isLoading, refetch } = usePrivacySettings(companyId);
  const { canEdit } = useTablePermission('companies');
  const update = useUpdatePrivacy();
  // Comparing as text accepts both true and 'true'. Settings that are not there yet become
  // 'undefined' and count as off.
  const isAllowed = String(settings?.allowClientContacts) === 'true';
  // Undefined means that nothing is waiting to be saved; otherwise this is the value the user
  // wants.
  const [choice, setChoice] = useState<boolean>();
  // A switch looks as if it had taken effect already.
  useUnsentGuard({
    isUnsent: choice !== undefined,
    isSending: update.isPending,
    discard: () => setChoice(undefined),
  });
  const label = t('admin.privacy.toggles.allow_client_contacts.label');

  // Does nothing without a company or a choice. The test is for undefined because false is a real
  // choice: it turns contacts off.
  function save(): void {
    if (!companyId || choice === undefined) return;
    // The choice is cleared on success only, so after a failed save the switch stays where the
    // user put it and the save can be repeated.
    update.mutate(
      { companyId, updates: { allow_client_contacts: choice } },
      { onSuccess: () => setChoice(undefined) },
    );
  }

  // Without the right to edit, the primary action is left out altogether and the switch is
  // disabled, but the setting can still be read.
  return (
    <AdminPageShell
      title={t('admin.privacy.title')}
      subtitle={t('legal.intro')}
      icon="shield"
      {...(canEdit && {
        primaryAction: {
          label: t(update.isPending ? 'admin.common.saving' : 'admin.common.saveChanges'),
          disabled: !settings || error !== null || choice === undefined,
          loading: update.isPending,
          onClick: save,
        },
      })}
    >
      <div className="max-w-160">
        {isLoading && <LoadingState message={t('admin.privacy.loading')} />}
        {error && <ErrorState error={error} onRetry={() => void refetch()} />}
        <SaveNotice
          saved={update.isSuccess}
          failure={update.isError ? t('legal.error') : undefined}
        />
        {settings && (
          <SettingsGroup title={t('admin.privacy.clients')}>
            <SettingsRow
              label={label}
              description={t('admin.privacy.toggles.allow_client_contacts.description')}
            >
              <Switch
                aria-label={label}
                checked={choice ?? isAllowed}
                disabled={!canEdit || update.isPending}
                onCheckedChange={(checked) => {
                  // Forgets the outcome of the previous save, which SaveNotice would otherwise go
                  // on showing beside a new choice.
                  update.reset();
                  // With true stored, switching off sets the choice to false. Switching on again
                  // matches the stored value and sets undefined, which disables saving and
                  // releases the guard.
                  setChoice(checked === isAllowed ? undefined : checked);
                }}
              />
            </SettingsRow>
          </SettingsGroup>
        )}
        <LegalCenter />
      </div>
    </AdminPageShell>
  );
}
