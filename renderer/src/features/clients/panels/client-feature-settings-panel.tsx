/*
 * Shows a switch for each app feature of a client, below the choice of the client's group. The
 * panel reads the settings once and passes each row its state; a row writes its own feature and
 * reports the outcome back. The panel turns these reports into one shared alert below the list. A
 * lost client, a read error and a pending read each replace the whole content, in that order.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, ErrorState, Spinner, Switch } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PanelProps } from '@/features/contribution';
import { useHasLostClient } from '@/hooks/use-assignment';
import {
  useClientFeatureSettings,
  useUpdateClientFeatureSettings,
} from '@/hooks/use-client-feature-settings';
import {
  CLIENT_FEATURE_DEFINITIONS,
  type ClientFeatureKey,
  clientFeatureDescriptionKey,
  clientFeatureLabelKey,
} from '@/lib/client-features';
import { onOff, trackUsage } from '@/lib/usage/reporting';
import { GroupAssignment } from '../components/group-assignment';

/** Which features the client's app shows, and the client's group. */
export function ClientFeatureSettingsPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { data, error, isFetching, refetch } = useClientFeatureSettings(clientId);
  // Holds the outcome of the save that was reported last, so a later success in another row clears
  // the alert.
  const [hasFailed, setFailed] = useState(false);
  // This hook call must stay above the first return, as React needs the same hooks in each render.
  if (useHasLostClient(clientId))
    return <p className="text-foreground-muted">{t('clients.notAssigned')}</p>;
  // Tested before the data, so a failed refresh shows the error even when older settings are still
  // there.
  if (error)
    return (
      <ErrorState
        variant="compact"
        title={t('clients.featureSettings.loadError')}
        error={error}
        onRetry={() => void refetch()}
        retryDisabled={isFetching}
      />
    );
  if (!data) return <LoadingState message={t('clients.featureSettings.loading')} />;
  // A feature counts as on unless its setting is exactly false: a key that is missing from the
  // data gives undefined and shows as on.
  return (
    <div className="flex max-w-160 flex-col gap-4">
      <GroupAssignment clientId={clientId} />
      <p className="text-foreground-muted">{t('clients.featureSettings.intro')}</p>
      <ul className="divide-y divide-hairline">
        {CLIENT_FEATURE_DEFINITIONS.map(({ key }) => (
          <FeatureRow
            key={key}
            clientId={clientId}
            feature={key}
            isOn={data[key] !== false}
            onSaved={(ok) => setFailed(!ok)}
          />
        ))}
      </ul>
      {hasFailed && (
        <p role="alert" className="text-danger-ink">
          {t('clients.featureSettings.saveError')}
        </p>
      )}
    </div>
  );
}

interface FeatureRowProps {
  clientId: string;
  feature: ClientFeatureKey;
  /**
   * Comes from the settings the panel has read; the row keeps no copy of its own.
   */
  isOn: boolean;
  /**
   * Called when a save has ended, with false if it failed.
   */
  onSaved: (succeeded: boolean) => void;
}

/** Each row saves by itself, so that the others stay usable meanwhile. */
function FeatureRow({ clientId, feature, isOn, onSaved }: FeatureRowProps) {
  const { t } = useTranslation();
  // A mutation per row, so that its pending state locks and marks this row alone.
  const update = useUpdateClientFeatureSettings(clientId);
  const label = t(clientFeatureLabelKey(feature));
  // Sends just the changed key, so the row does not write back the other features as it last saw
  // them.
  const toggle = (on: boolean) =>
    update.mutate(
      { [feature]: on },
      {
        // Counted after success, so failed attempts do not enter the usage figures.
        onSuccess: () => trackUsage('client_feature_toggled', { feature, state: onOff(on) }),
        // The error is null after a success, which makes the report true.
        onSettled: (_, error) => onSaved(!error),
      },
    );
  // The switch is locked during a save, so a second toggle cannot overtake the first.
  return (
    <li className="flex min-h-13 items-center gap-3">
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-2 font-medium">
          {label}
          {!isOn && <Badge variant="warning">{t('clients.featureSettings.hidden')}</Badge>}
        </p>
        <p className="text-2xs text-foreground-muted">{t(clientFeatureDescriptionKey(feature))}</p>
      </div>
      {update.isPending && <Spinner size="sm" />}
      <Switch
        checked={isOn}
        disabled={update.isPending}
        onCheckedChange={toggle}
        aria-label={t('clients.featureSettings.toggleFeature', { label })}
      />
    </li>
  );
}
