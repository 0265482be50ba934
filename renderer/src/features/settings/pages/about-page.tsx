/*
 * Shows the running version, the state of updates with buttons to check and install, and the
 * setting for usage data. The update status from useUpdateStatus drives the texts, while the
 * mutation only starts a check and reports that it is pending. The install button appears whenever
 * noticeVersion names a version, independently of the sentence beside it.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Button } from '@/components/ui';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useUpdateStatus } from '@/hooks/use-update-status';
import { NO_VALUE } from '@/lib/format';
import { request } from '@/lib/ipc/bridge-calls';
import { InstallUpdateButton } from '../components/install-update-button';
import { ProductUsageSetting } from '../components/product-usage-setting';
import { SettingsPage } from '../components/settings-page';
import { noticeVersion, updateMessage } from '../lib/update-offer';

const checkForUpdate = request('checkForUpdate');

/**
 * The order of the tests decides which sentence wins when several would fit.
 */
function describe(update: UpdateCheckStatus, t: TFunction): string {
  const { status } = update;
  // These two come before any version, so a version already known is not named during a new check.
  if (status === 'checking' || status === 'error') return t(`settings.about.states.${status}`);
  const version = noticeVersion(update);
  // Comes before 'unconfigured', so that an installation without updates of its own still names a
  // recommended version.
  if (version) return updateMessage(update, version, t);
  if (status === 'unconfigured') return t('settings.about.states.unconfigured');
  // Before the first check nobody knows which version is the latest.
  return update.latestVersion ? t('settings.about.states.up-to-date') : '';
}

export function AboutPage() {
  const { t } = useTranslation();
  // May be undefined; the version then shows NO_VALUE, and the description and the install button
  // are left out.
  const update = useUpdateStatus();
  // Its result is not read here: what a check finds reaches the page through the update status.
  const check = useIpcMutation(() => checkForUpdate());
  return (
    <SettingsPage
      section="about"
      title={t('settings.sidebar.about')}
      subtitle={t('settings.navigation.descriptions.about')}
    >
      <SettingsGroup title={BRAND_CONFIG.appName}>
        <SettingsRow label={t('settings.about.version')}>
          <span className="figures select-text text-foreground-muted">
            {update?.currentVersion || NO_VALUE}
          </span>
        </SettingsRow>
        <SettingsRow
          label={t('settings.about.updates')}
          description={<span role="status">{update && describe(update, t)}</span>}
        >
          <div className="flex gap-2">
            {update && noticeVersion(update) && (
              <InstallUpdateButton status={update} variant="primary" />
            )}
            <Button
              variant="secondary"
              size="sm"
              loading={check.isPending || update?.status === 'checking'}
              onClick={() => check.mutate()}
            >
              {t('settings.about.check')}
            </Button>
          </div>
        </SettingsRow>
      </SettingsGroup>
      <ProductUsageSetting />
    </SettingsPage>
  );
}
