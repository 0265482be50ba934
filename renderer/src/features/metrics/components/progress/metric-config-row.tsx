/*
 * Draws one metric's row in the configuration table: its name with badges, the focus ranks and the
 * switches. The row keeps no settings itself. It reads them from `metric.setting` and reports
 * changes through `onSwitch` and `focus.onChange`, so a switch moves only when the setting passed
 * in has changed.
 */
import { useTranslation } from 'react-i18next';
import { Badge, Switch, UIcon } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { unitScale } from '@/lib/format';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import type { HealthConsentState } from '../../lib/health-consent-state';
import {
  type MetricSettingField,
  metricNeedsHealthConsent,
  type ProgressMetric,
} from '../../lib/metric-settings';
import { FocusControl, type FocusControlProps } from './focus-control';

/**
 * Pairs a setting field with the caption that ends its translation keys. The table's head and its
 * rows both run through this list, which keeps the columns aligned. A further pair also needs a
 * caption and a hint text under that name.
 */
export const SWITCHES = [
  ['is_enabled', 'track'],
  ['client_can_view', 'view'],
  ['client_can_log', 'log'],
] as const;

interface MetricConfigRowProps {
  metric: ClientMetric;
  consent: HealthConsentState;
  /**
   * `isTracked` is left out because the row derives it from its own setting, so the ranks and the
   * tracking switch can't disagree.
   */
  focus: Omit<FocusControlProps, 'isTracked'>;
  /** Devices send its values. */
  isMeasured: boolean;
  disabled: boolean;
  onSwitch: (field: MetricSettingField, value: boolean) => void;
}

export function MetricConfigRow({
  metric,
  consent,
  focus,
  isMeasured,
  disabled,
  onSwitch,
}: MetricConfigRowProps) {
  const { t } = useTranslation();
  // A metric without a key can be switched off but not on: a switch that is off is disabled, while
  // one that is still on can be used until it is off.
  const { definition, name, setting, key } = metric;
  // Without a setting row every field counts as off.
  const isOn = (field: MetricSettingField) => Boolean(setting?.[field]);
  const unit = unitScale(definition.unit, useUnitSystem()).label;
  return (
    <tr className="h-12 border-hairline border-b">
      <th scope="row" className="pr-3 text-left font-normal">
        <span className="flex items-center gap-2">
          <span title={name} className="truncate font-medium">
            {name}
          </span>
          {isMeasured && (
            <Badge>
              <UIcon name="watch" size={12} />
              {t('clients.progress.fromDevice')}
            </Badge>
          )}
          <ConsentBadge metric={definition} consent={consent} />
        </span>
        {!key && (
          <span className="block text-2xs text-foreground-subtle">
            {t('clients.progress.nameOnly')}
          </span>
        )}
        {unit && (
          <span className="block text-2xs text-foreground-subtle">
            {t('clients.progress.unit', { unit })}
          </span>
        )}
      </th>
      <td>
        <FocusControl {...focus} isTracked={isOn('is_enabled')} />
      </td>
      {SWITCHES.map(([field, caption]) => (
        <td key={field}>
          <span className="flex justify-center">
            <Switch
              aria-label={t(`clients.progress.${caption}`)}
              checked={isOn(field)}
              disabled={disabled || (!key && !isOn(field))}
              onCheckedChange={(value) => onSwitch(field, value)}
            />
          </span>
        </td>
      ))}
    </tr>
  );
}

/**
 * Tells whether a metric that needs health consent has it. Metrics that don't need it get no badge
 * at all.
 */
function ConsentBadge({
  metric,
  consent,
}: {
  metric: ProgressMetric;
  consent: HealthConsentState;
}) {
  const { t } = useTranslation();
  if (!metricNeedsHealthConsent(metric)) return null;
  // Until the consent is loaded, an absent grant proves nothing. Without this step the row would
  // report missing consent during every load.
  if (!consent.loaded) return <Badge variant="muted">{t('health.consent.unknown')}</Badge>;
  // Used only when the category isn't granted; it separates consent that was taken back from
  // consent that is simply not there.
  const hint = consent.withdrawn.has(metric.category) ? 'withdrawnHint' : 'noConsentHint';
  return consent.granted.has(metric.category) ? (
    <Badge variant="success">{t('clients.progress.consented')}</Badge>
  ) : (
    <span title={t(`clients.progress.${hint}`)} className="flex">
      <Badge variant="warning">{t('clients.progress.noConsent')}</Badge>
    </span>
  );
}
