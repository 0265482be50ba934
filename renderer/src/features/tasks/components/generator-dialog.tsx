/*
 * Creates or edits a task generator in one draft form. The row, or a few defaults for a new one,
 * becomes form values; the fields change them, `validate` checks them and `write` turns them into
 * the payload for `save`. Before an edit is saved, `write` reads the stored row again and refuses
 * if it is gone or, for a personal reminder, if its source key has changed. The values also decide
 * which fields appear: trigger or schedule, day chips, client, roles or staff.
 */
import { ASSIGNABLE_ROLES, TASK_SCOPES } from '@shared/tasks/vocabulary';
import { useTranslation } from 'react-i18next';
import { Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useDraftForm } from '@/hooks/use-draft-form';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { useClientOptions } from '../hooks/use-client-options';
import { useRowWrites } from '../hooks/use-row-writes';
import { useTaskCalendarDay } from '../hooks/use-task-calendar-day';
import {
  ASSIGNMENT_TYPES,
  buildGeneratorWritePayload,
  FREQUENCIES,
  type Generator,
  type GeneratorForm,
  recurringTaskSourceKey,
  toGeneratorForm,
} from '../lib/generator-form';
import { MAX_TITLE_LENGTH } from '../lib/task-forms';
import { priorityOptions } from '../lib/task-look';
import { toastAndRethrow } from '../lib/toast-and-rethrow';
import { getTriggerType, TRIGGER_CATEGORIES, TRIGGER_TYPES } from '../lib/trigger-registry';
import { EpicSelect } from './epic-select';
import { FormDialog } from './form-dialog';
import { StaffPicker } from './staff-picker';

/**
 * Removes the item if the list has it and appends it otherwise: [1, 3] with 3 gives [1], with 2
 * gives [1, 3, 2]. The result is therefore in click order, not sorted. It is a new array, so the
 * list held by the draft is not mutated.
 */
const toggled = <Item,>(list: readonly Item[], item: Item) =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];

interface GeneratorDialogProps {
  /**
   * Null for a new generator. For an edit this is the row as it was when opened, and the stored
   * row is compared with it on save.
   */
  row: Generator | null;
  /** A trainer's own reminder: recurring, personal and assigned to them alone. */
  personal: boolean;
  /**
   * Runs after a successful save as well as on discard.
   */
  onClose: () => void;
}

