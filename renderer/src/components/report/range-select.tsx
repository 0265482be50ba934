/*
 * Offers period lengths in a select. Option values are strings, so numbers become text on the way
 * in and numbers again for onChange.
 */
import { useTranslation } from 'react-i18next';
import { Select } from '@/components/ui/select';

interface RangeSelectProps {
  options: readonly number[];
  value: number;
  onChange: (value: number) => void;
  /**
   * Part of the translation key: 'months' looks up analytics.reportRange.months with the count.
   */
  unit?: 'days' | 'months';
}

export function RangeSelect({ options, value, onChange, unit = 'days' }: RangeSelectProps) {
  const { t } = useTranslation();
  return (
    <div className="w-44">
      <Select
        aria-label={t('common.period')}
        options={options.map((count) => ({
          value: String(count),
          label: t(`analytics.reportRange.${unit}`, { count }),
        }))}
        value={String(value)}
        onChange={(event) => onChange(Number(event.target.value))}
      />
    </div>
  );
}
