import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SearchInput } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { METRIC_GROUPS, useMetricChoices } from '../../hooks/use-metric-choices';
import { Group, Muted } from '../parts';

interface MetricPickerProps {
  clientId: string;
  value: readonly string[];
  onChange: (metricKeys: string[]) => void;
}

export function MetricPicker({ clientId, value, onChange }: MetricPickerProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const found = useMetricChoices(clientId).filter(({ label }) => containsText(search, label));
  const toggle = (key: string) =>
    onChange(value.includes(key) ? value.filter((each) => each !== key) : [...value, key]);
  return (
    <fieldset className="flex min-w-0 flex-col gap-2">
      <legend className="mb-1 font-medium">
        {t('analytics.presetForm.metrics', { chosen: value.length })}
      </legend>
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('analytics.presetForm.searchMetrics')}
      />
      <div className="flex h-52 flex-col gap-3 overflow-y-auto p-0.5">
        {found.length === 0 && <Muted>{t('common.nothingFound')}</Muted>}
        {METRIC_GROUPS.map((group) => {
          const choices = found.filter(({ key }) => key.startsWith(`${group}.`));
          return (
            choices.length > 0 && (
              <Group key={group} title={t(`analytics.presetForm.group.${group}`)}>
                <div className="grid grid-cols-2 gap-x-4 gap-y-1">
                  {choices.map(({ key, label }) => (
                    <Checkbox
                      key={key}
                      label={label}
                      checked={value.includes(key)}
                      onChange={() => toggle(key)}
                    />
                  ))}
                </div>
              </Group>
            )
          );
        })}
      </div>
    </fieldset>
  );
}
