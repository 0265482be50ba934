/*
 * Shows and saves the custom field values of a single entity. It joins two reads, the company's
 * definitions and the entity's stored values, and gives each field a row with a draft of its own.
 * A row turns the stored value into text for the input and back into a typed value on saving. If a
 * later read fails, the rows stay on screen with their input, but saving is refused until the
 * reads succeed again.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { cn } from '@/lib/cn';
import {
  useCustomFieldDefinitions,
  useCustomFieldValues,
  useSetCustomFieldValue,
} from '../hooks/use-custom-fields';
import { useFieldDraft } from '../hooks/use-field-draft';
import { fieldsFor, fieldText, storedValue } from '../lib/custom-field-values';
import type {
  CustomFieldEntityType,
  CustomFieldItem,
  CustomFieldValueItem,
} from '../lib/custom-fields';
import { CustomFieldGroups } from './custom-field-groups';
import { CustomFieldInput } from './custom-field-input';

interface Entity {
  entityType: CustomFieldEntityType;
  entityId: string;
}

interface CustomFieldEditorProps extends Entity {
  title?: string;
  compact?: boolean;
}

const EMPTY_TEXTS: Partial<
  Record<CustomFieldEntityType, `customFields.empty${'Client' | 'Contract'}`>
> = { client: 'customFields.emptyClient', client_contract: 'customFields.emptyContract' };

/** The company's custom fields for one client, contract, task or epic. Each saves on its own. */
export function CustomFieldEditor({ title, compact, ...entity }: CustomFieldEditorProps) {
  const { t } = useTranslation();
  const { entityType, entityId } = entity;
  const definitions = useCustomFieldDefinitions();
  const values = useCustomFieldValues(entityId, entityType);
  // Both reads are needed: definitions without values would show filled fields as empty.
  const hasData = definitions.hasData && values.hasData;
  // The message depends on whether older data is at hand: with it, the error stands above the
  // fields, without it, the error replaces them. Retrying repeats both reads, whichever of them
  // failed.
  const failure = (definitions.error || values.error) && (
    <ErrorState
      variant="compact"
      message={t(hasData ? 'customFields.refreshFailed' : 'customFields.loadFailed')}
      retryDisabled={definitions.isFetching || values.isFetching}
      onRetry={() => void Promise.all([definitions.refetch(), values.refetch()])}
    />
  );
  if (!hasData) return failure || <LoadingState />;

  const fields = fieldsFor(definitions.definitions, entityType);
  // With a failure the code goes on to the section below, so the error is shown even when there
  // are no fields.
  if (fields.length === 0 && !failure) {
    // On tasks and epics the fields are an extra, with no place of their own to explain.
    const text = EMPTY_TEXTS[entityType];
    return (
      text && <EmptyState icon="gear" title={t('customFields.emptyTitle')} description={t(text)} />
    );
  }
  return (
    <section
      aria-label={title ?? t('customFields.title')}
      className={cn('flex flex-col', compact ? 'gap-3' : 'max-w-160 gap-4')}
    >
      {failure}
      <CustomFieldGroups fields={fields}>
        {(field) => (
          <CustomFieldRow
            key={[entityType, entityId, field.id, field.fieldType].join()}
            {...entity}
            definition={field}
            row={values.values.findLast(({ fieldDefinitionId }) => fieldDefinitionId === field.id)}
            readBlocked={Boolean(failure)}
          />
        )}
      </CustomFieldGroups>
    </section>
  );
}

interface CustomFieldRowProps extends Entity {
  definition: CustomFieldItem;
  /**
   * The last stored row of this field if there are several, or undefined if it has no value yet.
   */
  row: CustomFieldValueItem | undefined;
  readBlocked: boolean;
}

/**
 * The parent's key holds the entity, the field and its type, so a change in any of them mounts a
 * new row and no draft carries over to another client.
 */
function CustomFieldRow({ definition, row, readBlocked, ...entity }: CustomFieldRowProps) {
  const { t } = useTranslation();
  const { mutateAsync } = useSetCustomFieldValue();
  const { input, commit } = useFieldDraft(fieldText(row?.value), async (text) => {
    // Throws instead of returning, so that the draft does not take the text as saved. `row` may be
    // out of date at this point.
    if (readBlocked) throw new Error(t('customFields.refreshFailed'));
    await mutateAsync({
      ...entity,
      fieldDefinitionId: definition.id,
      value: storedValue(definition.fieldType, text),
      existingValueId: row?.id,
    });
  });
  return <CustomFieldInput definition={definition} input={input} onPick={commit} />;
}
