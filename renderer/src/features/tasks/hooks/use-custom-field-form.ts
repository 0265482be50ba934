/*
 * Holds the draft of a custom field definition, whether stored or new. formOf turns a definition
 * into form values, toData turns these into what is validated and created, and toColumns also
 * splits the targets into a list, as the row holds them. Saving runs onClose after the write has
 * succeeded, so a failed write leaves the form open.
 */
import { useTranslation } from 'react-i18next';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpened } from '@/hooks/use-entity';
import { writeEdit } from '@/lib/query/latest-row';
import {
  type CustomFieldEntityType,
  type CustomFieldItem,
  isFreeKey,
  keyFromName,
  splitTargets,
  toCustomFieldItem,
} from '../lib/custom-fields';
import { customFieldFormSchema, formProblems } from '../lib/task-forms';
import {
  useCreateCustomFieldDefinition,
  useCustomFieldDefinitions,
  useUpdateCustomFieldDefinition,
} from './use-custom-fields';

/**
 * Lines are trimmed before the Set drops repeats, and blank ones go last: "A\n A \n\nB" gives
 * ["A", "B"].
 */
const linesOf = (text: string) =>
  [...new Set(text.split('\n').map((line) => line.trim()))].filter(Boolean);

const formOf = (field: CustomFieldItem | null, newFor = '') => ({
  name: field?.name ?? '',
  key: field?.key ?? '',
  description: field?.description ?? '',
  field_type: field?.fieldType ?? 'text',
  field_group: field?.fieldGroup ?? '',
  applies_to: field?.appliesTo ?? newFor,
  options: field?.options.join('\n') ?? '',
  is_required: field?.isRequired ?? false,
  is_visible: field?.isVisible ?? true,
});

/** The draft of a field's definition. Null makes a new field. */
export function useCustomFieldForm(
  opened: CustomFieldItem | null,
  newFor: CustomFieldEntityType,
  onClose: () => void,
) {
  const { t } = useTranslation();
  const field = useOpened('customFieldDefinitions', opened, toCustomFieldItem);
  // The field itself is left out, or its own key would count as taken and its own position would
  // push the next one up.
  const others = useCustomFieldDefinitions().definitions.filter(({ id }) => id !== field?.id);
  const create = useCreateCustomFieldDefinition();
  const update = useUpdateCustomFieldDefinition();
  // A new field goes to the end: after others at 0 and 4 it gets 5, and without others the -1
  // makes it 0.
  const toData = (values: ReturnType<typeof formOf>) => ({
    ...values,
    name: values.name.trim(),
    key: values.key || keyFromName(values.name, others),
    field_group: values.field_group || null,
    options: linesOf(values.options),
    order_index: field?.orderIndex ?? Math.max(-1, ...others.map((other) => other.orderIndex)) + 1,
  });
  // For edits alone, since the create mutation splits the targets itself.
  const toColumns = (values: ReturnType<typeof formOf>) => ({
    ...toData(values),
    applies_to: splitTargets(values.applies_to),
  });
  const form = useDraftForm({
    initial: formOf(field, newFor),
    shared: ['name', 'description', 'field_group'],
    validate(values) {
      const data = toData(values);
      // A stored key stays acceptable, whatever its shape.
      const isUsable = data.key === field?.key || isFreeKey(data.key, others);
      // The key entry comes after the spread and replaces what the schema says about the key.
      // While the name is blank it is falsy, so no key problem shows yet.
      return {
        ...formProblems(customFieldFormSchema, data),
        key: data.name.trim() && !isUsable && t('tasks.customFields.invalidKey'),
      };
    },
    async save(values, before) {
      await (field
        ? writeEdit(
            'customFieldDefinitions',
            field.id,
            [toColumns(values), toColumns(before)],
            (row) => toColumns(formOf(toCustomFieldItem(row))),
            (id, data, lost) => update.mutateAsync({ id, data, lost }),
          )
        : create.mutateAsync(toData(values)));
      onClose();
    },
    discard: onClose,
    savesOnClose: field !== null,
  });
  return { ...form, keyIfEmpty: toData({ ...form.values, key: '' }).key };
}
