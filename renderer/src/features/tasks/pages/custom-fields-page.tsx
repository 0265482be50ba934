import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useDraftForm } from '@/hooks/use-draft-form';
import { toggled } from '@/lib/toggled';
import { CardPage } from '../components/card-page';
import { FormDialog } from '../components/form-dialog';
import {
  useCreateCustomFieldDefinition,
  useCustomFieldDefinitions,
  useDeleteCustomFieldDefinition,
  useUpdateCustomFieldDefinition,
} from '../hooks/use-custom-fields';
import {
  CUSTOM_FIELD_TARGETS,
  type CustomFieldEntityType,
  type CustomFieldItem,
  definitionAppliesTo,
  FIELD_TYPES,
  splitTargets,
} from '../lib/custom-fields';
import { changedFields, customFieldFormSchema, formProblems } from '../lib/task-forms';

const TARGET_LABELS = {
  task: 'tasks.customFields.filterTasks',
  epic: 'tasks.customFields.filterEpics',
  client: 'tasks.customFields.filterClients',
  client_contract: 'tasks.customFields.filterContracts',
} as const;

const TYPE_ICONS = {
  text: 'text',
  number: 'hashtag',
  date: 'calendar',
  boolean: 'toggle-right',
  select: 'list',
} as const;

export function CustomFieldsPage() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const [target, setTarget] = useState<CustomFieldEntityType>();
  const [edited, setEdited] = useState<CustomFieldItem | null>();
  const { definitions, ...query } = useCustomFieldDefinitions(target);
  const body = (field: CustomFieldItem) => (
    <>
      <Badge variant="info">{t(`tasks.customFields.types.${field.fieldType}`)}</Badge>
      {CUSTOM_FIELD_TARGETS.filter((kind) => definitionAppliesTo(field, kind)).map((kind) => (
        <Badge key={kind}>{t(TARGET_LABELS[kind])}</Badge>
      ))}
      {field.isRequired && <Badge variant="warning">{t('tasks.customFields.required')}</Badge>}
      {!field.isVisible && t('tasks.customFields.hidden')}
    </>
  );
  return (
    <CardPage
      title={t('tasks.sidebar.customFields')}
      table="custom_field_definitions"
      createLabel={t('tasks.customFields.create')}
      readOnlyHint={t('tasks.customFields.readOnlyHint')}
      emptyText={t('tasks.customFields.empty')}
      search={search}
      onSearch={setSearch}
      isFiltered={target !== undefined}
      filters={CUSTOM_FIELD_TARGETS.map((kind) => (
        <FilterChip
          key={kind}
          pressed={target === kind}
          onClick={() => setTarget(target === kind ? undefined : kind)}
        >
          {t(TARGET_LABELS[kind])}
        </FilterChip>
      ))}
      items={definitions.filter(({ name, key, description }) =>
        containsText(search, name, key, description),
      )}
      query={query}
      nameOf={({ name }) => name}
      iconOf={({ fieldType }) => TYPE_ICONS[fieldType]}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useDeleteCustomFieldDefinition().mutateAsync}
    >
      {edited !== undefined && <FieldForm field={edited} onClose={() => setEdited(undefined)} />}
    </CardPage>
  );
}

const linesOf = (text: string) =>
  [...new Set(text.split('\n').map((line) => line.trim()))].filter(Boolean);

function FieldForm({ field, onClose }: { field: CustomFieldItem | null; onClose: () => void }) {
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
    validate: (values) => ({
      ...formProblems(customFieldFormSchema, toData(values)),
      key: !isUsable(values.key) && t('tasks.customFields.invalidKey'),
    }),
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
      <Input label={t('tasks.customFields.key')} {...form.field('key')} />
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