export function GeneratorDialog({ row, personal, onClose }: GeneratorDialogProps) {
  const { t, i18n } = useTranslation();
  const userId = useAuthStore((auth) => auth.userId);
  // Captured at render and compared with `currentActorScope()` during the save, so a form filled
  // in under one scope is not written under another.
  const scope = useActorScope();
  const { timezone, source } = useTaskCalendarDay();
  const clients = useClientOptions();
  const { save } = useRowWrites('taskGenerators');

  // Rejects instead of saving when the dialog no longer matches what is stored or who is acting;
  // the draft itself is not touched.
  async function write(values: GeneratorForm) {
    // Read afresh, so that the payload is built on what is stored now and not on the row from the
    // time of opening. For a new generator nothing is fetched: `stored` is null, the payload is
    // built on an empty object and the id passed to `save` is undefined.
    const stored = row && unwrap(await ipc.entity('taskGenerators').get(row.id));
    // A row that is gone is stale for either kind of generator. The source key is compared for a
    // personal one alone.
    const isStale =
      row &&
      (!stored || (personal && recurringTaskSourceKey(stored) !== recurringTaskSourceKey(row)));
    // Checked after the read has been awaited, because the scope can change during that wait. The
    // throw comes before `save`, so nothing has been written when it happens.
    if (isStale || currentActorScope() !== scope) throw new Error(t('taskGenerators.stale'));
    await save(row?.id, buildGeneratorWritePayload(values, stored ?? {}), {
      creator_id: userId,
      total_tasks_generated: 0,
    });
  }
  // A new generator starts active. A personal one also starts with the user as its assignee, since
  // the assignment fields are hidden for it and could not supply one.
  const form = useDraftForm({
    initial: toGeneratorForm(
      row ?? { is_active: true, assignment_rules: personal ? { user_ids: [userId] } : {} },
    ),
    // An entry is a message, or falsy when the field passes. Checks apply only to the branch in
    // use: a missing trigger is no problem while the type is recurring. Any frequency but daily
    // needs a day, and weekly also refuses days above 7, so [1, 15] passes as monthly and fails as
    // weekly. A custom frequency gets a message whatever its days are. The assignment check looks
    // at roles for 'role' and at user ids for the other kinds, except 'unassigned', which needs
    // neither.
    validate: (v) => ({
      name: !v.name.trim() && t('tasks.form.nameRequired'),
      triggerType: v.type === 'triggered' && !v.triggerType && t('taskGenerators.choose'),
      frequency:
        v.type === 'recurring' &&
        (v.frequency === 'custom'
          ? t('taskGenerators.unsupported')
          : v.frequency !== 'daily' &&
            (v.days.length === 0 || (v.frequency === 'weekly' && v.days.some((day) => day > 7))) &&
            t('taskGenerators.noDay')),
      target:
        v.type === 'recurring' &&
        v.target === 'single_client' &&
        !v.clientId &&
        t('taskGenerators.choose'),
      assignment:
        v.assignment !== 'unassigned' &&
        (v.assignment === 'role' ? v.roles : v.userIds).length === 0 &&
        t('taskGenerators.choose'),
    }),
    // The dialog closes only once `write` has resolved. As the second argument of `then`,
    // `toastAndRethrow` receives a failure of `write` but not an error thrown by `onClose`.
    save: (values) => write(values).then(onClose, toastAndRethrow),
    discard: onClose,
  });
  const { values, field, change } = form;
  // Undefined while no known trigger is chosen; the threshold input is then left out. Its label
  // comes from the `name` of the threshold.
  const threshold = getTriggerType(values.triggerType)?.threshold;
  // How many day chips to draw: 7 for weekly, 31 for monthly, none for the rest. Days count from
  // 1. A count of 7 also makes `dayLabel` show weekday names, so day 3 is read as 3 January 2024
  // and shown as Wednesday, while a monthly 3 stays a number.
  const dayCount = values.frequency === 'weekly' ? 7 : values.frequency === 'monthly' ? 31 : 0;
  // January 2024 began on a Monday, which is day 1.
  const dayLabel = (day: number) =>
    dayCount === 7
      ? new Date(2024, 0, day).toLocaleDateString(i18n.language, { weekday: 'short' })
      : day;
  // Each key serves as the value of the option and as the end of its translation key. The
  // parameter spells out the literals instead of taking `string`, so the type checker refuses a
  // key that is not among them.
  const options = (
    keys: readonly (
      | (typeof FREQUENCIES)[number]
      | (typeof ASSIGNMENT_TYPES)[number]
      | 'recurring'
      | 'triggered'
      | 'none'
      | 'single_client'
      | 'assigned'
      | 'all_clients'
    )[],
  ) => keys.map((value) => ({ value, label: t(`taskGenerators.options.${value}`) }));
  // Overwrites threshold and cooldown with the defaults of the new type, because numbers entered
  // for the previous one may mean something else here. They become strings for the input fields. A
  // key without a registered type changes nothing.
  function chooseTrigger(triggerType: string) {
    const type = getTriggerType(triggerType);
    if (type)
      change({
        triggerType,
        threshold: String(type.threshold.initial),
        cooldown: String(type.defaultCooldownMinutes),
      });
  }

  // A handler placed after a `field(...)` spread replaces the spread one. Frequency relies on this
  // to reset the days to [1]; otherwise a monthly 15 would stay selected with no weekly chip to
  // clear it. The hint on the time names a zone only for a new generator or one the user created,
  // and that is UTC unless the zone comes from the profile. A personal reminder has no choice of
  // type, scope or assignment, and cannot target all clients.
  return (
    <FormDialog
      title={t(row ? 'common.edit' : 'taskGenerators.create')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('tasks.form.name')} maxLength={MAX_TITLE_LENGTH} {...field('name')} />
      {!personal && (
        <Select
          label={t('tasks.customFields.type')}
          options={options(['recurring', 'triggered'])}
          {...field('type')}
        />
      )}
      {values.type === 'triggered' ? (
        <>
          <SearchableSelect
            label={t('taskGenerators.trigger')}
            error={field('triggerType').error}
            value={values.triggerType}
            onChange={chooseTrigger}
            groups={TRIGGER_CATEGORIES.map((key) => ({
              key,
              label: t(`taskGenerators.categories.${key}`),
            }))}
            options={TRIGGER_TYPES.map(({ key, category, implemented }) => ({
              value: key,
              group: category,
              label: t(`taskGenerators.triggers.${key}`),
              disabled: !implemented,
              hint: implemented ? undefined : t('taskGenerators.notEvaluated'),
            }))}
          />
          {threshold && (
            <Input
              type="number"
              label={t(`taskGenerators.thresholdFields.${threshold.name}`)}
              {...field('threshold')}
            />
          )}
          <Input
            type="number"
            min={0}
            label={t('taskGenerators.cooldown')}
            {...field('cooldown')}
          />
        </>
      ) : (
        <>
          <Select
            label={t('taskGenerators.frequency')}
            options={options(FREQUENCIES)}
            {...field('frequency')}
            onChange={({ target }) => change({ frequency: target.value, days: [1] })}
          />
          <FilterChips>
            {Array.from({ length: dayCount }, (_, index) => index + 1).map((day) => (
              <FilterChip
                key={day}
                pressed={values.days.includes(day)}
                onClick={() => change({ days: toggled(values.days, day) })}
              >
                {dayLabel(day)}
              </FilterChip>
            ))}
          </FilterChips>
          <div className="grid grid-cols-3 gap-3">
            <Input
              type="time"
              label={t('taskGenerators.time')}
              hint={
                (!row || row.creator_id === userId) && (source === 'profile' ? timezone : 'UTC')
              }
              {...field('time')}
            />
            <Input
              type="number"
              min={1}
              max={52}
              label={t('taskGenerators.interval')}
              {...field('interval')}
            />
            <Input
              type="date"
              max="9999-12-31"
              label={t('tasks.detail.startDate')}
              {...field('anchor')}
            />
          </div>
          <Select
            label={t('tasks.customFields.filterClients')}
            options={options(
              personal
                ? ['none', 'single_client', 'assigned']
                : ['none', 'single_client', 'assigned', 'all_clients'],
            )}
            {...field('target')}
          />
          {values.target === 'single_client' && (
            <SearchableSelect
              aria-label={t('taskGenerators.options.single_client')}
              value={values.clientId}
              onChange={(clientId) => change({ clientId })}
              options={clients}
            />
          )}
        </>
      )}
      <Input label={t('tasks.form.title')} placeholder={values.name} {...field('title')} />
      <Textarea label={t('tasks.form.description')} rows={2} {...field('taskDescription')} />
      <div className="grid grid-cols-2 gap-3">
        <Select
          label={t('tasks.detail.priority')}
          options={priorityOptions(t, '').slice(1)}
          {...field('priority')}
        />
        <Input
          type="number"
          min={0}
          max={365}
          label={t('taskGenerators.dueOffset')}
          {...field('dueOffset')}
        />
        <EpicSelect
          label={t('tasks.detail.epic')}
          none={t('tasks.detail.noEpic')}
          value={values.epicId}
          onChange={(epicId) => change({ epicId })}
        />
        {!personal && (
          <Select
            label={t('tasks.detail.scope')}
            options={TASK_SCOPES.map((value) => ({ value, label: t(`tasks.scope.${value}`) }))}
            {...field('scope')}
          />
        )}
      </div>
      {!personal && (
        <Select
          label={t('tasks.detail.assignees')}
          options={options(ASSIGNMENT_TYPES)}
          {...field('assignment')}
        />
      )}
      {!personal && values.assignment === 'specific_users' && (
        <StaffPicker value={values.userIds} onChange={(userIds) => change({ userIds })} />
      )}
      {values.assignment === 'role' && (
        <FilterChips>
          {ASSIGNABLE_ROLES.map((role) => (
            <FilterChip
              key={role}
              pressed={values.roles.includes(role)}
              onClick={() => change({ roles: toggled(values.roles, role) })}
            >
              {t(`tasks.roles.${role}`)}
            </FilterChip>
          ))}
        </FilterChips>
      )}
      <Checkbox
        label={t('taskGenerators.notify')}
        checked={values.notifies ?? false}
        onChange={({ target }) => change({ notifies: target.checked })}
      />
      <Checkbox
        label={t('taskGenerators.active')}
        checked={values.isActive}
        onChange={({ target }) => change({ isActive: target.checked })}
      />
    </FormDialog>
  );
}
