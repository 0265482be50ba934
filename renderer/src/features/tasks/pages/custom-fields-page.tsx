/*
 * Lists the definitions of custom fields as cards that can be searched, filtered by target, edited
 * and deleted. The chosen target goes to the query hook, while the search text is applied here to
 * what the hook returns. The same target also presets a new field, and the form is mounted only
 * while one is being created or edited.
 */
import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { FilterChip } from '@/components/ui/filter-chips';
import { CardPage } from '../components/card-page';
import { CustomFieldForm } from '../components/custom-field-form';
import {
  useCustomFieldDefinitions,
  useDeleteCustomFieldDefinition,
} from '../hooks/use-custom-fields';
import {
  CUSTOM_FIELD_TARGETS,
  type CustomFieldEntityType,
  type CustomFieldItem,
  definitionAppliesTo,
} from '../lib/custom-fields';

/**
 * Needs an entry for each kind in CUSTOM_FIELD_TARGETS, as both the filter chips and the badges on
 * the cards look up their label here.
 */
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
  // Three states: undefined means that no form is open, null that a new field is being made, and
  // an item that this one is edited. Tests must therefore compare with undefined, since a check
  // for truthiness would hide the form for a new field.
  const [edited, setEdited] = useState<CustomFieldItem | null>();
  // Everything but the definitions is handed on to CardPage as the state of the query.
  const { definitions, ...query } = useCustomFieldDefinitions(target);
  // Shows one badge for each target that the field applies to, so a field for tasks and clients
  // gets two besides that of its type.
  const body = (field: CustomFieldItem) => (
    <>
      <Badge variant="info">{t(`tasks.customFields.types.${field.fieldType}`)}</Badge>
      {CUSTOM_FIELD_TARGETS.filter((kind) => definitionAppliesTo(field, kind)).map((kind) => (
        <Badge key={kind}>{t(TARGET_LABELS[kind])}</Badge>
      ))}
      {field.isRequired && <Badge variant="warning">{t('tasks.customFields.required')}</Badge>}
      {field.fieldGroup}
      {!field.isVisible && t('tasks.customFields.hidden')}
    </>
  );
  // Pressing the active chip again clears the filter, after which a new field is preset for tasks.
  // Search looks at name, key and description, so a field can be found by a key that differs from
  // its name.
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
      deleteTexts={({ name }) => ({ message: t('tasks.customFields.deleteMessage', { name }) })}
      renderBody={body}
      onEdit={setEdited}
      onDelete={useDeleteCustomFieldDefinition().mutateAsync}
    >
      {edited !== undefined && (
        <CustomFieldForm
          opened={edited}
          newFor={target ?? 'task'}
          onClose={() => setEdited(undefined)}
        />
      )}
    </CardPage>
  );
}
