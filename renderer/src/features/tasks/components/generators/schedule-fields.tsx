/*
 * Edits when a scheduled generator runs and for which clients, writing each change straight into
 * the shared draft form. The chosen frequency decides which day chips appear, and changing it
 * resets the chosen days. The client select shows one value for two draft fields:
 * `generatorTarget` combines them for display, and `TARGETS` splits the choice again when it
 * changes. For a personal generator the choice of all clients is withheld.
 */
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { FilterChip } from '@/components/ui/filter-chips';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useClients } from '@/hooks/use-clients';
import { toggled } from '@/lib/toggled';
import { useClientOptions } from '../../hooks/use-client-options';
import { useClientsOfLabel } from '../../hooks/use-clients-of-label';
import { useScheduleZone } from '../../hooks/use-schedule-zone';
import { generatorTarget, normalizeScheduleFrequency } from '../../lib/generator-model';
import { weekdayName } from '../../lib/task-look';
import { type GeneratorDraft, numberField } from './generator-fields';

/**
 * Number of day chips for each frequency. Zero draws none; otherwise the chips are numbered from
 * 1, so weekly gives 1 to 7 and monthly 1 to 31.
 */
const DAY_COUNTS = { daily: 0, weekly: 7, monthly: 31, custom: 0 };

/**
 * Translates each option of the client select into the two draft fields behind it. `assigned` and
 * `all_clients` share a `target_mode` and differ only in `client_scope`, so neither field alone
 * identifies the option. The first entry is also the fallback for an unknown value.
 */
const TARGETS = [
  { value: 'none', target_mode: 'none', client_scope: undefined },
  { value: 'single_client', target_mode: 'single_client', client_scope: undefined },
  { value: 'assigned', target_mode: 'all_clients', client_scope: 'assigned' },
  { value: 'all_clients', target_mode: 'all_clients', client_scope: undefined },
] as const;

interface ScheduleFieldsProps {
  form: GeneratorDraft;
  personal: boolean;
  creatorId: string | undefined;
}

/**
 * `creatorId` determines the time zone shown beside the time, the label of the `assigned` option
 * and whose clients are looked for in the roster.
 */
export function ScheduleFields({ form, personal, creatorId }: ScheduleFieldsProps) {
  const { t, i18n } = useTranslation();
  const zone = useScheduleZone(creatorId);
  const { values, change, errorOf } = form;
  const clients = useClientOptions(values.client_id);
  const clientsOfAuthor = useClientsOfLabel(creatorId);
  const { clients: roster, isLoading, error } = useClients();
  const target = generatorTarget(values.target_mode, values.client_scope);
  // The hint that the creator has no clients waits until the roster has loaded without an error.
  // Otherwise a list that is still empty would look like a creator without clients.
  const hasNoClient =
    target === 'assigned' &&
    !isLoading &&
    !error &&
    !roster.some(({ trainers }) => trainers.some(({ id }) => id === creatorId));
  // A new frequency resets the days to `[1]`, because a monthly 31 has no chip in a week. Picking
  // the same frequency again changes nothing and so keeps the days. Toggled days are sorted with a
  // numeric comparison: adding 3 to `[1, 10]` gives `[1, 3, 10]`, whereas the default sort
  // compares as text and would put 10 before 3.
  const { schedule_frequency: frequency, schedule_days: days = [] } = values;
  return (
    <>
      <div className="grid grid-cols-2 gap-3">
        <Select
          label={t('taskGenerators.frequency')}
          options={(['daily', 'weekly', 'monthly'] as const).map((value) => ({
            value,
            label: t(`taskGenerators.options.${value}`),
          }))}
          {...form.field('schedule_frequency')}
          onChange={({ target }) =>
            target.value !== frequency &&
            change({
              schedule_frequency: normalizeScheduleFrequency(target.value),
              schedule_days: [1],
            })
          }
        />
        <Input
          type="time"
          label={t('taskGenerators.time', { zone })}
          value={values.schedule_time ?? ''}
          error={errorOf('schedule_time')}
          onChange={({ target }) => change({ schedule_time: target.value || undefined })}
        />
      </div>
      <div className="flex flex-wrap gap-1 empty:hidden">
        {Array.from({ length: DAY_COUNTS[frequency] }, (_, index) => index + 1).map((day) => (
          <FilterChip
            key={day}
            pressed={days.includes(day)}
            onClick={() => change({ schedule_days: toggled(days, day).toSorted((a, b) => a - b) })}
          >
            {frequency === 'weekly' ? weekdayName(day, i18n.language) : day}
          </FilterChip>
        ))}
        {errorOf('schedule_days') && (
          <p role="alert" className="w-full text-2xs text-danger-ink">
            {errorOf('schedule_days')}
          </p>
        )}
      </div>
      <div className="grid grid-cols-2 gap-3">
        <Input
          label={t('taskGenerators.interval')}
          unit={frequency === 'custom' ? undefined : t(`rrule.freqPlural.${frequency}`)}
          placeholder="1"
          min={1}
          max={52}
          error={errorOf('schedule_interval')}
          {...numberField(values.schedule_interval, (schedule_interval) =>
            change({ schedule_interval }),
          )}
        />
        <Input
          type="date"
          label={t('taskGenerators.anchor')}
          value={values.schedule_anchor_date ?? ''}
          error={errorOf('schedule_anchor_date')}
          onChange={({ target }) => change({ schedule_anchor_date: target.value || undefined })}
        />
        <Select
          label={t('tasks.customFields.filterClients')}
          value={target}
          hint={hasNoClient && t('taskGenerators.noClients')}
          options={TARGETS.filter(({ value }) => !personal || value !== 'all_clients').map(
            ({ value }) => ({
              value,
              label: value === 'assigned' ? clientsOfAuthor : t(`taskGenerators.options.${value}`),
            }),
          )}
          onChange={({ target }) => {
            const { target_mode, client_scope } =
              TARGETS.find(({ value }) => value === target.value) ?? TARGETS[0];
            // `client_scope` is passed even when it is undefined, so that going from `assigned` to
            // `all_clients` overwrites the old scope. Without it both choices would look the same
            // in the draft.
            change({ target_mode, client_scope });
          }}
        />
        {values.target_mode === 'single_client' && (
          <SearchableSelect
            label={t('common.client')}
            value={values.client_id}
            error={errorOf('client_id')}
            onChange={(client_id) => change({ client_id })}
            options={clients}
          />
        )}
      </div>
    </>
  );
}
