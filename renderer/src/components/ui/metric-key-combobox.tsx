import { METRICS } from '@shared/metrics/definitions';
import { canonicalMetricKey, isBooleanMetric, storedMetricKey } from '@shared/metrics/keys';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { unitScale } from '@/lib/format';
import { SearchableSelect, type SearchableSelectProps } from './searchable-select';

const DOMAINS = ['health', 'nutrition', 'workout', 'supplement', 'cycle'] as const;

export interface MetricKeyComboboxProps
  extends Omit<SearchableSelectProps, 'options' | 'groups' | 'value' | 'onChange'> {
  /** In any spelling. */
  value: string | null | undefined;
  /** Called with the spelling that rows store. */
  onChange: (metricKey: string) => void;
  /** Also offers what is answered with yes or no, and never reaches a figure. */
  answers?: boolean;
}

/** The choice of one metric of the catalogue, by its name. */
export function MetricKeyCombobox({ value, onChange, answers, ...field }: MetricKeyComboboxProps) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const units = useUnitSystem();
  const chosen = value && canonicalMetricKey(value);
  const options = useMemo(() => {
    const byLabel = new Intl.Collator(language);
    // The others are computed for analyses: nobody enters them, and no screen shows them by themselves.
    return METRICS.filter(
      ({ key, profile, metricClass }) =>
        key === chosen ||
        ((metricClass !== 'E' || profile !== 'none') && (answers || !isBooleanMetric(key))),
    )
      .map(({ key, nameDe, nameEn, unit }) => ({
        value: key,
        label: language === 'de' ? nameDe : nameEn,
        group: key.slice(0, key.indexOf('.')),
        hint: unitScale(unit, units).label,
      }))
      .sort((a, b) => byLabel.compare(a.label, b.label));
  }, [language, units, chosen, answers]);
  return (
    <SearchableSelect
      {...field}
      options={options}
      groups={DOMAINS.map((domain) => ({ key: domain, label: t(`common.metricDomain.${domain}`) }))}
      value={chosen}
      onChange={(key) => onChange(storedMetricKey(key))}
    />
  );
}
