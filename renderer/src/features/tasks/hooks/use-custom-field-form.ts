import { useTranslation } from 'react-i18next';
import { useDraftForm } from '@/hooks/use-draft-form';
import { changedFields } from '@/lib/changed-fields';
import {
  type CustomFieldEntityType,
  type CustomFieldItem,
  isFreeKey,
  keyFromName,
} from '../lib/custom-fields';
import { customFieldFormSchema, formProblems } from '../lib/task-forms';
import {
  useCreateCustomFieldDefinition,
  useCustomFieldDefinitions,
  useUpdateCustomFieldDefinition,
} from './use-custom-fields';

const linesOf = (text: string) =>
  [...new Set(text.split('\n').map((line) => line.trim()))].filter(Boolean);

/** The draft of a field's definition. Null makes a new field. */
export function useCustomFieldForm(
  field: CustomFieldItem | null,
  newFor: CustomFieldEntityType,
  onClose: () => void,
) {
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
    applies_to: field?.appliesTo ?? newFor,
    options: field?.options.join('\n') ?? '',
    is_required: field?.isRequired ?? false,
    is_visible: field?.isVisible ?? true,
  };
  const toData = (values: typeof initial) => ({
    ...values,
    key: values.key || keyFromName(values.name, others),
    field_group: values.field_group || null,
    options: linesOf(values.options),
    order_index: field?.orderIndex ?? Math.max(-1, ...others.map((other) => other.orderIndex)) + 1,
  });
  const form = useDraftForm({
    initial,
    shared: ['name', 'description', 'field_group', 'options'],
    validate(values) {
      const data = toData(values);
      // A stored key stays acceptable, whatever its shape.
      const isUsable = data.key === field?.key || isFreeKey(data.key, others);
      return {
        ...formProblems(customFieldFormSchema, data),
        key: data.name.trim() && !isUsable && t('tasks.customFields.invalidKey'),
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
  return { ...form, keyIfEmpty: toData({ ...form.values, key: '' }).key };
}
