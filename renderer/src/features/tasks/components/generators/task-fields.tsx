/*
 * Edits what a generator produces: the texts, priority, due offset and epic of the task, and
 * separately who receives it. Both components hold no state of their own and read and write the
 * same draft form. For a triggered generator, the trigger's registry entry supplies the
 * placeholders that can be inserted into the title, and the same list is used to warn about names
 * that will not be filled in.
 */
import { ASSIGNABLE_ROLES, TASK_SCOPES } from '@shared/tasks/vocabulary';
import { useTranslation } from 'react-i18next';
import { Button, Input, Select, Textarea } from '@/components/ui';
import { FilterChip } from '@/components/ui/filter-chips';
import { toggled } from '@/lib/toggled';
import { ASSIGNMENT_TYPES } from '../../lib/generator-model';
import { priorityOptions } from '../../lib/task-look';
import { getTriggerType } from '../../lib/trigger-registry';
import { EpicSelect } from '../epic-select';
import { StaffPicker } from '../staff-picker';
import { type GeneratorDraft, numberField } from './generator-fields';

/** The task that each run creates. */
export function TaskFields({ form: { values, field, change, errorOf } }: { form: GeneratorDraft }) {
  const { t } = useTranslation();
  // False for a generator that isn't triggered, even if the draft still holds a `trigger_type`.
  // The insert buttons then disappear, and no placeholder counts as fillable.
  const trigger = values.schedule_type === 'triggered' && getTriggerType(values.trigger_type);
  const fillable: readonly string[] = trigger ? trigger.placeholders : [];
  // Collects the placeholders in the title that the trigger doesn't offer. `slice(2, -2)` strips
  // the braces, so `{{client}}` is compared as `client`. Only word characters directly between the
  // braces match: `{{ client }}` with spaces is not reported. `match` returns null when nothing is
  // found, hence the empty list.
  const unfilled = (values.title_template.match(/{{\w+}}/g) ?? []).filter(
    (value) => !fillable.includes(value.slice(2, -2)),
  );
  // Adds a placeholder at the end of the title. An empty title starts from the generator's name,
  // which the input shows as its placeholder: with the name "Call", inserting `client` gives "Call
  // {{client}}". If both are empty, `trim` removes the leading space.
  const append = (name: string) =>
    change({ title_template: `${values.title_template || values.name} {{${name}}}`.trim() });
  // An emptied due offset is stored as null, while a typed 0 stays 0, because `numberField`
  // reports undefined only for an empty input.
  return (
    <>
      <Input
        label={t('taskGenerators.taskTitle')}
        placeholder={values.name}
        hint={
          unfilled.length > 0 && t('taskGenerators.notFilledIn', { names: unfilled.join(', ') })
        }
        {...field('title_template')}
      />
      {trigger && (
        <div className="-mt-2 flex flex-wrap items-center gap-2 text-2xs text-foreground-muted">
          {t('taskGenerators.insert')}
          {trigger.placeholders.map((name) => (
            <Button
              key={name}
              type="button"
              size="sm"
              variant="secondary"
              onClick={() => append(name)}
            >
              {t(`taskGenerators.placeholders.${name}`)}
            </Button>
          ))}
        </div>
      )}
      <Textarea
        label={t('taskGenerators.taskDescription')}
        rows={2}
        {...field('description_template')}
      />
      <div className="grid grid-cols-3 gap-3">
        <Select
          label={t('tasks.detail.priority')}
          options={priorityOptions(t, '').slice(1)}
          value={values.default_priority}
          onChange={({ target }) => change({ default_priority: target.value })}
        />
        <Input
          label={t('taskGenerators.dueOffset')}
          unit={t('taskGenerators.units.days', { count: values.due_date_offset_days ?? 0 })}
          min={0}
          max={365}
          error={errorOf('due_date_offset_days')}
          {...numberField(values.due_date_offset_days, (days) =>
            change({ due_date_offset_days: days ?? null }),
          )}
        />
        <EpicSelect
          label={t('tasks.detail.epic')}
          none={t('tasks.detail.noEpic')}
          value={values.epic_id ?? ''}
          onChange={(epic_id) => change({ epic_id })}
        />
      </div>
    </>
  );
}

/**
 * The assignment type decides which picker is shown: staff for `specific_users`, role chips for
 * `role`, and none otherwise. People and roles live in separate draft fields, and neither picker
 * touches the other's list.
 */
export function AssignmentFields({ form: { values, field, change } }: { form: GeneratorDraft }) {
  const { t } = useTranslation();
  return (
    <>
      <div className="grid grid-cols-2 gap-3">
        <Select
          label={t('tasks.detail.assignees')}
          options={ASSIGNMENT_TYPES.map((value) => ({
            value,
            label: t(`taskGenerators.options.${value}`),
          }))}
          {...field('assignment_type')}
        />
        <Select
          label={t('tasks.detail.scope')}
          hint={t('tasks.detail.scopeHint')}
          options={TASK_SCOPES.map((value) => ({ value, label: t(`tasks.scope.${value}`) }))}
          {...field('task_scope')}
        />
      </div>
      {values.assignment_type === 'specific_users' && (
        <StaffPicker
          value={values.assignee_user_ids}
          onChange={(ids) => change({ assignee_user_ids: ids })}
        />
      )}
      {values.assignment_type === 'role' && (
        <div className="flex gap-1">
          {ASSIGNABLE_ROLES.map((role) => (
            <FilterChip
              key={role}
              pressed={values.assignee_roles.includes(role)}
              onClick={() => change({ assignee_roles: toggled(values.assignee_roles, role) })}
            >
              {t(`tasks.roles.${role}`)}
            </FilterChip>
          ))}
        </div>
      )}
    </>
  );
}
