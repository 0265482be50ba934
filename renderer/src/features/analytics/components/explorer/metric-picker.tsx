/*
 * Lets the user search for metrics and tick them, grouped by domain. The outer component owns only
 * the search text; the chosen keys belong to the parent and come back in through its props after
 * each change. The list is a memoised component that gets a deferred copy of the search text, so
 * the input can show a keystroke before the long list is drawn again.
 */
import { containsText } from '@shared/text/contains-text';
import { memo, useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SearchInput } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { EmptyNote } from '@/components/ui/empty-note';
import { toggled } from '@/lib/toggled';
import { METRIC_GROUPS, useMetricChoices } from '../../hooks/use-metric-choices';
import { Group } from '../parts';

interface MetricPickerProps {
  clientId: string;
  /**
   * Compared by reference in the memoised list, so a new array with the same keys draws the
   * choices again too.
   */
  metricKeys: readonly string[];
  /** Keep it stable: a new one draws all choices again. */
  onChange: (draft: { metricKeys: string[] }) => void;
}

export function MetricPicker(props: MetricPickerProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  return (
    <fieldset className="flex min-w-0 flex-col gap-2">
      <legend className="mb-1 font-medium">
        {t('analytics.presetForm.metrics', { chosen: props.metricKeys.length })}
      </legend>
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('analytics.presetForm.searchMetrics')}
      />
      <Choices {...props} search={useDeferredValue(search)} />
    </fieldset>
  );
}

/** With every exercise of the portfolio there are hundreds, so typing in the form leaves them out. */
const Choices = memo(function Choices({
  clientId,
  metricKeys,
  onChange,
  search,
}: MetricPickerProps & { search: string }) {
  const { t } = useTranslation();
  // The search looks at the label the user reads, not at the metric key.
  const found = useMetricChoices(clientId).filter(({ label }) => containsText(search, label));
  return (
    <div className="flex h-52 flex-col gap-3 overflow-y-auto p-0.5">
      {found.length === 0 && <EmptyNote>{t('common.nothingFound')}</EmptyNote>}
      {METRIC_GROUPS.map((group) => {
        // The dot belongs to the prefix: without it a group called "body" would also take keys
        // such as "bodyfat.x". A group with no match is left out together with its title.
        const choices = found.filter(({ key }) => key.startsWith(`${group}.`));
        return (
          choices.length > 0 && (
            <Group key={group} title={t(`common.metricDomain.${group}`)}>
              <div className="grid grid-cols-2 gap-x-4 gap-y-1">
                {choices.map(({ key, label }) => (
                  <Checkbox
                    key={key}
                    label={label}
                    checked={metricKeys.includes(key)}
                    onChange={() => onChange({ metricKeys: toggled(metricKeys, key) })}
                  />
                ))}
              </div>
            </Group>
          )
        );
      })}
    </div>
  );
});
