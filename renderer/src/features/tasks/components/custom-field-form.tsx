import { useTranslation } from 'react-i18next';
import { Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useDraftForm } from '@/hooks/use-draft-form';
import { changedFields } from '@/lib/changed-fields';
import { toggled } from '@/lib/toggled';
import {
  useCreateCustomFieldDefinition,
  useCustomFieldDefinitions,
  useUpdateCustomFieldDefinition,
} from '../hooks/use-custom-fields';
import {
  CUSTOM_FIELD_TARGETS,
  type CustomFieldItem,
  FIELD_TYPES,
  keyFromName,
  splitTargets,
} from '../lib/custom-fields';
import { customFieldFormSchema, formProblems } from '../lib/task-forms';
import { FormDialog } from './form-dialog';

const linesOf = (text: string) =>
  [...new Set(text.split('\n').map((line) => line.trim()))].filter(Boolean);

/** Null makes a new field. */
export function CustomFieldForm({
  field,
  onClose,
}: {
  field: CustomFieldItem | null;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const others = useCustomFieldDefinitions().definitions.filter(({ id }) => id !== field?.id);
  const create = useCreateCustomFieldDefinition();
  const update = useUpdateCustomFieldDefinition();
  const initial = {
    name: field?.name ?? '',
    key: field?.key ?? '',
    description: field?.description ?? '',
    field_type: field?.fieldType ?? 'text',
    field_group: field?.fieldGroup ?? '',
    applies_to: field?.appliesTo ?? 'task',
    options: field?.options.join('\n') ?? '',
    is_required: field?.isRequired ?? false,
    is_visible: field?.isVisible ?? true,
  };
  const toData = (values: typeof initial) => ({
    ...values,
    key: values.key || keyFromName(values.name),
    field_group: values.field_group || null,
    options: linesOf(values.options),
    order_index: field?.orderIndex ?? Math.max(-1, ...others.map((other) => other.orderIndex)) + 1,
  });
  // A stored key stays acceptable, whatever its shape.
  const isUsable = (key: string) =>
    key === field?.key ||
    (/^[a-z][a-z0-9_]*$/.test(key) && others.every((other) => other.key !== key));
  const form = useDraftForm({
    initial,
    validate(values) {
      const data = toData(values);
      return {
        ...formProblems(customFieldFormSchema, data),
        key: data.name.trim() && !isUsable(data.key) && t('tasks.customFields.invalidKey'),
      };
    },
    async save(values, before) {
      const data = customFieldFormSchema.parse(toData(values));
      await (field
        ? update.mutateAsync({ id: field.id, data: changedFields(data, toData(before)) })
        : create.mutateAsync(data));
      onClose();
    },
    discard: onClose,
  });
  const kinds = splitTargets(form.values.applies_to);
  return (
    <FormDialog
      createLabel={!field && t('tasks.customFields.create')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('tasks.form.name')} {...form.field('name')} />
      <Input
        label={t('tasks.customFields.key')}
        placeholder={keyFromName(form.values.name)}
        {...form.field('key')}
      />
      <Input label={t('tasks.form.description')} {...form.field('description')} />
      <Input label={t('tasks.customFields.group')} {...form.field('field_group')} />
      <Select
        label={t('tasks.customFields.type')}
        options={FIELD_TYPES.map((value) => ({
          value,
          label: t(`tasks.customFields.types.${value}`),
        }))}
        {...form.field('field_type')}
      />
      {form.values.field_type === 'select' && (
        <Textarea label={t('tasks.customFields.options')} {...form.field('options')} />
      )}
      <FilterChips className="mx-0 items-center">
        <span className="mr-2 text-2xs text-foreground-muted">
          {t('tasks.customFields.appliesTo')}
        </span>
        {CUSTOM_FIELD_TARGETS.map((kind) => (
          <FilterChip
            key={kind}
            pressed={kinds.includes(kind)}
            onClick={() => form.change({ applies_to: toggled(kinds, kind).join(', ') || kind })}
          >
            {t(`tasks.customFields.targets.${kind}`)}
          </FilterChip>
        ))}
      </FilterChips>
      <Checkbox
        label={t('tasks.customFields.required')}
        checked={form.values.is_required}
        onChange={({ target }) => form.change({ is_required: target.checked })}
      />
      <Checkbox
        label={t('tasks.customFields.visible')}
        checked={form.values.is_visible}
        onChange={({ target }) => form.change({ is_visible: target.checked })}
      />
    </FormDialog>
  );
}
