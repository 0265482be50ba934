/*
 * Lets the owner decide for the whole company whether cycle tracking is on, and shows the same
 * switch disabled to everyone else. The stored override and the default come from one hook, and a
 * pick runs through choose, which writes it and reads the setting again if the write fails. The
 * selected segment is computed from the hook's override, not from local state, so a pick shows
 * once the hook delivers the new value. The one state kept here is the last failure, shown below
 * the row.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { ErrorState, Spinner } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import { useAction } from '@/hooks/use-action';
import { useCycleTrackingSetting, useSetCycleTracking } from '@/hooks/use-cycle-tracking-setting';
import { readCycleTrackingState } from '@/lib/cycle-tracking-state';
import { friendlyError } from '@/lib/friendly-error';
import { onOff } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { SettingsPage } from '../components/settings-page';

/**
 * null means that nothing is overridden and the default applies, while false is an override of its
 * own. So 'inherit' and 'off' differ even where the default is off.
 */
const OVERRIDES = { inherit: null, on: true, off: false } as const;

type Choice = keyof typeof OVERRIDES;

export function FeatureSettingsPage() {
  const { t } = useTranslation();
  const isOwner = useAuthStore(({ role }) => role === 'owner');
  const { override, flavorDefault, loaded, isLoading, error, refetch } = useCycleTrackingSetting();
  const { setCycleTracking } = useSetCycleTracking();
  const [failure, setFailure] = useState<unknown>();
  const { run, isBusy } = useAction(setFailure);

  function choose(choice: Choice): void {
    // Clears the message of an earlier attempt, so that it doesn't stand beside the new one.
    setFailure(undefined);
    const wanted = OVERRIDES[choice];
    void run(async () => {
      try {
        await setCycleTracking(wanted);
      } catch (reason) {
        // The server may have stored the choice, and only its response been lost.
        const { data } = await refetch();
        // If 'on' was picked and the fresh read says true, the write did arrive and the error is
        // dropped. If it still says null, the first error is thrown on and reaches setFailure
        // through run.
        if (readCycleTrackingState(data).override !== wanted) throw reason;
      }
    });
  }

  return (
    <SettingsPage
      section="features"
      title={t('featureSettings.title')}
      subtitle={t(isOwner ? 'featureSettings.subtitle' : 'featureSettings.ownerOnly')}
    >
      <SettingsGroup title={t('featureSettings.health')}>
        <SettingsRow
          label={t('featureSettings.cycleTracking')}
          description={t('featureSettings.cycleTrackingHint')}
        >
          {isLoading && <Spinner size="sm" />}
          {loaded && (
            <Segments<Choice>
              aria-label={t('featureSettings.cycleTracking')}
              disabled={!isOwner || isBusy}
              value={override === null ? 'inherit' : onOff(override)}
              options={[
                { value: 'inherit', label: t(`featureSettings.inherit.${onOff(flavorDefault)}`) },
                { value: 'on', label: t('featureSettings.on') },
                { value: 'off', label: t('featureSettings.off') },
              ]}
              onChange={choose}
            />
          )}
        </SettingsRow>
        {error && !loaded && <ErrorState variant="compact" error={error} onRetry={refetch} />}
        {failure !== undefined && (
          <p role="alert" className="text-danger-ink">
            {friendlyError(failure)}
          </p>
        )}
      </SettingsGroup>
    </SettingsPage>
  );
}
