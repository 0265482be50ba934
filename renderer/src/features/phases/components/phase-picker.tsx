/*
 * Lets the user choose one of a person's phases, or none, in a select. The query hook delivers the
 * phases and their buckets, `buildPhaseOptions` turns them into options with translated labels,
 * and a choice leaves through `onChange` as an id or null. The selection itself stays with the
 * caller. While the query loads or after it failed the select is locked, and a failure adds a
 * retry button.
 */
import { useTranslation } from 'react-i18next';
import { Button, Select } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { usePhasesForUser } from '../hooks/use-phases';
import { buildPhaseOptions, type PhaseOptionSource, UNPHASED } from '../lib/phase-options';
import { phaseTrace } from '../lib/phase-trace';

interface PhasePickerProps {
  ownerProfileId: string;
  value: string | null | undefined;
  onChange: (phaseId: string | null) => void;
  label?: string;
  /** The caller shows the label itself. */
  hideLabel?: boolean;
  disabled?: boolean;
  /**
   * Ended phases are left out by default, but one that is bound still gets its option.
   */
  includePast?: boolean;
}

export function PhasePicker({
  ownerProfileId,
  value,
  onChange,
  label,
  hideLabel = false,
  disabled = false,
  includePast = false,
}: PhasePickerProps) {
  const { t } = useTranslation();
  const { phases, buckets, isLoading, isFetching, error, refetch } =
    usePhasesForUser(ownerProfileId);
  // Takes the translation key first, so that what it returns fits the label functions that
  // `buildPhaseOptions` calls for each phase.
  const named =
    (key: 'optionActive' | 'optionUpcoming' | 'optionPast') =>
    ({ name, intent }: PhaseOptionSource) =>
      t(`phases.picker.${key}`, { name, intent: enumLabel(t, 'phaseIntent', intent) });
  const options = buildPhaseOptions({
    ...buckets,
    all: phases,
    value,
    includePast,
    labels: {
      unphased: t('phases.picker.unphased'),
      unknown: isLoading ? '' : t('phases.picker.optionUnknown'),
      active: named('optionActive'),
      upcoming: named('optionUpcoming'),
      past: named('optionPast'),
    },
  });
  // Null, undefined and an empty string all select the "no phase" option.
  const shown = value || UNPHASED;
  // `onChange` checks this as well, so a choice from a list that was already open is dropped.
  const isLocked = disabled || isLoading || error !== null;
  phaseTrace('picker-render', {
    ownerProfileId,
    value,
    isLoading,
    phaseCount: phases.length,
    buckets: Object.fromEntries(Object.entries(buckets).map(([name, list]) => [name, list.length])),
    options: options.map((option) => option.value),
    valueIsAnOption: options.some((option) => option.value === shown),
  });

  return (
    <div className="min-w-0">
      <Select
        // A list that is open when the query fails must close.
        key={String(error === null)}
        {...{ [hideLabel ? 'aria-label' : 'label']: label ?? t('phases.picker.label') }}
        options={options}
        value={shown}
        disabled={isLocked}
        error={error ? t('clients.phases.loadError') : undefined}
        onChange={({ target }) =>
          isLocked || onChange(target.value === UNPHASED ? null : target.value)
        }
      />
      {error && (
        <Button
          type="button"
          variant="ghost"
          size="sm"
          loading={isFetching}
          onClick={() => refetch()}
        >
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
}
