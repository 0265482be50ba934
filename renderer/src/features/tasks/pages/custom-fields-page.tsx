import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useDraftForm } from '@/hooks/use-draft-form';
import { CardPage } from '../components/card-page';
import { FormDialog } from '../components/form-dialog';
import {
  useCreateCustomFieldDefinition,
  useCustomFieldDefinitions,
  useUpdateCustomFieldDefinition,
} from '../hooks/use-custom-fields';
import { useRowWrites } from '../hooks/use-row-writes';
import {
  CUSTOM_FIELD_TARGETS,
  type CustomFieldEntityType,
  type CustomFieldItem,
  definitionAppliesTo,
  FIELD_TYPES,
  normalizeFieldType,
  splitTargets,
} from '../lib/custom-fields';

const TARGET_LABELS = {
  task: 'tasks.customFields.filterTasks',
  epic: 'tasks.customFields.filterEpics',
  client: 'tasks.customFields.filterClients',
  client_contract: 'tasks.customFields.filterContracts',
} as const;

export function CustomFieldsPage() {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const [target, setTarget] = useState<CustomFieldEntityType>();
  const [edited, setEdited] = useState<CustomFieldItem | null>();
  const { definitions, hasData, ...read } = useCustomFieldDefinitions(target);
  const body = (field: CustomFieldItem) => (
    <>
      <Badge variant="info">{t(`tasks.customFields.types.${field.fieldType}`)}</Badge>
      {CUSTOM_FIELD_TARGETS.filter((kind) => definitionAppliesTo(field, kind)).map((kind) => (
        <Badge key={kind}>{t(TARGET_LABELS[kind])}</Badge>
      ))}
      {field.isRequired && t('tasks.customFields.required')}
    </>
  );
  return (
    <CardPage<CustomFieldItem>
      title={t('tasks.sidebar.customFields')}
      table="custom_field_definitions"
      createLabel={t('tasks.customFields.create')}
      search={search}
      onSearch={setSearch}
      read={{ ...read, data: hasData ? definitions : undefined }}
      nameOf={({ name }) => name}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useRowWrites('customFieldDefinitions').remove}
    >
      <FilterChips>
        {CUSTOM_FIELD_TARGETS.map((kind) => (
          <FilterChip
            key={kind}
            pressed={target === kind}
            onClick={() => setTarget(target === kind ? undefined : kind)}
          >
            {t(TARGET_LABELS[kind])}
          </FilterChip>
        ))}
      </FilterChips>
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
  const form = useDraftForm({
    initial: {
      name: field?.name ?? '',
      key: field?.key ?? '',
      description: field?.description ?? '',
      type: String(field?.fieldType ?? 'text'),
      group: field?.fieldGroup ?? '',
      applies_to: field?.appliesTo ?? 'task',
      choices: field?.options.join('\n') ?? '',
      is_required: field?.isRequired ?? false,
      is_visible: field?.isVisible ?? true,
    },
    validate: ({ name, key, type, choices }) => ({
      name: !name.trim() && t('tasks.form.nameRequired'),
      key:
        key !== field?.key &&
        (!/^[a-z][a-z0-9_]*$/.test(key) || others.some((other) => other.key === key)) &&
        t('tasks.customFields.invalidKey'),
      choices:
        type === 'select' && linesOf(choices).length === 0 && t('tasks.customFields.noOptions'),
    }),
    async save({ type, group, choices, ...rest }) {
      const data = {
        ...rest,
        field_type: normalizeFieldType(type),
        field_group: group || null,
        options: linesOf(choices),
      };
      const order_index = Math.max(-1, ...others.map(({ orderIndex }) => orderIndex)) + 1;
      await (field
        ? update.mutateAsync({ id: field.id, data })
        : create.mutateAsync({ ...data, order_index }));
      onClose();
    },
    discard: onClose,
  });
  const kinds = splitTargets(form.values.applies_to);
  const toggle = (kind: string) =>
    kinds.includes(kind) ? kinds.filter((other) => other !== kind) : [...kinds, kind];
  return (
    <FormDialog
      title={t(field ? 'common.edit' : 'tasks.customFields.create')}
      form={form}
      onClose={onClose}
    >
      <Input label={t('tasks.form.name')} {...form.field('name')} />
      <Input label={t('tasks.customFields.key')} {...form.field('key')} />
      <Input label={t('tasks.form.description')} {...form.field('description')} />
      <Input label={t('tasks.customFields.group')} {...form.field('group')} />
      <Select
        label={t('tasks.customFields.type')}
        options={FIELD_TYPES.map((value) => ({
          value,
          label: t(`tasks.customFields.types.${value}`),
        }))}
        {...form.field('type')}
      />
      {form.values.type === 'select' && (
        <Textarea label={t('tasks.customFields.options')} {...form.field('choices')} />
      )}
      <FilterChips>
        {CUSTOM_FIELD_TARGETS.map((kind) => (
          <FilterChip
            key={kind}
            pressed={kinds.includes(kind)}
            onClick={() => form.change({ applies_to: toggle(kind).join(', ') || kind })}
          >
            {t(TARGET_LABELS[kind])}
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
