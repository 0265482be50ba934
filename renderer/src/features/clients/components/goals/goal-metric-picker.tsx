/*
 * Edits the ordered list of metrics linked to a goal. A pick in the search field is appended at
 * the end, and a badge's remove button filters its key out, so the next key moves up when the
 * first goes. The list belongs to the parent: both actions pass a new array to onChange and leave
 * keys untouched.
 */
import { isBooleanMetric } from '@shared/metrics/keys';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useAvailableMetricKeys } from '../../hooks/use-available-metric-keys';

interface GoalMetricPickerProps {
  /** The first is the primary one. */
  keys: readonly string[];
  onChange: (keys: string[]) => void;
}

export function GoalMetricPicker({ keys, onChange }: GoalMetricPickerProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.goals.form' });
  const { nameFor } = useMetricDisplayNames();
  // Filters and maps in one pass, since an empty array adds nothing to the result. Leaving out
  // linked keys prevents duplicates, which would clash as React keys and be removed together.
  const options = useAvailableMetricKeys().flatMap(({ metric_key: value }) =>
    value && !keys.includes(value) && !isBooleanMetric(value)
      ? { value, label: nameFor(value) }
      : [],
  );
  return (
    <div className="col-span-full flex flex-col gap-2">
      <SearchableSelect
        label={t('metrics')}
        placeholder={t('linkMetric')}
        hint={t(keys.length > 1 ? 'metricsCountAsOne' : 'metricsHint')}
        value=""
        options={options}
        onChange={(key) => onChange([...keys, key])}
      />
      <div className="flex flex-wrap gap-2 empty:hidden">
        {keys.map((key) => (
          <Badge key={key} size="md" className="pr-0">
            {nameFor(key)}
            <RemoveButton
              icon="close"
              label={t('unlink', { name: nameFor(key) })}
              onClick={() => onChange(keys.filter((each) => each !== key))}
            />
          </Badge>
        ))}
      </div>
    </div>
  );
}
